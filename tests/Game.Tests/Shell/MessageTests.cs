using System.Text;
using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Messages.Notifications;
using Norvel.Pupil;
using Norvel.Pupil.Counters;
using Norvel.Pupil.Pet;
using Norvel.Server;

namespace Norvel.Tests;

public class MessageTests
{
    static GameSession AtHome()
    {
        var game = new GameSession(inParent: "20000001");
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        return game;
    }

    /// <summary>Sends a message that leads to one of a pupil's screens, and answers "Yes" as the parent.</summary>
    internal static void Accept(GameSession inGame, int inPupil, string inRedirectTo)
    {
        Hear(inGame, "Bravo !", inRedirectTo, inPupil);
        inGame.Tap("Yes");
    }

    [Theory]
    [InlineData("5", "MainApp")]
    [InlineData("0", "MainApp")]
    [InlineData("1", "MainApp")]
    [InlineData("7", "MainApp")]
    [InlineData("8", "MainApp")]
    [InlineData("12", "Achievements")]
    public void AMessageLeadsToThePupilsScreenOnceTheParentAgrees(string inRedirectTo, string inScene)
    {
        using var game = new GameSession(inParent: "20000001");
        StartTests.Stub(game, PlayerSceneName.MainApp, PlayerSceneName.Achievements, PlayerSceneName.InGame);
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        var pupil = game.Models.parentChildren![1];
        Accept(game, pupil.id, inRedirectTo);
        game.WaitForScene(inScene);
        Assert.Equal(pupil.id, game.Models.currentStudent!.id);
        Assert.NotEmpty(game.WaitForSubjects());

        // From now on the pupil's gains and time are counted.
        var (counts, tracker) = (game.Models.achievements!, Application.GetSystem<UserProgressTracker>()!);
        var (coins, time) = (counts.coins, counts.totalTime);
        tracker.Earn(RewardTypes.Coins, 5, "one");
        game.WaitFor(() => game.Models.achievements!.totalTime >= time + tracker.timeMark, "the time that was played", 2 * tracker.timeMark + 1);
        Assert.Equal(coins + 5, game.Models.achievements!.coins);
    }

    /// <summary>The message loads the pupil's counters again. This device has unsent gains then, and another device has earned something, too.</summary>
    [Fact]
    public void FollowingAMessageLosesNothingAndCountsNoTimeTwice()
    {
        using var game = HubGame.Open();
        var (pupil, before) = (game.Models.currentStudent!, game.Models.achievements!.totalTime);
        var cakes = game.Models.achievements.cakes;
        game.WaitFor(static () => Application.GetSystem<TumboManager>()!.IsLoaded, "the pet");
        game.Pass(100);
        Application.GetSystem<UserProgressTracker>()!.UpdateAchievements();
        game.Pass(1);
        game.Server.EarnElsewhere(pupil.id, 5);
        game.Models.achievements.AddCollectables(RewardTypes.Cakes, 2);
        Accept(game, pupil.id, "5");
        game.WaitForScene(PlayerSceneName.NavigationScene);
        game.WaitForScene(PlayerSceneName.MainApp);
        game.Pass(1);
        game.Models.Enter(pupil);
        game.Open(PlayerSceneName.MainLoading);
        game.WaitForScene(PlayerSceneName.MainApp);
        var now = game.Models.achievements!;
        Assert.Equal(cakes + 7, now.cakes);
        // The counter is rounded up to whole seconds.
        Assert.InRange(now.totalTime - before, 100, game.Host.Clock.Seconds + 1);
    }

