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

/// <summary>Both authors write in the same text.</summary>
public class TwoAuthorsTypingTests : TwoAuthors
{
    /// <summary>
    /// The author types into a text that a colleague has changed meanwhile. The tool then shows the colleague's text, in which the author can go on
    /// typing, and offers the author's version for copying.
    /// </summary>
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
        game.WaitFor(() => game.Sees(EditorPopUpText.Changed), "the word about it");
        game.Pass(0.5f);
        game.Picture("two-authors-letter");
        // The author is still typing and has not read the message yet.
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

    /// <summary>Both authors change the same answer, and the colleague also changes other parts of the question.</summary>
    [Fact]
    public void AfterAConflictTheWholeQuestionIsShownAsItIsStored()
    {
        using var game = WritingTests.Open(river);
        var question = Menu.QuestionHolder!.Model;
        var icon = Application.GetEditorModel()!.chapterIconsHolder.Icons[0].id;
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/questions/{question.id}", ("subQuestion", "Regarde bien."), ("successIconId", $"{icon}"), ("time", "30"));
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/fields/{question.Fields[0].id}", ("textA", "La poule"));
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/fields/{question.Fields[1].id}", ("textA", "La vache"), ("toggleA", "True"));
        game.Server.ElsewhereAsStaff(HttpMethod.Post, "/v2/fields", ("questionId", $"{question.id}"), ("templateId", $"{question.templateId}"), ("index", "3"), ("type", question.Fields[2].type), ("textA", "L’âne"));
        game.Server.ElsewhereAsStaff(HttpMethod.Post, $"/v2/situations/{question.situation!.id}/update", ("title", "À la ferme"));
        // Only the author has changed these two texts. One of them is still unsaved when the question is loaded again.
        game.Server.Fault($"/v2/fields/{question.Fields[2].id}", "status", inStatus: 503, inMethod: "PUT");
        Texts()[2].Field.Value = "Le mouton";
        Form.successMessage.Field.Value = "Bravo, Lina !";
        Texts()[0].Field.Value = "Le coq";
        game.WaitFor(() => game.Sees(EditorPopUpText.Changed), "the word about it");
        game.Pass(0.5f);
        game.Picture("two-authors-whole");
        Assert.Equal(["La poule", "La vache", "Le mouton", "L’âne"], Texts().Select(static text => text.Field.Value));
        game.Tap("Yes");
        game.WaitFor(() => game.Host.ReadClipboard() == "Le coq", "the own words");
        game.Pass(0.5f);
        Desk.TryAgain();
        WritingTests.WaitUntilSaved(game);
        question = Menu.QuestionHolder!.Model;
        HashSet<string> records = [.. question.Fields.Append<AppModel>(question).Append(question.situation!).Select(static record => RecordOf(Name(record, "")))];
        Assert.Empty(ValuesOf(Chapter).Where(value => records.Contains(RecordOf(value.Key))).Except(Stored(game)));
        Assert.Equal((QuestionTimerType.TimedAnswer, "Bravo, Lina !"), (question.TimerType, Form.successMessage.Field.Value));
    }

    /// <summary>
    /// A text belongs together with the list of its clips, and x with y. If a colleague has changed one of the two values, the author's change to
    /// the other one is refused. The author's other changes are saved.
    /// </summary>
    [Theory]
    [InlineData("audioData", "0@207&0@", "xPos")]
    [InlineData("yPos", "100", "textA")]
    public void ValuesThatBelongTogetherAreReplacedTogether(string inKey, string inTheirs, string inOwn)
    {
        using var game = WritingTests.Open(river);
        var field = QuestionFieldTests.OfKind(31).Fields[0];
        var expected = Stored(game);
        expected[Name(field, inKey)] = inTheirs;
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/fields/{field.id}", (inKey, inTheirs));
        (field.textA, field.xPos) = ("Un soir, " + field.textA, -200);
        expected[Name(field, inOwn)] = field.ToForm()[inOwn];
        Records.Save(field);
        game.WaitFor(() => game.Sees(EditorPopUpText.Changed), "the word about it");
        WritingTests.WaitUntilSaved(game);
        Assert.Equal(expected, Stored(game));
    }

    /// <summary>
    /// The voice belongs to a text that the colleague has changed or deleted. The author has written no words that could be offered.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AnAuthorWhoOnlyChoseAVoiceIsOfferedNoWords(bool inIsDeleted)
    {
        using var game = WritingTests.Open(river);
        var question = QuestionFieldTests.OfKind(31);
        var field = question.Fields[0];
        if (inIsDeleted) game.Server.ElsewhereAsStaff(HttpMethod.Delete, $"/v2/questions/{question.id}");
        else game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/fields/{field.id}", ("textA", field.ToForm()["textA"].Replace("poisson", "brochet")));
        field.audioData = field.audioData.Replace("446", "207");
        Records.Save(field);
        game.WaitFor(() => game.Sees(EditorPopUpText.Changed), "the word about it");
        Assert.False(game.Sees("Copy them, to paste them elsewhere?"));
    }

    /// <summary>
    /// The author has put the former text back while the change was under way. The change arrives only after the chapter was opened again.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ALateChangeByTheAuthorIsNotTakenForAColleagues(bool inIsKilled)
    {
        using var game = WritingTests.Open(river);
        var key = Name(Menu.QuestionHolder!.Model, "successMessage");
        game.Server.Fault("/v2/questions/*", "pass", inDelayMs: 60000, inMethod: "PUT");
        var former = Form.successMessage.Field.Value;
        Form.successMessage.Field.Value = "Bravo";
        game.WaitFor(() => game.Server.HasFaulted, "the change");
        Form.successMessage.Field.Value = former;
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

    /// <summary>
    /// The author switches an answer on and off again. The first request arrives last, its response gets lost, and the request that would correct the
    /// value fails. The back-end then has a value that the author has replaced.
    /// </summary>
    [Fact]
    public void AValueThatAnEarlierRequestHasOverwrittenIsNotTakenForSaved()
    {
        using var game = WritingTests.Open(river);
        var field = Menu.QuestionHolder!.Model.Fields[0];
        var (address, key, was) = ($"/v2/fields/{field.id}", Name(field, "toggleA"), field.toggleA);
        game.Server.Fault(address, "lose", inDelayMs: 60000, inMethod: "PUT");
        field.toggleA = !was;
        Records.Save(field);
        game.WaitFor(() => game.Server.HasFaulted, "the first request");
        field.toggleA = was;
        Records.Save(field);
        game.WaitFor(() => game.Host.Web.UnderWay == 1, "the second response");
        game.Server.Fault(address, inTimes: -1, inMethod: "PUT", inIsOnly: true);
        game.WaitFor(() => !Desk.IsSaving(field), "the third response");
        game.Pass(1);
        Assert.Equal($"{!was}", Stored(game)[key]);
        Assert.True(game.Sees("1 change is not saved"));
        game.Server.EndFaults();
        Desk.TryAgain();
        WritingTests.WaitUntilSaved(game);
        Assert.Equal($"{was}", Stored(game)[key]);
    }
}
