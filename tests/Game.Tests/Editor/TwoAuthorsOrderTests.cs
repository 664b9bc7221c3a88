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

/// <summary>Exercises and questions get another place.</summary>
public class TwoAuthorsOrderTests : TwoAuthors
{
    /// <summary>Its answer comes after the exercise has gone.</summary>
    [Fact]
    public void AnOrderBringsNoDeletedExerciseBack()
    {
        using var game = WritingTests.Open(river);
        var (isDone, order) = (false, Chapter.Exercises.AsEnumerable().Reverse().ToList());
        Menu.ReorderExercises(order, _ => isDone = true);
        Menu.Drop(order[1]);
        game.WaitFor(() => isDone, "the order");
        order.RemoveAt(1);
        Assert.Equal(order, Chapter.Exercises);
    }

    /// <summary>The list of whoever deletes may be older than a colleague's order.</summary>
    [Fact]
    public void WhoeverDeletesLeavesTheOrderThatAColleagueHasSaved()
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

    /// <summary>The move is refused, late, or waits for the connection, and the back-end still has the old order when it closes the gap.</summary>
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

    /// <summary>The list is older than what the colleague has done.</summary>
    [Theory]
    [InlineData("deletes")]
    [InlineData("adds")]
    public void WhoeverMovesAQuestionStoresTheOrderOnTheScreen(string inColleague)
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
        // Those of the colleague stand between them.
        Assert.Equal(Ids(exercise.Questions.Skip(inColleague == "deletes" ? 1 : 0)), string.Join(',', inColleague == "adds" ? [.. stored[..3], stored[^1]] : stored));