    [Fact]
    public void AMessageAboutABrotherOrSisterBringsTheirPetAndTheirYear()
    {
        using var game = HubGame.Open();
        var (first, other) = (game.Models.currentStudent!, game.Models.parentChildren![1]);
        var pets = Application.GetSystem<TumboManager>()!;
        game.WaitFor(() => pets.IsLoaded, "the first pet");
        Accept(game, other.id, "9");
        game.WaitForScene(PlayerSceneName.SubjectChapterSelection);
        Assert.Equal(other.levelId, game.Models.selectedLevel!.id);
        game.WaitFor(() => pets.Pet?.Variant == other.tumboId, "the other pet");
        game.WaitFor(() => game.Host.Settings.Get("tumbo" + first.id).Length == 0, "the upload of the first pet");
        pets.UpdateTumboStatsByTime();
        Assert.Equal("", game.Host.Settings.Get("tumbo" + first.id));
        Assert.Contains($"\"id\":{other.tumboId}", game.Host.Settings.Get("tumbo" + other.id), StringComparison.Ordinal);
    }

    /// <summary>The message stays on the screen until it is answered, but the sign-in that it contains is valid for only ten minutes.</summary>
    [Fact]
    public void AMessageThatIsAnsweredLateLeadsOnWithTheSessionThatThereIs()
    {
        using var game = HubGame.Open();
        Hear(game, "Bravo !", "12", game.Models.currentStudent!.id);
        game.Server.PassTime(TimeSpan.FromMinutes(11));
        game.Tap("Yes");
        game.WaitForScene(PlayerSceneName.Achievements);
    }

    [Fact]
    public void AMessageOutOfAChapterShowsTheLatestStars()
    {
        using var play = new PlaySession();
        play.Open(321);
        play.Game.Server.Fault("/v3/students/*/scores", "pass", inDelayMs: 300, inTimes: -1);
        play.Solve();
        Hear(play.Game, "Un message", "9", play.Models.currentStudent!.id);
        play.Game.Tap("Yes");
        play.Game.WaitForScene(PlayerSceneName.SubjectChapterSelection);
        Assert.Equal(3, play.Models.selectedLevel!.Subjects.First(static subject => subject.id == 15).collectedStars);
    }

    /// <summary>The pictures and voices were released when the pupil left the chapter.</summary>
    [Fact]
    public void AMessageThatLeadsToPlayBringsTheChaptersPicturesAndVoices()
    {
        using var play = new PlaySession();
        play.Open(321);
        play.Game.Open(PlayerSceneName.GameLoading);
        play.Game.WaitForScene(PlayerSceneName.SubjectChapterSelection);
        play.Game.Open(PlayerSceneName.MainApp);
        Assert.True(Application.GetSystem<InAppNotificationSystem>()!.OpenTarget(new() { action = (int)NotificationAction.Navigation, redirectTo = "7" }));
        play.Game.WaitForScene(PlayerSceneName.InGame);
        Assert.All(play.Models.chapterIconsHolder.Icons, static icon => Assert.True(icon.sprite.IsAlive()));
        Assert.All(play.Models.audioModelHolder.AudioClips, static clip => Assert.True(clip.audioClip.IsAlive()));
    }

    [Fact]
    public void AMessageAboutAnUnknownChildLeadsHomeAndSaysSo()
    {
        using var game = HubGame.Open();
        Accept(game, 999999, "5");
        game.WaitForScene(PlayerSceneName.ParentHome);
        game.WaitFor(() => game.Sees("que nous ne trouvons pas"), "an explanation");
    }

    [Fact]
    public void ASignedOutDeviceShowsNoMessages()
    {
        using var game = AtHome();
        Hear(game, "Avant");
        game.Tap("No");
        game.Tap("Sign out");
        game.Tap("Yes");
        game.WaitForScene(PlayerSceneName.Authentication);
        // A late refusal of an old request calls this. It must not report an ended session to a parent who has signed out.
        DataBaseManager.CheckSession();
        Push(game, "Trop tard");
        game.Pass(0.5f);
        SignInTests.EnterPhone(game);
        game.Type("1234");
        game.Press(Key.Enter);
        game.WaitForScene(PlayerSceneName.ParentHome);
        Hear(game, "De retour");
        Assert.DoesNotContain("Trop tard", game.Texts);
    }

