using Norvel.App;
using Norvel.Data;
using Norvel.Editor;
using Norvel.Editor.Arrange;
using Norvel.Editor.Chapter;
using Norvel.Editor.Fields;
using Norvel.Editor.Pickers;
using Norvel.Editor.Situations;
using Norvel.Engine;
using Norvel.PopUps;
using Norvel.Server;

namespace Norvel.Tests;

/// <summary>Both write in the same place.</summary>
public class TwoAuthorsTypingTests : TwoAuthors
{
    /// <summary>The tool still shows what was there before. Nobody's words are lost, and the next letter goes into the new ones.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ALetterDoesNotReplaceWhatAColleagueHasWrittenMeanwhile(bool inIsField)
    {
        const string Theirs = "Que cherche Lina ? Dis-le avec une phrase.";
        using var game = WritingTests.Open(river);
        var question = Menu.QuestionHolder!.Model;
        var (time, icon) = (question.time + 30, question.successIconId + 1);
        AppModel record = inIsField ? question.Fields[0] : question;
        var key = inIsField ? "textA" : "mainQuestion";
        EditedText Text() => inIsField ? Application.GetSystem<QuizFieldContainerSystem>()!.AllFields[0].Object.GetAll<EditedText>().First() : Form.mainQuestion;
        var own = Text().Field.Value + "!!";
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/{(inIsField ? "fields" : "questions")}/{record.GetId()}", (key, Theirs));
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/questions/{question.id}", ("time", $"{time}"));
        Form.successMessage.Field.Value = "Bravo, Lina !";
        game.Tap(Text().Field);
        game.Press(Key.End);
        game.Type("!!");
        game.WaitFor(() => game.Sees(EditorPopUpText.Overtaken), "the word about it");
        game.Pass(0.5f);
        game.Picture("two-authors-letter");
        // Whoever goes on typing hasn't read it yet.
        game.Press(Key.Space);
        game.Type(" Oui.");
        game.Press(Key.Enter);
        game.Pass(1);
        game.Tap("Yes");
        game.WaitFor(() => game.Host.ReadClipboard() == own, "the own words");
        Assert.Equal(Theirs, Text().Field.Value);
        game.Pass(0.5f);
        game.Tap(Text().Field);
        game.Press(Key.End);
        game.Type(" Oui");
        game.Pass(1);
        WritingTests.WaitUntilSaved(game);
        var stored = Stored(game);
        Assert.Equal((Theirs + " Oui", "Bravo, Lina !", $"{time}"), (stored[Name(record, key)], stored[Name(question, "successMessage")], stored[Name(question, "time")]));
        Assert.Null(game.Find("Yes"));
    }

    /// <summary>The chapter came without them.</summary>
    [Fact]
    public void APictureAndAVoiceThatAColleagueHasChosenArrive()
    {
        const int Icon = 14002, Clip = 301;
        using var game = WritingTests.Open(river);
        var (question, models) = (Menu.QuestionHolder!.Model, Application.GetEditorModel()!);
        Assert.False(models.chapterIconsHolder.HasIcon(Icon) || models.audioModelHolder.HasAudioClip(Clip));
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/questions/{question.id}", ("successIconId", $"{Icon}"), ("successVocalId", $"{Clip}"), ("successMessage", "Bien !"));
        Form.successMessage.Field.Value = "Bravo, Lina !";
        game.Tap("Yes");
        game.WaitFor(() => models.chapterIconsHolder.HasIcon(Icon) && models.audioModelHolder.HasAudioClip(Clip), "both", 10);
        game.Pass(0.5f);
        game.Picture("two-authors-files");
        Assert.Contains(Form.Object.GetAll<Image>(), static image => image.Picture == Application.GetChapterIcon(Icon));
    }

