using Norvel.App;
using Norvel.Data;
using Norvel.Editor;
using Norvel.Editor.Chapter;
using Norvel.Editor.Fields;
using Norvel.Editor.Pickers;
using Norvel.Editor.Situations;
using Norvel.Engine;
using Norvel.PopUps;
using Norvel.Server;

namespace Norvel.Tests;

/// <summary>A colleague has deleted what the author has open.</summary>
public class TwoAuthorsDeletedTests : TwoAuthors
{
    /// <summary>The author is told once, can copy the words that would be lost, and goes on.</summary>
    [Theory]
    [InlineData("questions")]
    [InlineData("exercises")]
    [InlineData("fields")]
    public void ADeletedRecordDisappearsAndTheAuthorsWordsCanBeCopied(string inWhat)
    {
        using var game = WritingTests.Open(river);
        var (exercise, question) = (Menu.SelectedGroupQuestion!.Model, Menu.QuestionHolder!.Model);
        var field = question.Fields[1];
        AppModel deleted = inWhat switch { "questions" => question, "exercises" => exercise, _ => field };
        game.Server.ElsewhereAsStaff(HttpMethod.Delete, $"/v2/{inWhat}/{deleted.GetId()}");
        if (inWhat == "fields") Application.GetSystem<QuizFieldContainerSystem>()!.AllFields.Find(editor => editor.model == field)!.Object.GetAll<EditedText>().First().Field.Value = "Le héron";
        else Form.successMessage.Field.Value = "Le héron";
        game.WaitFor(() => game.Sees("Copy them, to paste them elsewhere?"), "the offer");
        Assert.True(game.Sees(EditorPopUpText.Changed));
        game.Pass(0.5f);
        game.Picture("two-authors-deleted-" + inWhat);
        // The keys of an author who is still typing must not accept or decline the offer.
        game.Press(Key.Enter);
        game.Press(Key.Space);
        game.Pass(0.5f);
        game.Tap("Yes");
        game.WaitFor(() => game.Host.ReadClipboard() == "Le héron", "the words, without what nobody has changed");
        Assert.Equal(0, Desk.Unsaved);
        Assert.Equal((inWhat != "exercises", inWhat == "fields"), (Chapter.Exercises.Exists(shown => shown.id == exercise.id), Menu.QuestionHolder!.Model.id == question.id));
        Assert.DoesNotContain(Menu.QuestionHolder!.Model.Fields, shown => shown.id == field.id);
        game.Pass(1);
        Assert.Null(game.Find("Yes"));
    }

    /// <summary>The author copies the words of two deleted questions before there is time to paste them.</summary>
    [Fact]
    public void WordsThatAreCopiedLaterAreAddedToTheClipboard()
    {
        using var game = WritingTests.Open(river);
        foreach (var (own, copied) in new[] { ("Le héron", "Le héron"), ("La loutre", "Le héron\nLa loutre"), ("Le brochet", "Le brochet") })
        {
            if (own == copied) game.Host.WriteClipboard("Lina");
            game.Server.ElsewhereAsStaff(HttpMethod.Delete, $"/v2/questions/{Menu.QuestionHolder!.Model.id}");
            Form.successMessage.Field.Value = own;
            game.Tap("Yes");
            game.WaitFor(() => game.Host.ReadClipboard() == copied, "the words");
            game.Pass(2);
        }
    }

    /// <summary>
    /// The back-end has created the question, but its response got lost. A colleague deletes the question before the repeated request arrives. The
    /// exercise around it still exists.
    /// </summary>
    [Theory]
    [InlineData("New question", EditorPopUpText.Changed)]
    [InlineData("Copy there", "The question was not copied.")]
    public void AQuestionThatIsDeletedBeforeItAppearsRemovesNothingElse(string inMade, string inTold)
    {
        using var game = WritingTests.Open(river);
        var (before, exercises) = (Stored(game), Chapter.Exercises.Count);
        game.Server.Fault("/v2/**", "lose", inMethod: "POST");
        game.Server.Fault("/v2/**", "pass", inDelayMs: 60000, inMethod: "POST");
        if (inMade == "New question")
        {
            game.Tap(inMade);
            WritingTests.Choose(game, "Other", "Résumé");
        }
        else
        {
            game.Tap("Arrange");
            game.Pass(0.6f);
            ArrangeTests.Choose(game, [.. river, "3"]);
            game.Tap(inMade);
            game.Tap("Yes");
        }
        game.WaitFor(() => game.Server.HasFaulted, "the second try");
        var made = Stored(game).Keys.First(key => key.StartsWith(nameof(QuestionModel), StringComparison.Ordinal) && !before.ContainsKey(key)).Split(' ')[1];
        game.Server.ElsewhereAsStaff(HttpMethod.Delete, $"/v2/questions/{made}");
        game.Server.EndFaults();
        game.WaitFor(() => game.Find("Ok") != null, "the word about it");
        Assert.True(game.Sees(inTold));
        Assert.Equal(exercises, Chapter.Exercises.Count);
    }

