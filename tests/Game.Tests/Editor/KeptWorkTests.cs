using Norvel.App;
using Norvel.Data;
using Norvel.Editor;
using Norvel.Editor.Chapter;
using Norvel.Editor.Fields;
using Norvel.Editor.Situations;
using Norvel.Engine;
using Norvel.Server;

namespace Norvel.Tests;

/// <summary>The tool is closed, or ended by a power cut or a crash. After the next start, all typed words are there or can be copied.</summary>
public class KeptWorkTests
{
    static QuestionForm Form => Application.GetPanel<EditModePanel>()!.questionForm;
    static QuestionModel Question => Application.GetSystem<MenuSystem>()!.QuestionHolder!.Model;
    static SavingDesk Desk => Application.GetSystem<SavingDesk>()!;

    /// <param name="inMeanwhile">Runs after the start, before the author opens the chapter.</param>
    internal static void StartAgain(GameSession inGame, bool inIsKilled = true, Action? inMeanwhile = null)
    {
        inGame.Restart(inIsKilled);
        inMeanwhile?.Invoke();
        inGame.WaitForScene("MainEditor");
        inGame.WaitFor(static () => Application.GetEditorModel()!.selectedChapter != null, "the place of the last time");
        inGame.Pass(0.3f);
        inGame.Tap("Edit chapter");
    }

    static void Enter(GameSession inGame)
    {
        inGame.WaitForScene("InEditor");
        inGame.Pass(0.6f);
    }

    [Fact]
    public void WhatWasTypedIsThereWheneverTheToolIsKilled()
    {
        const int Moments = 8;
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        for (var moment = 0; moment < Moments; moment++)
        {
            var isOffline = moment % 2 == 1;
            if (isOffline) game.Server.Stop();
            else game.Server.Fault("/v2/questions/*", moment % 4 == 0 ? "lose" : "pass", inTimes: 9, inDelayMs: 60000, inMethod: "PUT");
            var text = $"الطائر \"{moment}\" & l’oiseau";
            Form.mainQuestion.Field.Value = text;
            Form.successMessage.Field.Value = text + "!";
            game.Pass(moment * 0.4f);
            if (isOffline) game.Server.Start();
            else game.Server.EndFaults();
            StartAgain(game);
            Enter(game);
            Assert.Equal((text, text + "!"), (Question.mainQuestion, Question.successMessage));
            if (game.Find("Ok") != null) game.Tap("Ok");
            game.Pass(0.5f);
        }
    }

