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
using Norvel.Ui;

namespace Norvel.Tests;

/// <summary>Two authors move exercises and questions.</summary>
public class TwoAuthorsOrderTests : TwoAuthors
{
    /// <summary>The response to the new order arrives after one of the exercises was deleted.</summary>
    [Fact]
    public void ALateOrderDoesNotRestoreADeletedExercise()
    {
        using var game = WritingTests.Open(river);
        var (isDone, order) = (false, Chapter.Exercises.AsEnumerable().Reverse().ToList());
        Menu.ReorderExercises(order, _ => isDone = true);
        Menu.Drop(order[1]);
        game.WaitFor(() => isDone, "the order");
        order.RemoveAt(1);
        Assert.Equal(order, Chapter.Exercises);
    }

    /// <summary>The list of the author who deletes something may be older than the order that a colleague has saved.</summary>
    [Fact]
    public void ADeletionKeepsTheOrderThatAColleagueHasSaved()
    {
        using var first = WritingTests.Open(river);
        using var second = StaffSignInTests.AtTree(first);
        WritingTests.GoIn(second, river, inIsInUse: true);
        var isDone = false;
        var (exercises, questions) = (Chapter.Exercises.ToArray(), Chapter.Exercises[0].Questions.ToArray());
        Menu.ReorderExercises([.. exercises.Reverse()], error => isDone = error == null);
        second.WaitFor(() => isDone, "the colleague's order");
        GoTo(questions[2]);
        foreach (var _ in questions.Skip(1))
        {
            Menu.QuestionHolder!.indexUpButton.Click();
            WritingTests.WaitUntilSaved(second);
        }

        Switch(first);
        GoTo(Chapter.Exercises[0].Questions[0]);
        first.Step();
        first.Tap("Delete question");
        first.Tap("Yes");
        first.WaitFor(static () => Chapter.Exercises[0].Questions.Count == 2, "the end of the question");
        GoTo(Chapter.Exercises[1].Questions[0]);
        Menu.RemoveExercise();
        first.Tap("Yes");
        first.WaitFor(() => Chapter.Exercises.Count < exercises.Length, "the end of the exercise");
        first.Pass(1);
        WritingTests.WaitUntilSaved(first);
        var stored = Stored(first);
        Assert.Equal(Ids([.. exercises.Reverse().Where(exercise => exercise != exercises[1])]), stored[Name(Chapter, "exercises")]);
        Assert.Equal(Ids([questions[2], questions[1]]), stored[Name(exercises[0], "questions")]);
    }

    /// <summary>
    /// The request that moves a question is refused, delayed or waits for the connection. Meanwhile the author deletes another question or moves it
    /// to another exercise, and the back-end renumbers the rest in the order that it has stored.
    /// </summary>
    [Theory]
    [InlineData("refused", true)]
    [InlineData("late", true)]
    [InlineData("offline", true)]
    [InlineData("refused", false)]
    public void AMoveArrivesAlthoughAnotherQuestionGoesFirst(string inLine, bool inIsDeleted)
    {
        using var game = WritingTests.Open(river);
        var exercise = Chapter.Exercises[0];
        QuestionModel[] questions = [.. exercise.Questions];
        GoTo(questions[2]);
        game.Step();
        if (inLine == "offline") game.Server.Stop();
        else game.Server.Fault("/v2/exercises/*", inLine == "late" ? "pass" : "status", inStatus: 503, inTimes: 1, inDelayMs: inLine == "late" ? 60000 : 0, inMethod: "PUT");
        Menu.QuestionHolder!.indexUpButton.Click();
        game.Pass(0.5f);
        GoTo(questions[0]);
        game.Pass(0.5f);
        if (inIsDeleted)
        {
            game.Tap("Delete question");
            game.Tap("Yes");
        }
        else
        {
            var entry = Menu.SelectedGroupQuestion!;
            Application.GetSystem<ArrangeSystem>()!.MoveQuestion(questions[0], Chapter.Exercises[1].id, _ => Menu.OnUpdateExercise(entry, questions[0]));
        }
        game.Pass(0.5f);
        if (inLine == "offline") game.Server.Start();
        game.WaitFor(() => exercise.Questions.Count == 2, "the end", 60);
        game.Server.EndFaults();
        game.Pass(1);
        if (inLine == "refused") game.Tap("Try again");
        WritingTests.WaitUntilSaved(game);
        Assert.Equal(Ids([questions[2], questions[1]]), Ids(exercise.Questions));
        Assert.Equal(Ids(exercise.Questions), Stored(game)[Name(exercise, "questions")]);
    }