        void MoveUp(QuestionModel inQuestion)
        {
            GoTo(inQuestion);
            Menu.QuestionHolder!.indexUpButton.Click();
            WritingTests.WaitUntilSaved(game);
        }
    }

    /// <summary>An order counts as a whole: the author sees the colleague's first, and then both moves stand.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhoeverMovesSomethingLeavesTheOrderThatAColleagueHasSavedMeanwhile(bool inIsExercise)
    {
        using var game = WritingTests.Open(river);
        var exercise = Chapter.Exercises[0];
        int[] ids = [.. inIsExercise ? Chapter.Exercises.Select(static exercise => exercise.id) : exercise.Questions.Select(static question => question.id)];
        int[] theirs = [ids[0], ids[2], ids[1], .. ids[3..]], both = [ids[2], ids[0], ids[1], .. ids[3..]];
        int[] Shown() => [.. inIsExercise ? Application.GetPanel<MenuPanel>()!.Entries.Children.Select(static child => child.Get<GroupQuestionButton>()!.Model.id) : Menu.SelectedGroupQuestion!.Holders.Select(static holder => holder.Model.id)];
        void MoveDown()
        {
            game.Tap(inIsExercise ? "Exercise down" : "Move down");
            if (!inIsExercise) return;
            game.Tap("Save order");
            game.Tap("Yes");
        }
        if (inIsExercise)
        {
            game.Server.ElsewhereAsStaff(HttpMethod.Post, "/v2/exercises/reorder", ("reorderedQuestionGroups", string.Join(',', theirs)));
            game.Tap("Arrange");
            game.Pass(0.6f);
        }
        else game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/exercises/{exercise.id}", ("questions", string.Join(',', theirs)));
        MoveDown();
        game.WaitFor(() => game.Sees(EditorPopUpText.Reordered), "the word about it");
        game.Pass(0.6f);
        game.Picture("two-authors-order-" + inIsExercise);
        Assert.Equal(theirs, Shown());
        game.Tap("Ok");
        game.Pass(0.6f);
        MoveDown();
        if (inIsExercise) game.WaitFor(() => game.Sees("Exercise Reordered successfully"), "the new order");
        WritingTests.WaitUntilSaved(game);
        Assert.Equal(both, Shown());
        Assert.Equal(string.Join(',', both), Stored(game)[inIsExercise ? Name(Chapter, "exercises") : Name(exercise, "questions")]);
    }

    /// <summary>The move had arrived, and nobody heard of it. What goes out again comes after the colleague's.</summary>
    [Theory]
    [InlineData("questions")]
    [InlineData("exercises")]
    public void AMoveThatComesAgainLateTakesNothingBack(string inWhat)
    {
        using var game = WritingTests.Open(river);
        var (question, exercise) = (Menu.QuestionHolder!.Model, Menu.SelectedGroupQuestion!.Model);
        var isQuestion = inWhat == "questions";
        game.Server.Fault($"/v2/{inWhat}/*", "lose", inMethod: "PUT");
        game.Server.Fault($"/v2/{inWhat}/*", "pass", inDelayMs: 60000, inMethod: "PUT");
        game.Tap("Arrange");
        game.Pass(0.6f);
        if (!isQuestion) game.Tap("Whole exercise");
        ArrangeTests.Choose(game, isQuestion ? [.. river, "3"] : ["Year 5", "Français", "Lecture", "Le dragon enrhumé"]);
        game.Tap("Move there");
        game.Tap("Yes");
        game.WaitFor(() => game.Server.HasFaulted, "the second try");
        game.Server.ElsewhereAsStaff(HttpMethod.Put, isQuestion ? $"/v2/questions/{question.id}" : $"/v2/exercises/{exercise.id}", isQuestion ? ("exerciseId", $"{Chapter.Exercises[1].id}") : ("chapterId", "322"));
        game.Server.EndFaults();
        game.WaitFor(() => game.Sees(EditorPopUpText.MovedAway), "the word about it");
        game.Pass(0.6f);
        game.Tap("Ok");
        Assert.Equal(isQuestion, Chapter.Exercises[1].Questions.Contains(question));
        Assert.Equal(isQuestion, Chapter.Exercises.Contains(exercise));
        if (isQuestion) Assert.Equal($"{Chapter.Exercises[1].id}", Stored(game)[Name(question, "exerciseId")]);
    }

    /// <summary>Else all that is written next would land where its author doesn't see it.</summary>
    [Theory]
    [InlineData("questions", "exerciseId", 32201, false)]
    [InlineData("questions", "exerciseId", 32102, false)]
    [InlineData("exercises", "chapterId", 322, false)]
    [InlineData("exercises", "chapterId", 322, true)]
    public void WhoeverWritesInWhatAColleagueHasMovedHearsOfIt(string inWhat, string inKey, int inPlace, bool inIsNew)
    {
        using var game = WritingTests.Open(river);
        var (exercise, question) = (Menu.SelectedGroupQuestion!.Model, Menu.QuestionHolder!.Model);
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/{inWhat}/{(inWhat == "questions" ? question : (AppModel)exercise).GetId()}", (inKey, $"{inPlace}"));
        if (inIsNew)
        {
            game.Tap("New question");
            WritingTests.Choose(game, "Other", "Résumé");
        }
        else Form.successMessage.Field.Value = "Bravo, Lina !";
        game.WaitFor(() => game.Sees($"{EditorPopUpText.MovedAway}:") && game.Sees($"Exercise 1{(inWhat == "questions" ? ", question 1" : "")} “Que cherche Lina ?”"), "the word about it");
        Assert.Equal(inWhat == "questions", Chapter.Exercises.Contains(exercise));
        Assert.Equal(Chapter.Exercises.Find(other => other.id == inPlace), Chapter.Exercises.Find(other => other.Questions.Contains(question)));
        game.Tap("Ok");
        game.Pass(1);
        Assert.Null(game.Find("Yes") ?? game.Find("Ok"));
    }

    /// <summary>The list changes beside it, in the middle of a sentence. The last one leaves an empty exercise behind.</summary>
    [Theory]
    [InlineData(false, false)]
    [InlineData(true, false)]
    [InlineData(false, true)]
    public void ASentenceGoesOnWhereAColleagueHasMovedIt(bool inIsField, bool inIsLast)
    {
        using var game = WritingTests.Open(river);
        var question = Menu.QuestionHolder!.Model;
        if (inIsLast)
            foreach (var other in Chapter.Exercises[0].Questions.Skip(1).ToList())
            {
                game.Server.ElsewhereAsStaff(HttpMethod.Delete, $"/v2/questions/{other.id}");
                Menu.Drop(other);
            }
        var text = inIsField ? Texts()[1] : Form.mainQuestion;
        var expected = text.Field.Value + " Le héron s’envole, et Lina le suit des yeux, puis elle rentre.";
        game.Tap(text.Field);
        game.Press(Key.End);
        foreach (var letter in expected[text.Field.Value.Length..])
        {
            if (letter == 'h')
            {
                game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/questions/{question.id}", ("exerciseId", $"{Chapter.Exercises[1].id}"));
                Form.successMessage.Field.Value = "Bravo, Lina !";
            }
            game.Type($"{letter}");
            game.Pass(letter == ',' ? 1.2f : 0.05f);
        }
        Assert.True(game.Sees(EditorPopUpText.MovedAway));
        game.Pass(0.6f);
        game.Picture($"two-authors-goes-on-{inIsField}-{inIsLast}");
        WritingTests.WaitUntilSaved(game);
        Assert.Contains(question, Chapter.Exercises[1].Questions);
        Assert.Equal((question, Chapter.Exercises[1]), (Menu.QuestionHolder!.Model, Menu.SelectedGroupQuestion!.Model));
        Assert.Equal(expected, Stored(game)[inIsField ? Name(question.Fields[1], "textA") : Name(question, "mainQuestion")]);
    }

    /// <summary>While the order of its exercise is still to be saved, nobody can say whether the move is one's own.</summary>
    [Fact]
    public void WhoeverHasAlsoMovedSomethingHearsOfAColleaguesMove()
    {
        using var game = WritingTests.Open(river);
        var (exercise, question) = (Chapter.Exercises[0], Chapter.Exercises[0].Questions[2]);
        game.Server.Stop();
        GoTo(question);
        Form.successMessage.Field.Value = "Bravo, Lina !";
        GoTo(exercise.Questions[0]);
        game.Step();
        Menu.QuestionHolder!.indexDownButton.Click();
        game.Pass(1);
        game.Server.Start();
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/questions/{question.id}", ("exerciseId", $"{Chapter.Exercises[1].id}"));
        game.WaitFor(() => game.Sees(EditorPopUpText.MovedAway), "the word about it", 60);
        Assert.Contains(question, Chapter.Exercises[1].Questions);
    }

    /// <summary>It left the exercise and came back, so it stands last there.</summary>
    [Fact]
    public void AQuestionThatWasAwayIsMovedAsTheScreenShowsIt()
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