    /// <summary>
    /// A colleague deletes the question while the author is in the middle of a sentence. The rest must not go into the next question.
    /// </summary>
    [Theory]
    [InlineData("questions")]
    [InlineData("exercises")]
    public void ASentenceInADeletedQuestionDoesNotContinueInTheNext(string inWhat)
    {
        using var game = WritingTests.Open(river);
        var (exercise, question) = (Menu.SelectedGroupQuestion!.Model, Menu.QuestionHolder!.Model);
        var before = Stored(game);
        game.Tap(Form.mainQuestion.Field);
        game.Press(Key.End);
        game.Type(" Le héron");
        WritingTests.WaitUntilSaved(game);
        game.Server.ElsewhereAsStaff(HttpMethod.Delete, $"/v2/{inWhat}/{(inWhat == "questions" ? question : (AppModel)exercise).GetId()}");
        foreach (var letter in " s’envole au-dessus de la rivière, et Lina le suit des yeux jusqu’au soir.")
        {
            game.Type($"{letter}");
            // From time to time the author pauses.
            game.Pass(letter == ',' ? 1 : 0.05f);
        }
        game.WaitFor(() => game.Sees("Copy them, to paste them elsewhere?"), "the offer");
        game.Pass(0.5f);
        game.Tap("Yes");
        game.WaitFor(() => game.Host.ReadClipboard().EndsWith(" s’envole au-dessus de la rivière,", StringComparison.Ordinal), "the words");
        game.Pass(1);
        var stored = Stored(game);
        Assert.All(stored.Where(static value => !value.Key.EndsWith("exercises", StringComparison.Ordinal) && !value.Key.EndsWith("questions", StringComparison.Ordinal)), value => Assert.Equal(before[value.Key], value.Value));
    }

    /// <summary>
    /// Every dialog that is open over a deleted question closes with it. Otherwise the author would go on writing for nothing, or choose
    /// something for the next question.
    /// </summary>
    [Theory]
    [InlineData("Situation")]
    [InlineData("Situation", "Choose voice")]
    [InlineData("Situation", "Copy from this chapter")]
    [InlineData("Situation", "ZoomPicture")]
    [InlineData("Situation", "Preview situation")]
    [InlineData("Success picture")]
    [InlineData("Success picture", "Zoom")]
    [InlineData("Font")]
    [InlineData("Template")]
    [InlineData("Arrange")]
    public void DialogsCloseTogetherWithTheirDeletedQuestion(params string[] inOpen)
    {
        using var game = WritingTests.Open(river);
        var question = Menu.QuestionHolder!.Model;
        game.Server.ElsewhereAsStaff(HttpMethod.Delete, $"/v2/questions/{question.id}");
        game.Server.Fault("/v2/questions/*", "pass", inDelayMs: 60000, inMethod: "PUT");
        game.Tap(Form.successMessage.Field);
        game.Type("Bravo, Lina !");
        foreach (var (before, name) in inOpen.Index())
        {
            // Only a picture that is loaded can be enlarged.
            if (name == "Zoom") game.WaitFor(() => game.Find("Zoom")?.GetUpwards<RecyclableIconItem>()?.IconModel.sprite.IsAlive() == true, "the pictures");
            game.Tap(name);
            game.WaitFor(() => Open().Count > before, name);
            game.Pass(0.6f);
            if (name == "Situation") Application.GetPanel<SituationView>()!.inputField.Field.Value = "Le héron";
        }
        game.Server.EndFaults();
        game.WaitFor(() => game.Sees("Copy them, to paste them elsewhere?"), "the offer");
        game.Pass(0.6f);
        game.Picture("two-authors-open-" + inOpen[^1]);
        Assert.Empty(Open());
        game.Tap("Yes");
        game.WaitFor(() => game.Host.ReadClipboard() == (inOpen[0] == "Situation" ? "Bravo, Lina !\nLe héron" : "Bravo, Lina !"), "all words");
        game.Pass(1);
        Assert.Null(game.Find("Yes") ?? game.Find("Ok"));
        Assert.Empty(LostWords.Waiting);

    }

    [Theory]
    [InlineData(false, false)]
    [InlineData(true, false)]
    [InlineData(true, true)]
    public void AnExerciseThatAColleagueHasDeletedTakesNoNewQuestionOrOrder(bool inIsMove, bool inLivesOn)
    {
        using var game = WritingTests.Open(river);
        var exercise = Menu.SelectedGroupQuestion!.Model;
        if (inLivesOn) game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/questions/{exercise.Questions[0].id}", ("exerciseId", $"{Chapter.Exercises[1].id}"));
        game.Server.ElsewhereAsStaff(HttpMethod.Delete, $"/v2/exercises/{exercise.id}");
        if (inIsMove) game.Tap("Move down");
        else
        {
            game.Tap("New question");
            WritingTests.Choose(game, "Other", "Résumé");
        }
        game.WaitFor(() => !Chapter.Exercises.Contains(exercise) && game.Sees(EditorPopUpText.Changed), "its end");
        game.Pass(0.5f);
        game.Tap("Ok");
        WritingTests.WaitUntilSaved(game);
        Assert.Equal(Chapter.Exercises[0], Menu.SelectedGroupQuestion!.Model);
    }
}
