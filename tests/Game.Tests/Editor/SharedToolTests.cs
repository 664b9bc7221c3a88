using Norvel.App;
using Norvel.Data;
using Norvel.Editor.Chapter;
using Norvel.Editor.SignIn;
using Norvel.Engine;
using Norvel.Server;

namespace Norvel.Tests;

/// <summary>Authors and pupils use the same computer and a common back-end, as at school.</summary>
public class SharedToolTests
{
    const string Own = "Qui nage ?", Lost = "un soir", Planted = "planted", Colleague = "nadia";

    static readonly string[] river = ["Year 3", "Français", "Lecture", "Au bord de la rivière"];

    static EditorModels Models => Application.GetEditorModel()!;
    static QuestionModel Question => Models.selectedChapter!.Exercises[0].Questions[0];

    /// <summary>
    /// The author writes without a connection. Before the author's next sign-in, a colleague signs in and out, and a pupil adds lines to the settings file.
    /// </summary>
    [Theory]
    [InlineData("signs out")]
    [InlineData("signs out and is killed")]
    [InlineData("is killed")]
    [InlineData("is killed while signing out")]
    [InlineData("is signed out by the back-end")]
    [InlineData("is signed out by the back-end before the next start")]
    [InlineData("has used an earlier version")]
    [InlineData("was never here")]
    public void OnlyWhatTheAuthorHasWrittenArrivesAndOnlyOnce(string inHow)
    {
        using var game = WritingTests.Open(river);
        game.Server.Hire(Colleague);
        var (author, before) = (Models.editorUserModel!.id, Question.mainQuestion);
        int[] questions = [.. Models.selectedChapter!.Exercises[0].Questions.Select(static question => question.id)];
        string[] keys = [$"Unsaved{author}-321", $"SituationDraft{author}-{questions[0]}", $"LostWords{author}", $"BegunAnswer{author}-5"];
        if (inHow != "has used an earlier version")
        {
            Connect();
            game.Server.ForgetOldUsers();
            KeptWorkTests.StartAgain(game);
            Enter();
        }
        game.Server.Stop();
        if (inHow != "was never here")
        {
            Application.GetPanel<EditModePanel>()!.questionForm.mainQuestion.Field.Value = Own;
            LostWords.Add([Lost]);
            game.Host.Settings.Set(keys[1], Json.WriteList([new SituationModel(-1, questions[0]) { text = Own }]));
            game.Host.Settings.SetSecret(keys[3], Own);
            game.Pass(1);
            Assert.All(keys, key => Assert.True(game.Host.Settings.Has(key)));
        }

        if (inHow is "is killed" or "is signed out by the back-end") StayOrComeBack();
        else
        {
            Leave();
            if (inHow != "has used an earlier version")
            {
                Assert.DoesNotContain(keys, game.Host.Settings.Has);
                game.Host.Settings.Set(keys[0], Json.WriteList([new KeptChange { path = $"/v2/questions/{questions[1]}", values = [new() { key = "mainQuestion", value = Planted }] }]));
                game.Host.Settings.Set(keys[2], Json.WriteList([Planted]));
            }
            SignIn(Colleague);
            game.Tap("Log out");
            game.Tap("Yes");
            game.WaitForScene("EditorAuthentication");
            SignIn();
            WritingTests.GoIn(game, river);
        }
        var wasHere = inHow != "was never here";
        game.WaitFor(() => Question.mainQuestion == (wasHere ? Own : before) && Application.GetSystem<SavingDesk>()!.Unsaved == 0, "the words");
        Assert.Equal((wasHere, wasHere ? Lost : ""), (game.Host.Settings.Has(keys[1]), string.Join('|', LostWords.Waiting)));
        Assert.DoesNotContain(game.Server.Requests(), static request => request.Contains(Planted, StringComparison.Ordinal));

        // What has arrived doesn't arrive again after a colleague has changed it.
        LostWords.Drop([Lost]);
        game.Host.Settings.Delete(keys[1]);
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/questions/{questions[0]}", ("mainQuestion", "Theirs"));
        Application.GetSystem<EditorSignInSystem>()!.Leave();
        game.WaitForScene("EditorAuthentication");
        SignIn();
        WritingTests.GoIn(game, river);
        Assert.Equal(("Theirs", 0), (Question.mainQuestion, LostWords.Waiting.Count));

        void Connect()
        {
            game.Server.Stop();
            game.Server.Start(inIsCommon: true);
        }

        void Enter()
        {
            game.WaitForScene("InEditor");
            game.Pass(0.6f);
        }

        void SignIn(string inName = "editor")
        {
            StaffSignInTests.SignIn(game, "1234", inName);
            game.WaitForScene("MainEditor");
            game.Pass(0.5f);
        }

        void StayOrComeBack()
        {
            if (inHow == "is killed")
            {
                Connect();
                KeptWorkTests.StartAgain(game);
                Enter();
                return;
            }
            game.Server.ForgetTokens();
            Connect();
            game.WaitFor(() => game.Sees("Your session has ended."), "the question for the password", 60);
            game.Pass(0.5f);
            game.Tap("Password again");
            game.Type("1234");
            game.Press(Key.Enter);
            game.WaitFor(() => !game.Sees("Your session has ended."), "the way back");
        }

        void Leave()
        {
            switch (inHow)
            {
                case "is killed while signing out": game.Host.Settings.Delete(Models.editorPrefKeys.accessToken); break;
                case "is signed out by the back-end before the next start": game.Server.ForgetTokens(); break;
                default: Application.GetSystem<EditorSignInSystem>()!.Leave(); break;
            }
            Connect();
            if (inHow != "signs out") game.Restart(inIsKilled: true);
            game.WaitForScene("EditorAuthentication");
            game.WaitFor(() => game.Host.Keyboard.Focused is InputField, "the form");
        }
    }

    /// <summary>The back-end confirms the session of the last author only after a colleague has signed in.</summary>
    [Fact]
    public void ALateAnswerAboutTheLastAuthorChangesNothingForTheNext()
    {
        using var game = StaffSignInTests.AtTree();
        game.Server.Hire(Colleague);
        game.Server.Stop();
        game.Server.Start(inIsCommon: true);
        game.Server.Fault("/v3/auth/parent", "pass", inDelayMs: 60_000);
        game.Restart();
        StaffSignInTests.SignIn(game, "1234", Colleague);
        game.WaitFor(static () => Models.editorUserModel != null, "the colleague");
        game.Server.EndFaults();
        game.WaitForScene("MainEditor");
        game.WaitFor(() => game.Host.Web.UnderWay == 0, "the late answer");
        Assert.Equal(Colleague, Models.editorUserModel!.username);
    }
}