    /// <summary>Without a line the author goes on writing, and hears of all at once. Each is named by the words that its author knows.</summary>
    [Fact]
    public void ManyQuestionsAreOneSentence()
    {
        using var game = WritingTests.Open(river);
        List<QuestionModel> questions = [.. Chapter.Exercises.SelectMany(static exercise => exercise.Questions).Take(8)];
        game.Server.Stop();
        foreach (var question in questions)
        {
            GoTo(question);
            Form.successMessage.Field.Value = $"Bravo, Lina ! {question.id}";
        }
        game.Pass(1);
        game.Server.Start();
        foreach (var question in questions) game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/questions/{question.id}", ("successMessage", "Bien !"), ("mainQuestion", "Qui dort ?"));
        game.WaitFor(() => game.Sees(EditorPopUpText.Overtaken) && game.Sees(" and 5 more"), "the word about them", 60);
        game.Pass(0.6f);
        game.Picture("two-authors-many");
        Assert.Single(game.Texts, static text => text.Contains(EditorPopUpText.Overtaken, StringComparison.Ordinal));
        Assert.True(game.Sees("Exercise 1, question 1 “Que cherche Lina ?”"));
        game.Tap("Yes");
        game.WaitFor(() => game.Host.ReadClipboard().Split('\n').Length == questions.Count, "the own words");
    }

    /// <summary>Both write in one answer, and the colleague also elsewhere in the question.</summary>
    [Fact]
    public void WhoeverIsOvertakenSeesAllOfTheQuestionAsItStandsNow()
    {
        using var game = WritingTests.Open(river);
        var question = Menu.QuestionHolder!.Model;
        var icon = Application.GetEditorModel()!.chapterIconsHolder.Icons[0].id;
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/questions/{question.id}", ("subQuestion", "Regarde bien."), ("successIconId", $"{icon}"), ("time", "30"));
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/fields/{question.Fields[0].id}", ("textA", "La poule"));
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/fields/{question.Fields[1].id}", ("textA", "La vache"), ("toggleA", "True"));
        game.Server.ElsewhereAsStaff(HttpMethod.Post, "/v2/fields", ("questionId", $"{question.id}"), ("templateId", $"{question.templateId}"), ("index", "3"), ("type", question.Fields[2].type), ("textA", "L’âne"));
        game.Server.ElsewhereAsStaff(HttpMethod.Post, $"/v2/situations/{question.situation!.id}/update", ("title", "À la ferme"));
        // Nobody else has touched these two, and one of them is still to be saved when the question is loaded again.
        game.Server.Fault($"/v2/fields/{question.Fields[2].id}", "status", inStatus: 503, inMethod: "PUT");
        Texts()[2].Field.Value = "Le mouton";
        Form.successMessage.Field.Value = "Bravo, Lina !";
        Texts()[0].Field.Value = "Le coq";
        game.WaitFor(() => game.Sees(EditorPopUpText.Overtaken), "the word about it");
        game.Pass(0.5f);
        game.Picture("two-authors-whole");
        Assert.Equal(["La poule", "La vache", "Le mouton", "L’âne"], Texts().Select(static text => text.Field.Value));
        game.Tap("Yes");
        game.WaitFor(() => game.Host.ReadClipboard() == "Le coq", "the own words");
        game.Pass(0.5f);
        Desk.TryAgain();
        WritingTests.WaitUntilSaved(game);
        HashSet<string> records = [.. question.Fields.Append<AppModel>(question).Append(question.situation).Select(static record => RecordOf(Name(record, "")))];
        Assert.Empty(ValuesOf(Chapter).Where(value => records.Contains(RecordOf(value.Key))).Except(Stored(game)));
        Assert.Equal((QuestionTimerType.TimedAnswer, "Bravo, Lina !"), (question.TimerType, Form.successMessage.Field.Value));
    }

    /// <summary>The clips of a text are counted by its pieces, and a place has two numbers. What else the author has changed there is saved.</summary>
    [Theory]
    [InlineData("audioData", "0@207&0@", "xPos")]
    [InlineData("yPos", "100", "textA")]
    public void WhatMeansNothingAloneGivesWayAsAWhole(string inKey, string inTheirs, string inOwn)
    {
        using var game = WritingTests.Open(river);
        var field = QuestionFieldTests.OfKind(31).Fields[0];
        var expected = Stored(game);
        expected[Name(field, inKey)] = inTheirs;
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/fields/{field.id}", (inKey, inTheirs));
        (field.textA, field.xPos) = ("Un soir, " + field.textA, -200);
        expected[Name(field, inOwn)] = field.ToForm()[inOwn];
        Records.Save(field);
        game.WaitFor(() => game.Sees(EditorPopUpText.Overtaken), "the word about it");
        WritingTests.WaitUntilSaved(game);
        Assert.Equal(expected, Stored(game));
    }