    /// <summary>The back-end has stored the beginning of the text, but its response got lost. The author typed on before the restart.</summary>
    [Theory]
    [InlineData("Qui")]
    [InlineData("Au bord de la rivière, un héron attend sans bouger, et un poisson passe tout près de lui. Qui")]
    public void WordsOfTheAuthorAreNotTakenForAColleagues(string inWords)
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        game.Server.Fault("/v2/questions/*", "lose", inTimes: -1, inMethod: "PUT");
        Form.mainQuestion.Field.Value = inWords;
        game.WaitFor(() => Desk.Refused > 0, "the lost answer");
        Form.mainQuestion.Field.Value = inWords + " nage ?";
        game.Step();
        StartAgain(game, inMeanwhile: game.Server.EndFaults);
        Enter(game);
        Assert.Equal(inWords + " nage ?", Question.mainQuestion);
    }

    /// <summary>The author left before the response arrived, and a colleague has changed the saved words since.</summary>
    [Theory]
    [InlineData("questions")]
    [InlineData("fields")]
    [InlineData("situations")]
    public void WordsThatWereSavedAfterTheAuthorLeftCauseNoQuestion(string inWhat)
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var situation = Application.GetPanel<SituationView>()!;
        var (address, key, text) = inWhat switch
        {
            "questions" => ($"/v2/questions/{Question.id}", "successMessage", Form.successMessage.Field),
            "fields" => ($"/v2/fields/{Question.Fields[0].id}", "textA", Application.GetSystem<QuizFieldContainerSystem>()!.AllFields[0].Object.GetAll<EditedText>().First().Field),
            _ => ($"/v2/situations/{Question.situation!.id}/update", "text", situation.inputField.Field),
        };
        var method = inWhat == "situations" ? HttpMethod.Post : HttpMethod.Put;
        // The first request that saves a situation locks the screen, so its response is lost instead of delayed.
        game.Server.Fault(address, inWhat == "situations" ? "lose" : "pass", inDelayMs: inWhat == "situations" ? 0 : 60000, inTimes: -1, inMethod: method.Method);
        if (inWhat == "situations")
        {
            game.Tap("Situation");
            game.WaitFor(() => situation.IsOpen, "the dialog");
            game.Pass(0.6f);
        }
        text.Value = "Le héron";
        if (inWhat == "situations")
        {
            SituationWritingTests.SaveAlone(game);
            game.Pass(0.5f);
            game.Tap(situation.Object.Find("Close")!.Get<Button>()!);
            game.WaitFor(() => !situation.IsOpen, "the end of the dialog");
        }
        game.Tap("Leave chapter");
        game.WaitFor(() => game.Sees("Leave anyway?"), "the question");
        game.Pass(0.5f);
        game.Tap("Yes");
        game.WaitForScene("MainEditor");
        game.Server.EndFaults();
        game.WaitFor(static () => Application.GetEditorModel()!.selectedChapter != null, "the place");
        game.WaitFor(static () => KeptChanges.Of(321).Count == 0 && DataBaseManager.Changes.Count == 0, "the late answer");
        game.Server.ElsewhereAsStaff(method, address, (key, "Le héron gris"));
        game.Tap("Edit chapter");
        Enter(game);
        game.Pass(1);
        Assert.Null(game.Find("Ok") ?? game.Find("Yes"));
    }

    [Fact]
    public void WhatIsWrittenDuringASaveSurvivesLeavingTheChapter()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        game.Server.Fault("/v2/questions/*", "late", inDelayMs: 60000, inMethod: "PUT");
        Form.successMessage.Field.Value = "Bravo";
        game.WaitFor(() => game.Server.HasFaulted, "the save");
        Form.successMessage.Field.Value = "Bravo, Lina !";
        game.Tap("Leave chapter");
        game.Tap("Yes");
        game.WaitForScene("MainEditor");
        game.Server.EndFaults();
        game.WaitFor(static () => DataBaseManager.Changes.Count == 0 && Application.GetEditorModel()!.selectedChapter != null, "the late answer");
        game.Tap("Edit chapter");
        Enter(game);
        Assert.Equal("Bravo, Lina !", Question.successMessage);
    }

    [Fact]
    public void ASituationWhoseAnswerGotLostIsNotReportedAsUnsaved()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        game.Server.Fault("/v2/situations/*/update", "lose", inTimes: -1, inMethod: "POST");
        game.Tap("Situation");
        game.WaitFor(static () => Application.GetPanel<SituationView>()!.IsOpen, "the dialog");
        game.Pass(0.6f);
        Application.GetPanel<SituationView>()!.inputField.Field.Value = "Le héron s’envole.";
        SituationWritingTests.SaveAlone(game);
        game.Pass(1);
        StartAgain(game, inMeanwhile: game.Server.EndFaults);
        Enter(game);
        game.Pass(1);
        Assert.Equal("Le héron s’envole.", Question.situation!.text);
        Assert.Null(game.Find("Ok") ?? game.Find("Yes"));
    }

    [Fact]
    public void AMoveThatWaitedIsMadeAfterTheNextStart()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var moved = Question.id;
        game.Server.Stop();
        Application.GetSystem<MenuSystem>()!.QuestionHolder!.indexDownButton.Click();
        game.Pass(0.5f);
        game.Server.Start();
        StartAgain(game);
        Enter(game);
        Assert.Equal(moved, Application.GetEditorModel()!.selectedChapter!.Exercises[0].Questions[1].id);
    }

    /// <summary>The first move was stored, but its response got lost. A colleague has added a question before the author's second move.</summary>
    [Fact]
    public void TheLastMoveCountsWhateverWasAddedSince()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var exercise = Application.GetEditorModel()!.selectedChapter!.Exercises[0];
        int[] ids = [.. exercise.Questions.Select(static question => question.id)];
        Application.GetSystem<MenuSystem>()!.OpenSelectedExercise(exercise, exercise.Questions[2]);
        game.Server.Fault("/v2/exercises/*", "lose", inTimes: -1, inMethod: "PUT");
        Application.GetSystem<MenuSystem>()!.QuestionHolder!.indexUpButton.Click();
        game.WaitFor(() => Desk.Refused > 0, "the lost answer");
        game.Server.ElsewhereAsStaff(HttpMethod.Post, "/v2/questions", ("exerciseId", $"{exercise.id}"), ("templateId", "129"), ("index", "4"));
        game.Server.Stop();
        Application.GetSystem<MenuSystem>()!.QuestionHolder!.indexUpButton.Click();
        game.Pass(0.3f);
        game.Server.Start();
        game.Server.EndFaults();
        StartAgain(game);
        Enter(game);
        Assert.Equal([ids[2], ids[0], ids[1]], Application.GetEditorModel()!.selectedChapter!.Exercises[0].Questions.Take(3).Select(static question => question.id));
    }

    static QuestionModel Gaps() => QuestionFieldTests.OfKind(31);

    /// <returns>The text without the new piece.</returns>
    static string TypePiece(GameSession inGame, string inPiece)
    {
        QuestionFieldTests.Bind(inGame, Gaps());
        var before = Gaps().Fields[0].textA;
        inGame.Tap(Application.GetPanel<FieldsContainer>()!.Object.GetAll<EditedText>().First().Field);
        inGame.Type(inPiece);
        return before;
    }

    /// <summary>The piece was typed into the line, but not added to the text yet.</summary>
    [Fact]
    public void APieceOfATextIsThereAsSoonAsItIsTyped()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var before = TypePiece(game, "un soir");
        StartAgain(game);
        Enter(game);
        Assert.Equal(before + "un soir&", Gaps().Fields[0].textA);
    }

    [Fact]
    public void WordsInAQuestionThatAColleagueHasDeletedCanBeCopied()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var id = Question.id;
        foreach (var question in (int[])[id, Gaps().id]) game.Server.ElsewhereAsStaff(HttpMethod.Delete, $"/v2/questions/{question}");
        var text = TypePiece(game, "un soir").Split('&', '@', '_').Select(static piece => piece.Trim()).Where(static piece => piece.Length > 0);
        Form.mainQuestion.Field.Value = "Qui nage ?";
        StartAgain(game);
        Enter(game);
        game.WaitFor(() => game.Sees("Copy them, to paste them elsewhere?"), "the offer");
        game.Pass(0.5f);
        game.Picture("kept-lost");
        // Before deciding, the author can read the words that were typed last.
        Assert.True(game.Sees("un soir”"));
        game.Tap("Yes");
        // The text with gaps is copied without the characters that separate its pieces.
        game.WaitFor(() => game.Host.ReadClipboard().Length > 0, "the words");
        Assert.Equal([$"{string.Join(' ', text)} un soir", "Qui nage ?"], game.Host.ReadClipboard().Split('\n').Order(StringComparer.Ordinal));
        Assert.NotEqual(id, Question.id);
    }

    /// <summary>The program may end several times while the offer to copy the unsaved words is open.</summary>
    [Theory]
    [InlineData("a text is overtaken")]
    [InlineData("a question is deleted")]
    [InlineData("an answer is deleted")]
    [InlineData("a question is deleted between two starts")]
    [InlineData("the question of a situation is deleted between two starts")]
    public void WordsWithoutAPlaceAreOfferedUntilTheirAuthorAnswers(string inWhat)
    {
        const string Own = "Le héron s’envole\nالطائر";
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var (question, isLater) = (Question, inWhat.EndsWith("starts", StringComparison.Ordinal));
        if (!isLater) Elsewhere();
        if (inWhat.StartsWith("an answer", StringComparison.Ordinal)) Application.GetPanel<FieldsContainer>()!.Object.GetAll<EditedText>().First().Field.Value = Own;
        else if (!inWhat.Contains("situation", StringComparison.Ordinal)) Form.successMessage.Field.Value = Own;
        else
        {
            game.Tap("Situation");
            game.WaitFor(static () => Application.GetPanel<SituationView>()!.IsOpen, "the dialog");
            Application.GetPanel<SituationView>()!.inputField.Field.Value = Own;
        }
        if (isLater) Next(Elsewhere);
        foreach (var answer in (string[])["", "", "Yes"])
        {
            game.WaitFor(() => game.Sees("Copy them, to paste them elsewhere?"), "the offer");
            if (answer.Length > 0)
            {
                game.Pass(0.5f);
                game.Picture("kept-offered");
                game.Tap(answer);
                game.WaitFor(() => game.Host.ReadClipboard() == Own, "the words, and nothing else");
            }
            Next();
        }
        game.Pass(1);
        Assert.Null(game.Find("Yes") ?? game.Find("Ok"));

        void Next(Action? inMeanwhile = null)
        {
            StartAgain(game, inMeanwhile: inMeanwhile);
            Enter(game);
        }

        void Elsewhere()
        {
            if (inWhat.EndsWith("overtaken", StringComparison.Ordinal)) game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/questions/{question.id}", ("successMessage", "Bravo"));
            else game.Server.ElsewhereAsStaff(HttpMethod.Delete, inWhat.StartsWith("an answer", StringComparison.Ordinal) ? $"/v2/fields/{question.Fields[0].id}" : $"/v2/questions/{question.id}");
        }
    }

    /// <summary>
    /// After the start, the last chapter is selected but not open. An author who signs out there loses nothing that was written in it before.
    /// </summary>
    [Fact]
    public void SigningOutBeforeTheChapterIsOpenedLosesNothing()
    {
        string[] river = ["Year 3", "Français", "Lecture", "Au bord de la rivière"];
        using var game = WritingTests.Open(river);
        Form.mainQuestion.Field.Value = "Qui nage ?";
        game.Restart(inIsKilled: true);
        game.WaitForScene("MainEditor");
        game.WaitFor(static () => Application.GetEditorModel()!.selectedChapter != null, "the place of the last time");
        game.Pass(0.3f);
        game.Tap("Log out");
        game.Tap("Yes");
        game.WaitForScene("EditorAuthentication");
        StaffSignInTests.SignIn(game, "1234");
        game.WaitForScene("MainEditor");
        WritingTests.GoIn(game, river);
        Assert.Equal("Qui nage ?", Question.mainQuestion);
    }

    /// <summary>Another author, who signs in next, gets nothing of what was typed. The first one finds it in the chapter.</summary>
    [Fact]
    public void AnAuthorCanSignOutOfAChapterWithoutAConnection()
    {
        const string Colleague = "nadia";
        string[] river = ["Year 3", "Français", "Lecture", "Au bord de la rivière"];
        using var game = WritingTests.Open(river);
        game.Server.Hire(Colleague);
        var before = Question.mainQuestion;
        game.Server.Stop();
        Form.mainQuestion.Field.Value = "Qui nage ?";
        game.WaitFor(() => game.Sees("No connection. 1 change waits"), "the word about it", 60);
        game.Tap("Leave chapter");
        game.WaitFor(() => game.Sees("Sign out instead?"), "the offer");
        game.Pass(0.5f);
        game.Picture("editor-offline-leaving");
        game.Tap("Yes");
        game.WaitFor(() => game.Sees("Sign out now?"), "the next question");
        game.Tap("Yes");
        game.WaitForScene("EditorAuthentication");
        game.Server.Start();
        game.Restart(inIsKilled: true);

        StaffSignInTests.SignIn(game, "1234", Colleague);
        game.WaitForScene("MainEditor");
        WritingTests.GoIn(game, river, inIsInUse: true);
        game.Pass(1);
        Assert.Equal((before, null), (Question.mainQuestion, game.Find("Yes") ?? game.Find("Ok")));
        game.Tap("Leave chapter");
        game.WaitForScene("MainEditor");
        game.Pass(0.5f);
        game.Tap("Log out");
        game.Tap("Yes");
        game.WaitForScene("EditorAuthentication");

        StaffSignInTests.SignIn(game, "1234");
        game.WaitForScene("MainEditor");
        WritingTests.GoIn(game, river);
        Assert.Equal("Qui nage ?", Question.mainQuestion);
    }

    /// <summary>The back-end is overloaded at each start.</summary>
    [Fact]
    public void TheChapterCanBeOpenedAlthoughWordsAreRefused()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var before = Question.mainQuestion;
        game.Server.Fault("/v2/questions/*", inTimes: -1, inMethod: "PUT");
        Form.mainQuestion.Field.Value = "Qui nage ?";
        foreach (var answer in (string[])["No", "Yes"])
        {
            StartAgain(game);
            game.WaitFor(() => game.Sees("can’t be saved now") && game.Sees("“Qui nage ?”"), "the question");
            game.Pass(0.5f);
            game.Picture("kept-refused");
            game.Tap(answer);
            game.Pass(0.5f);
        }
        Enter(game);
        game.WaitFor(() => game.Sees("“Qui nage ?”") && game.Sees("Copy them, to paste them elsewhere? Otherwise they are lost."), "the offer");
        game.Pass(0.5f);
        game.Tap("Yes");
        game.WaitFor(() => game.Host.ReadClipboard() == "Qui nage ?", "the words");
        Assert.Equal(before, Question.mainQuestion);
    }

    /// <summary>
    /// A colleague has changed the same text and moved the question to another chapter. The chapter opens without a confirmation, and the author can
    /// copy the unsaved words.
    /// </summary>
    [Fact]
    public void TheChapterCanBeOpenedAlthoughAQuestionWithUnsavedWordsWasMoved()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var question = Question;
        game.Server.Stop();
        Application.GetPanel<FieldsContainer>()!.Object.GetAll<EditedText>().First().Field.Value = "Le héron";
        game.Pass(1);
        game.Server.Start();
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/questions/{question.id}", ("exerciseId", "32201"));
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/fields/{question.Fields[0].id}", ("textA", "La loutre"));
        StartAgain(game);
        Enter(game);
        game.WaitFor(() => game.Sees("“Le héron”") && game.Sees("Copy them, to paste them elsewhere?"), "the offer");
    }

    /// <summary>A lost connection or an overloaded back-end must not keep the author from leaving.</summary>
    [Theory]
    [InlineData("the window closes", false)]
    [InlineData("the window closes", true)]
    [InlineData("the line comes back", false)]
    [InlineData("the chapter closes", true)]
    public void LeavingTheToolLosesNoTypedWords(string inHow, bool inIsBusy)
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        if (inIsBusy) game.Server.Fault("/v2/questions/*", inTimes: -1, inMethod: "PUT");
        else game.Server.Stop();
        Form.mainQuestion.Field.Value = "Qui nage ?";
        game.WaitFor(() => game.Sees(inIsBusy ? "1 change is not saved" : "No connection. 1 change waits"), "the word about it", 60);
        game.Tap("Success message");
        game.Type("Bravo");
        if (inHow != "the chapter closes")
        {
            game.Host.Post(new InputEvent(InputKind.CloseRequested));
            game.WaitFor(() => game.Sees("Everything will be there when you open “Au bord de la rivière” here again."), "the question", 4);
            game.Pass(0.5f);
            game.Picture("kept-closing");
            if (inHow == "the line comes back") game.Server.Start();
            else game.Tap("Yes");
            game.WaitFor(() => game.Host.CloseRequested, "the window's end", 60);
        }
        else
        {
            game.Tap("Leave chapter");
            game.WaitFor(() => game.Sees("Leave anyway?"), "the question");
            game.Pass(0.5f);
            game.Tap("Yes");
            game.WaitForScene("MainEditor");
        }
        if (inIsBusy) game.Server.EndFaults();
        else if (inHow != "the line comes back") game.Server.Start();
        if (inHow != "the chapter closes") StartAgain(game, inIsKilled: false);
        else
        {
            game.WaitFor(static () => Application.GetEditorModel()!.selectedChapter != null, "the place of the last time");
            game.Pass(0.3f);
            game.Tap("Edit chapter");
        }
        Enter(game);
        Assert.Equal(("Qui nage ?", "Bravo"), (Question.mainQuestion, Question.successMessage));
    }

    /// <summary>If a colleague has changed the same text, the colleague's words stay. The other text of the question is saved.</summary>
    [Fact]
    public void WordsThatAColleagueHasReplacedCanBeCopied()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var id = Question.id;
        game.Server.Stop();
        Form.mainQuestion.Field.Value = "Mine";
        Form.subQuestion.Field.Value = "Mine too";
        game.WaitFor(() => game.Sees("No connection. 1 change waits"), "the word about it", 60);
        game.Server.Start();
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/questions/{id}", ("mainQuestion", "Theirs"));
        StartAgain(game);
        Enter(game);
        Assert.Equal(("Theirs", "Mine too"), (Question.mainQuestion, Question.subQuestion));
        game.WaitFor(() => game.Sees("“Mine”") && game.Sees("Copy them, to paste them elsewhere?"), "the offer");
        game.Pass(0.5f);
        game.Picture("kept-rival");
        game.Tap("Yes");
        game.WaitFor(() => game.Host.ReadClipboard() == "Mine", "the words that gave way");
        WritingTests.WaitUntilSaved(game);
        // The next start doesn't mention these words again.
        StartAgain(game);
        Enter(game);
        game.Pass(0.5f);
        Assert.Null(game.Find("Yes") ?? game.Find("Ok"));
    }
}