    /// <summary>The parent accepts the message while the connection is lost, and signs out before the request can be sent.</summary>
    [Fact]
    public void AMessageDoesNotSignInAParentWhoHasSignedOut()
    {
        using var game = AtHome();
        Hear(game, "Bravo !");
        var gate = Application.GetSystem<InternetCheckSystem>()!;
        game.Server.Stop();
        game.Tap("Yes");
        game.WaitFor(() => gate.Status != ConnectionStatus.Connected, "the loss");
        DataBaseManager.RemoveToken();
        game.Server.Start();
        game.WaitFor(() => gate.Status == ConnectionStatus.Connected, "the connection");
        game.Pass(2);
        Assert.DoesNotContain(game.Server.Requests(), static request => request.Contains("token_based", StringComparison.Ordinal));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ThePupilPlaysOnWhileAMessageWaitsForItsAnswer(bool inIsGone)
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.Open(321);
        Hear(game, "Bravo !", "5", game.Models.parentChildren![0].id);
        if (inIsGone) game.Server.Stop();
        else game.Server.Fault("/v3/auth/login", "pass", inDelayMs: 60_000);
        game.Tap("Yes");
        game.Pass(3);
        Assert.Equal((nameof(PlayerSceneName.InGame), true), (game.Host.Scenes.Active.Name, Application.Interactive));
    }

    /// <summary>The user does something else between "Yes" and the back-end's response.</summary>
    /// <param name="inScene">The scene in which the user is at the end.</param>
    [Theory]
    [InlineData("signs out", "Authentication")]
    [InlineData("signs out, and another family comes", "ParentHome")]
    [InlineData("opens another child", "MainApp")]
    [InlineData("opens a chapter", "InGame")]
    [InlineData("opens the next question", "InGame")]
    [InlineData("opens the same question again", "InGame")]
    [InlineData("has no connection", "InGame")]
    [InlineData("gets a second message", "Achievements")]
    public void ALateAnswerToAMessageLeadsOnlyAUserWhoStillWaits(string inMeanwhile, string inScene)
    {
        using var play = new PlaySession();
        var game = play.Game;
        var (first, other) = (game.Models.currentStudent!, game.Models.parentChildren!.First(child => child.id != game.Models.currentStudent!.id));
        if (inMeanwhile.StartsWith("signs out", StringComparison.Ordinal) || inMeanwhile == "opens another child") game.Open(PlayerSceneName.ParentHome);
        else if (inScene == "InGame" && inMeanwhile != "opens a chapter")
        {
            play.Open(321);
            game.Tap("Exercise1");
            if (inMeanwhile == "opens the same question again")
            {
                game.WaitFor(() => play.Play.Stage.IsShown, "the first question");
                PlaySession.ReadSituation(game);
                game.Tap("List");
            }
            else play.Answer(true);
        }
        Hear(game, "Un cadeau", "12", other.id);
        if (inMeanwhile == "has no connection") game.Server.Stop();
        else game.Server.Fault("/v3/auth/login", "pass", inDelayMs: 60_000);
        game.Tap("Yes");
        game.Pass(0.5f);
        switch (inMeanwhile)
        {
            case "signs out":
                SignOut();
                break;
            case "signs out, and another family comes":
                SignOut();
                SignInTests.EnterPhone(game, ChildrenTests.Unchecked);
                game.Type("1234");
                game.Press(Key.Enter);
                game.WaitForScene(PlayerSceneName.ParentHome);
                break;
            case "opens another child":
                game.Tap(first.fullName);
                game.WaitForScene(PlayerSceneName.MainApp);
                break;
            case "opens a chapter":
                play.Open(321);
                break;
            case "opens the next question":
                var question = play.Play.CurrentQuestion;
                game.Tap("Continue");
                game.WaitFor(() => play.Play.CurrentQuestion != question, "the next question");
                break;
            case "opens the same question again":
                game.Tap("Exercise1");
                game.WaitFor(() => game.Find("ExerciseList") == null, "the question");
                break;
            case "has no connection":
                game.Server.Start();
                break;
            default:
                Push(game, "Un autre", "5", first.id);
                game.WaitFor(() => game.Sees("Un autre"), "the second message");
                break;
        }
        var token = DataBaseManager.GetToken();
        game.Server.EndFaults();
        if (inMeanwhile == "gets a second message")
        {
            game.WaitForScene(inScene);
            Assert.Equal(other.id, game.Models.currentStudent!.id);
            game.WaitFor(() => game.Sees("Un autre"), "the second message, which nobody has answered");
            return;
        }
        // The same message appears again, because the user's "Yes" had no effect.
        if (inMeanwhile == "has no connection") game.WaitFor(() => game.Sees("Un cadeau"), "the same message");
        game.WaitFor(() => game.Host.Web.UnderWay == 0, "the answer");
        game.Pass(5);
        Assert.Equal((inScene, token, token ?? ""), (game.Scene, DataBaseManager.GetToken(), game.Host.Settings.Get(game.Models.playerPrefKeys.accessToken)));

        void SignOut()
        {
            game.Tap("Sign out");
            game.Tap("Yes");
            game.WaitForScene(PlayerSceneName.Authentication);
        }
    }