    /// <summary>It belongs to a text that the colleague has changed or deleted, but nobody here has written that.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhoeverOnlyChoseAVoiceIsOfferedNoWords(bool inIsDeleted)
    {
        using var game = WritingTests.Open(river);
        var question = QuestionFieldTests.OfKind(31);
        var field = question.Fields[0];
        if (inIsDeleted) game.Server.ElsewhereAsStaff(HttpMethod.Delete, $"/v2/questions/{question.id}");
        else game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/fields/{field.id}", ("textA", field.ToForm()["textA"].Replace("poisson", "brochet")));
        field.audioData = field.audioData.Replace("446", "207");
        Records.Save(field);
        game.WaitFor(() => game.Sees(inIsDeleted ? EditorPopUpText.Deleted : EditorPopUpText.Overtaken), "the word about it");
        Assert.False(game.Sees("Copy what was left out"));
    }

    /// <summary>The change was still on its way when its author left, and arrives after the chapter was opened again.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void NobodyTakesTheOwnLateChangeForAColleagues(bool inIsKilled)
    {
        using var game = WritingTests.Open(river);
        var key = Name(Menu.QuestionHolder!.Model, "successMessage");
        game.Server.Fault("/v2/questions/*", "pass", inDelayMs: 60000, inMethod: "PUT");
        Form.successMessage.Field.Value = "Bravo";
        game.Tap("Leave chapter");
        game.Tap("Yes");
        game.WaitFor(() => game.Scene == "MainEditor" && Application.GetEditorModel()!.selectedChapter != null, "the way out");
        WritingTests.GoIn(game);
        game.Server.EndFaults();
        game.WaitFor(() => Stored(game)[key] == "Bravo", "the late change");
        Form.successMessage.Field.Value = "Bravo, Lina !";
        if (inIsKilled)
        {
            KeptWorkTests.StartAgain(game);
            game.WaitForScene("InEditor");
        }
        game.Pass(1);
        WritingTests.WaitUntilSaved(game);
        Assert.Equal("Bravo, Lina !", Stored(game)[key]);
    }

    /// <summary>The answers have other rows then: a list opened from an old one would choose for nobody. The situation stays as it is.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhoeverIsOvertakenChoosesAndWritesForWhatIsSeen(bool inIsInSituation)
    {
        using var game = WritingTests.Open(river);
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/questions/{Menu.QuestionHolder!.Model.id}", ("successMessage", "Bien !"));
        game.Server.Fault("/v2/questions/*", "pass", inDelayMs: 60000, inMethod: "PUT");
        game.Tap(Form.successMessage.Field);
        game.Type("Bravo, Lina !");
        var view = Application.GetPanel<SituationView>()!;
        if (inIsInSituation)
        {
            game.Tap("Situation");
            game.Pass(0.6f);
            game.Tap(view.inputField.Field);
        }
        else game.Tap(Application.GetSystem<QuizFieldContainerSystem>()!.AllFields[0].Object.GetAll<VoiceButton>().First());
        game.Pass(0.6f);
        game.Server.EndFaults();
        game.WaitFor(() => game.Sees("Copy what was left out"), "the offer");
        game.Type("Oui.");
        Assert.Equal(inIsInSituation, view.inputField.Field.Value.Contains("Oui.", StringComparison.Ordinal));
        game.Pass(0.6f);
        Assert.Equal(inIsInSituation ? [view] : [], Open());
    }

    /// <summary>Whatever doesn't belong to its answers is the same as before.</summary>
    [Theory]
    [InlineData("Chapter picture")]
    [InlineData("Success picture")]
    [InlineData("Template")]
    [InlineData("Arrange", "Whole exercise")]
    public void WhoeverIsOvertakenGoesOnChoosing(params string[] inOpen)
    {
        using var game = WritingTests.Open(river);
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/questions/{Menu.QuestionHolder!.Model.id}", ("successMessage", "Bien !"));
        game.Server.Fault("/v2/questions/*", "pass", inDelayMs: 60000, inMethod: "PUT");
        Form.successMessage.Field.Value = "Bravo, Lina !";
        foreach (var name in inOpen)
        {
            game.Tap(name);
            game.Pass(0.6f);
        }
        game.Server.EndFaults();
        game.Tap("Yes");
        game.Pass(0.6f);
        Assert.Equal("Bien !", Form.successMessage.Field.Value);
        Assert.Single(Open());
        // The whole exercise is still what is to be moved.
        Assert.False(Application.GetPanel<MenuElementEditor>()!.target.IsExercise);
    }
}