    /// <summary>The list on the screen is older than the colleague's change.</summary>
    [Theory]
    [InlineData("deletes")]
    [InlineData("adds")]
    public void MovingAQuestionStoresTheOrderOnTheScreen(string inColleague)
    {
        using var game = WritingTests.Open(river);
        var exercise = Chapter.Exercises[0];
        QuestionModel[] questions = [.. exercise.Questions];
        MoveUp(questions[2]);
        if (inColleague == "deletes") game.Server.ElsewhereAsStaff(HttpMethod.Delete, $"/v2/questions/{questions[0].id}");
        else
            for (var i = 0; i < 2; i++) game.Server.ElsewhereAsStaff(HttpMethod.Post, "/v2/questions", ("exerciseId", $"{exercise.id}"), ("templateId", "1"), ("index", $"{4 + i}"));
        MoveUp(questions[1]);
        Assert.Equal(Ids(questions), Ids(exercise.Questions));
        game.Tap("New question");
        WritingTests.Choose(game, "Other", "Résumé");
        game.WaitFor(() => exercise.Questions.Count == 4, "the question");
        var stored = Stored(game)[Name(exercise, "questions")].Split(',');
        // The colleague's new questions stand between those on the screen.
        Assert.Equal(Ids(exercise.Questions.Skip(inColleague == "deletes" ? 1 : 0)), string.Join(',', inColleague == "adds" ? [.. stored[..3], stored[^1]] : stored));

        void MoveUp(QuestionModel inQuestion)
        {
            GoTo(inQuestion);
            Menu.QuestionHolder!.indexUpButton.Click();
            WritingTests.WaitUntilSaved(game);
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void OfTwoOrdersTheLaterOneCounts(bool inIsExercise)
    {
        using var game = WritingTests.Open(river);
        var exercise = Chapter.Exercises[0];
        int[] ids = [.. inIsExercise ? Chapter.Exercises.Select(static exercise => exercise.id) : exercise.Questions.Select(static question => question.id)];
        var theirs = string.Join(',', (int[])[ids[0], ids[2], ids[1], .. ids[3..]]);
        if (inIsExercise) game.Server.ElsewhereAsStaff(HttpMethod.Post, "/v2/exercises/reorder", ("reorderedQuestionGroups", theirs));
        else game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/exercises/{exercise.id}", ("questions", theirs));
        if (inIsExercise)
        {
            game.Tap("Arrange");
            game.Pass(0.6f);
            game.Tap("Exercise down");
            game.Tap("Save order");
            game.Tap("Yes");
            game.WaitFor(() => game.Sees("Exercise Reordered successfully"), "the new order");
        }
        else game.Tap("Move down");
        WritingTests.WaitUntilSaved(game);
        Assert.Equal(string.Join(',', (int[])[ids[1], ids[0], .. ids[2..]]), Stored(game)[inIsExercise ? Name(Chapter, "exercises") : Name(exercise, "questions")]);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ASentenceIsSavedAlthoughAColleagueMovesTheQuestion(bool inIsField)
    {
        using var game = WritingTests.Open(river);
        var question = Menu.QuestionHolder!.Model;
        var text = inIsField ? Texts()[1] : Form.mainQuestion;
        var expected = text.Field.Value + " Le héron s’envole, et Lina le suit des yeux, puis elle rentre.";
        game.Tap(text.Field);
        game.Press(Key.End);
        foreach (var letter in expected[text.Field.Value.Length..])
        {
            if (letter == 'h') game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/questions/{question.id}", ("exerciseId", $"{Chapter.Exercises[1].id}"));
            game.Type($"{letter}");
            game.Pass(letter == ',' ? 1.2f : 0.05f);
        }
        WritingTests.WaitUntilSaved(game);
        var stored = Stored(game);
        Assert.Equal((expected, $"{Chapter.Exercises[1].id}"), (stored[inIsField ? Name(question.Fields[1], "textA") : Name(question, "mainQuestion")], stored[Name(question, "exerciseId")]));
    }

    /// <summary>The question was moved to another exercise and back, so it is the last one there.</summary>
    [Fact]
    public void AQuestionThatWasMovedBackIsReorderedAsTheScreenShows()
    {
        using var game = WritingTests.Open(river);
        var exercise = Chapter.Exercises[0];
        QuestionModel[] questions = [.. exercise.Questions];
        foreach (var target in (ExerciseModel[])[Chapter.Exercises[1], exercise])
        {
            GoTo(questions[1]);
            var (entry, isDone) = (Menu.SelectedGroupQuestion!, false);
            Application.GetSystem<ArrangeSystem>()!.MoveQuestion(questions[1], target.id, _ =>
            {
                Menu.OnUpdateExercise(entry, questions[1]);
                isDone = true;
            });
            game.WaitFor(() => isDone, "its other place");
        }
        GoTo(questions[1]);
        Menu.QuestionHolder!.indexUpButton.Click();
        WritingTests.WaitUntilSaved(game);
        Assert.Equal(Ids(questions), Ids(exercise.Questions));
        Assert.Equal(Ids(questions), Stored(game)[Name(exercise, "questions")]);
    }
}