    [Fact]
    public void AMessageWaitsUntilAnOpenQuestionIsAnswered()
    {
        using var game = AtHome();
        Hear(game, "Avant");
        game.Tap("No");
        game.Tap("Sign out");
        game.WaitFor(() => game.Find("Yes") != null, "the question");
        var question = game.Texts;
        Push(game, "Un cadeau", "5", 1003);
        Push(game, "Un autre", "12", 1002);
        game.Pass(3);
        Assert.Equal(question, game.Texts);
        game.Tap("No");
        game.WaitFor(() => game.Sees("Un cadeau"), "the first message");
        game.Tap("Yes");
        game.WaitForScene(PlayerSceneName.MainApp);
        Assert.Equal(1003, game.Models.currentStudent!.id);
        game.WaitFor(() => game.Sees("Un autre"), "the second message");
        // The second message is still unanswered, so the next scene shows it, too.
        game.Open(PlayerSceneName.ParentHome);
        game.WaitFor(() => game.Sees("Un autre"), "the second message in the next scene");
        game.Tap("No");
        game.Pass(2);
        Assert.False(game.Sees("Un autre"));
    }

    [Fact]
    public void ALinkWithATokenSignsIn()
    {
        using var game = AtHome();
        Hear(game, "Avant");
        game.Link = "lumora://open?" + Application.GetSystem<PushNotificationsSystem>()!._authToken;
        game.Host.Settings.Delete("accessToken");
        game.Restart();
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
    }

    /// <summary>Any web page can contain such a link.</summary>
    [Theory]
    [InlineData("pass")]
    [InlineData("cut")]
    public void AnInvalidLinkDoesNotSignTheParentOut(string inFault)
    {
        using var game = new GameSession(inParent: "20000001") { Link = "lumora://open?rubbish" };
        game.Server.Fault("/v2/check-parent", inFault);
        game.Restart();
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        Assert.Contains(game.Server.Requests(), static request => request.StartsWith("POST /v2/check-parent", StringComparison.Ordinal));
    }

    /// <summary>Sends a message to the parent's devices until this one shows it.</summary>
    static void Hear(GameSession inGame, string inTitle, string inRedirectTo = "", int inPupil = 0) => inGame.WaitFor(() =>
    {
        // The device may not be connected to the back-end yet, so the message is sent repeatedly.
        if (inGame.Host.Clock.Frame % 60 == 0) Push(inGame, inTitle, inRedirectTo, inPupil);
        return inGame.Sees(inTitle);
    }, "the message");

    internal static void Push(GameSession inGame, string inTitle, string inRedirectTo = "", int inPupil = 0)
    {
        using var message = new StringContent($$"""
            {"parentId":1001,"action":"1","redirectTo":"{{inRedirectTo}}","studentId":"{{inPupil}}","pushNotificationTitle":"{{inTitle}}"}
            """, Encoding.UTF8);
        inGame.Server.Send(HttpMethod.Post, "/dev/push", message);
    }
}
