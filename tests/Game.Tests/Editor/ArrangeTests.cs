using System.Text.Json;
using Norvel.App;
using Norvel.Data;
using Norvel.Editor.Arrange;
using Norvel.Editor.Chapter;
using Norvel.Editor.Fields;
using Norvel.Editor.Trial;
using Norvel.Engine;
using Norvel.PopUps;
using Norvel.Server;

namespace Norvel.Tests;

public class ArrangeTests
{
    static readonly string[] river = ["Year 3", "Français", "Lecture", "Au bord de la rivière"];

    static EditorModels Models => Application.GetEditorModel()!;
    static List<ExerciseModel> Exercises => Models.selectedChapter!.Exercises;
    static MenuSystem Menu => Application.GetSystem<MenuSystem>()!;
    static QuestionModel? Question => Menu.QuestionHolder?.Model;
    static MenuElementEditor Panel => Application.GetPanel<MenuElementEditor>()!;

    static void Open(GameSession inGame)
    {
        inGame.Tap("Arrange");
        inGame.Pass(0.3f);
    }

    /// <summary>Chooses a level, a subject, a chapter type, a chapter and an exercise, as far as they are given.</summary>
    internal static void Choose(GameSession inGame, params string[] inPlace)
    {
        for (var i = 0; i < inPlace.Length; i++) Choose(inGame, i, inPlace[i]);
    }

    static void Choose(GameSession inGame, int inStep, string inLabel)
    {
        var list = Panel.target.Steps[inStep];
        inGame.WaitFor(() => list.Items.Exists(item => item.Label == inLabel), inLabel);
        inGame.Tap(list.mainButton);
        inGame.Pass(0.1f);
        inGame.Tap(list.Items.First(item => item.Label == inLabel));
    }

    /// <summary>Leaves the chapter and opens one, which then shows what the back-end has stored.</summary>
    static void GoTo(GameSession inGame, params string[] inPlace)
    {
        inGame.Tap("Leave chapter");
        inGame.WaitForScene("MainEditor");
        inGame.WaitFor(() => Models.selectedChapter != null && !inGame.Sees("One moment"), "the place of the last time");
        WritingTests.GoIn(inGame, inPlace);
    }

    [Fact]
    public void AnExerciseChangesItsPlaceOnceThatIsSaved()
    {
        using var game = WritingTests.Open(river);
        var old = Exercises.ToList();
        List<ExerciseModel> Shown() => [.. Application.GetPanel<MenuPanel>()!.Entries.Children.Select(static child => child.Get<GroupQuestionButton>()!.Model)];
        Open(game);
        game.Picture("arrange");
        Assert.False(Panel.orderUp.IsInteractable);
        game.Tap("Exercise down");
        game.Tap("Exercise down");
        Assert.Equal([old[1], old[2], old[0], .. old[3..]], Shown());
        game.Picture("arrange-order");
        game.Press(Key.Escape);
        game.Tap("Yes");
        // The closing panel is still visible, but no longer belongs to an exercise.
        Panel.orderUp.Click();
        game.WaitFor(() => !Panel.IsOpen, "its end");
        Assert.Equal(old, Shown());

        // The author goes on with another exercise of the list.
        game.Pass(0.3f);
        Open(game);
        game.Tap("Exercise down");
        Menu.OpenSelectedExercise(old[2], old[2].Questions[0]);
        game.WaitFor(() => game.Sees("The new order was not saved"), "the word about it");
        game.Picture("arrange-left");
        Assert.Equal(old, Shown());
        Menu.OpenSelectedExercise(old[0], old[0].Questions[0]);
        game.WaitFor(() => !game.Sees("The new order was not saved"), "the end of the message");

        // The author wants to leave the chapter, stays, and then plays the question.
        Open(game);
        game.Tap("Exercise down");
        game.Tap("Leave chapter");
        game.WaitFor(() => game.Sees("The new order is not saved. Go on without it?"), "the question before leaving");
        game.Tap("No");
        game.Pass(0.5f);
        Assert.Equal([old[1], old[0], .. old[2..]], Shown());
        game.Tap("Try it");
        game.WaitFor(() => game.Sees("The new order was not saved"), "the message while playing");
        game.Tap("Edit");
        game.Pass(0.5f);
        Assert.Equal(old, Shown());

        // A new question opens at once. The order that was only tried out is discarded, and the list shows the stored one.
        game.Pass(0.3f);
        Open(game);
        game.Tap("Exercise down");
        game.Tap("New question");
        WritingTests.Choose(game, "Sorting", "Ordonner des phrases");
        game.WaitFor(() => Question?.index == 4, "the question");
        Assert.False(Panel.IsOpen);
        Assert.Equal(old, Shown());

        game.Pass(0.3f);
        Open(game);
        game.Tap("Exercise down");
        game.Server.Fault("/v2/exercises/reorder", inStatus: 500);
        game.Tap("Save order");
        game.Tap("Yes");
        game.WaitFor(() => game.Sees("The order was not saved") || game.Sees("Request Failed"), "the refusal");
        game.Pass(0.5f);
        game.Picture("arrange-refused");
        Assert.Equal(old, Shown());
        while (game.Find("Ok") != null)
        {
            game.Tap("Ok");
            game.Pass(0.5f);
        }
        game.Tap("Exercise down");
        game.Tap("Save order");
        game.Tap("Yes");
        game.WaitFor(() => game.Sees("Exercise Reordered successfully"), "the new order");
        game.Pass(0.5f);
        game.Tap("Ok");
        GoTo(game);
        Assert.Equal([old[1].id, old[0].id, .. old[2..].Select(static exercise => exercise.id)], Exercises.Select(static exercise => exercise.id));
    }

    /// <summary>The author saves an order and opens the panel again before the response arrives. The panel must not offer to save the old order.</summary>
    [Fact]
    public void AnOrderThatIsSavedLateStays()
    {
        using var game = WritingTests.Open(river);
        var second = Exercises[1];
        Open(game);
        game.Tap("Exercise down");
        game.Server.Stop();
        game.Tap("Save order");
        game.Tap("Yes");
        game.Pass(0.5f);
        game.Tap("Close arranging");
        game.Pass(0.5f);
        Open(game);
        Assert.False(Panel.orderDown.IsInteractable);
        game.Server.Start();
        game.WaitFor(() => game.Sees("Exercise Reordered successfully"), "the new order", 60);
        Assert.Equal((second, false, true), (Exercises[0], Panel.reorderBtn.IsInteractable, Panel.orderDown.IsInteractable));
    }

    [Fact]
    public void AQuestionGetsItsDifficultyAndTags()
    {
        const string Name = "الحيوانات \"الأليفة\" & غيرها";
        using var game = WritingTests.Open(river);
        Open(game);
        game.Tap("Hard");
        game.Tap("Add tag");
        game.Tap("Ok");
        game.Pass(0.5f);
        QuestionTagButton? Tag(string inLabel) => game.Host.Scenes.Active.GetAll<QuestionTagButton>().FirstOrDefault(tag => tag.Model.label == inLabel);
        game.Tap(Panel.tags.newTagText);
        foreach (var name in (string[])[Name, "lecture"])
        {
            game.Type(name);
            game.Press(Key.Enter);
            game.WaitFor(() => Tag(name) != null, "the tag");
        }
        Assert.Empty(Question!.Tags);
        game.Tap(Tag(Name)!);
        game.Picture("arrange-tags");
        Assert.Equal(0, Tag(Name)!.Object.SiblingIndex);
        Assert.False(Tag(Name)!.deleteBtn.Object.Active);
        game.Tap(Tag("lecture")!.deleteBtn);
        game.WaitFor(() => game.Sees("Would you delete this tag ?"), "the question");
        game.Tap("Yes");
        game.WaitFor(() => Tag("lecture") == null, "its end");
        // The next question doesn't have the tag.
        game.Tap(Menu.SelectedGroupQuestion!.Holders[1]);
        game.Pass(0.3f);
        Assert.False(Tag(Name)!.IsSelected);
        WritingTests.WaitUntilSaved(game);
        GoTo(game);
        Assert.Equal(("hard", Name), (Question!.difficultyLevel, Assert.Single(Question.Tags).label));
        Assert.DoesNotContain(Models.labels!, static label => label.label == "lecture");
        Open(game);
        game.Tap(Tag(Name)!);
        WritingTests.WaitUntilSaved(game);
        GoTo(game);
        Assert.Empty(Question!.Tags);
    }

    /// <summary>The words that were typed last go with the question, whether it is moved or copied.</summary>
    [Fact]
    public void AQuestionMovesAndIsCopied()
    {
        using var game = WritingTests.Open(river);
        var (moved, from, to) = (Question!, Exercises[0], Exercises[2]);
        var others = from.Questions.Skip(1).ToList();
        game.Tap("Success message");
        game.Type("Bravo");
        Open(game);
        Assert.False(Panel.moveButton.IsInteractable);
        Choose(game, [.. river, "3"]);
        game.Picture("arrange-target");
        // The copy discards an order that the author is trying out.
        game.Tap("Exercise down");
        game.Tap("Copy there");
        game.WaitFor(() => game.Sees("The new order is not saved"), "the question about the order");
        game.Tap("Yes");
        game.WaitFor(() => game.Sees("Are you sure you want to create a copy"), "the question about the copy");
        game.Picture("arrange-copy-asked");
        game.Tap("Yes");
        game.WaitFor(() => game.Sees("Question copied successfully !"), "the copy");
        game.Pass(0.5f);
        game.Tap("Ok");
        game.Pass(0.5f);

        Open(game);
        Choose(game, [.. river, "3"]);
        game.Server.Fault($"/v2/questions/{moved.id}", inStatus: 500, inMethod: "PUT");
        game.Tap("Move there");
        game.Tap("Yes");
        game.WaitFor(() => game.Sees("The question was not moved"), "the refusal");
        game.Pass(0.5f);
        game.Tap("Ok");
        game.Pass(0.5f);
        Assert.Equal(moved, Question);
        game.Tap("Move there");
        game.Tap("Yes");
        game.WaitFor(() => game.Sees("Question moved successfully !"), "the move");
        game.Pass(0.5f);
        game.Picture("arrange-moved");
        game.Tap("Ok");
        Assert.Equal((others[0], others.Count), (Question, from.Questions.Count));
        Assert.Equal(moved, to.Questions[^1]);
        WritingTests.WaitUntilSaved(game);
        GoTo(game);
        Assert.Equal(others.Select(static question => question.id), Exercises[0].Questions.Select(static question => question.id));
        Assert.Equal(2, Exercises[2].Questions.Count(static question => question.successMessage == "Bravo"));
        Assert.Contains(Exercises[2].Questions, question => question.id == moved.id);
    }

    /// <summary>Pupils don't see an exercise without questions, so it has no number. Every list of exercises names it in the same way.</summary>
    [Fact]
    public void AnExerciseWithoutQuestionsIsNamedAsAPlace()
    {
        const string Label = "–, not complete yet";
        using var game = WritingTests.Open(river);
        game.Tap("New exercise");
        game.WaitFor(static () => Exercises.Count == 7, "the exercise");
        Menu.OpenSelectedExercise(Exercises[0], Exercises[0].Questions[0]);
        Open(game);
        Assert.Equal(Label, Panel.target.Steps[4].Items[^1].Label);
        Choose(game, 3, "Mes poésies");
        Choose(game, 3, river[^1]);
        Choose(game, 4, Label);
        game.Picture("arrange-empty");
        game.Tap("Copy there");
        game.WaitFor(() => game.Sees($"in exercise with index {Label} ?"), "the question");
    }

    [Fact]
    public void AHalfWrittenQuestionIsCopiedWithoutShowingItToPupils()
    {
        using var game = WritingTests.Open(river);
        game.Tap("New exercise");
        game.WaitFor(static () => Exercises.Count == 7, "the exercise");
        Menu.OpenSelectedExercise(Exercises[0], Exercises[0].Questions[0]);
        game.Tap("New question");
        WritingTests.Choose(game, "Sorting", "Ordonner des phrases");
        game.Type("Range ma journée.");
        game.WaitFor(static () => Question?.index == 4, "the question");
        WritingTests.WaitUntilSaved(game);
        Open(game);
        Choose(game, 4, "–, not complete yet");
        game.Tap("Copy there");
        game.Tap("Yes");
        game.WaitFor(static () => Exercises[6].Questions.Count == 1, "the copy");
        Assert.Empty(UnheardTests.Stored(game).Exercises.Single(static exercise => exercise.id == Exercises[6].id).PlayableQuestions);
    }

    /// <summary>
    /// A copy in the same exercise or chapter opens at once, so that authors can write several questions of one kind without looking for the copy.
    /// </summary>
    [Theory]
    [InlineData("This question")]
    [InlineData("Whole exercise")]
    public void AuthorsGoOnWithACopyThatTheyHaveMadeBesideTheOriginal(string inPart)
    {
        using var game = WritingTests.Open(river);
        var (exercise, question, count) = (Exercises[0], Question!, Exercises[0].Questions.Count);
        var old = question.Fields[0].textA;
        Copy(game, inPart);
        var place = inPart == "Whole exercise" ? Exercises[^1] : exercise;
        Assert.Equal((place, inPart == "Whole exercise" ? 0 : count), (Menu.SelectedGroupQuestion!.Model, place.Questions.IndexOf(Question!)));
        game.Tap(game.Host.Scenes.Active.GetAll<QuizFieldBase>().First().Object.GetAll<InputField>().First());
        game.Type("Mieux : ");
        WritingTests.WaitUntilSaved(game);
        Assert.Equal((old, old.Length + 8), (question.Fields[0].textA, Question!.Fields[0].textA.Length));
        var (copy, words) = (Question.id, Question.Fields[0].textA);
        GoTo(game);
        Assert.Equal(words, Exercises.SelectMany(static other => other.Questions).Single(other => other.id == copy).Fields[0].textA);
    }

    static void Copy(GameSession inGame, string inPart)
    {
        Open(inGame);
        if (inPart == "Whole exercise") inGame.Tap(inPart);
        inGame.Tap("Copy there");
        inGame.Tap("Yes");
        inGame.WaitFor(() => inGame.Sees("copied successfully !"), "the copy");
        inGame.Pass(0.5f);
        inGame.Picture("arrange-copy");
        inGame.Tap("Ok");
        inGame.Pass(0.5f);
    }

    /// <summary>The list also shows the open question in a long exercise, and after a trial.</summary>
    [Fact]
    public void TheOpenQuestionIsSeenInTheList()
    {
        using var game = WritingTests.Open(river);
        for (var i = 4; i < 20; i++) game.Server.ElsewhereAsStaff(HttpMethod.Post, "/v2/questions", ("exerciseId", $"{Exercises[0].id}"), ("templateId", "129"), ("index", $"{i}"));
        GoTo(game);
        Copy(game, "This question");
        Assert.Equal((Exercises[0].Questions[^1], true), (Question, IsSeen()));

        Menu.OpenSelectedExercise(Exercises[0], Exercises[0].Questions[0]);
        game.Tap("Try it");
        game.WaitFor(static () => Application.GetSystem<DesignModeSystem>()!.Stage is { IsShown: true }, "the trial");
        Application.GetPanel<MenuPanel>()!.mainHolder.VerticalPosition = 0;
        game.Tap("Edit");
        game.Pass(0.5f);
        Assert.Equal((Exercises[0].Questions[0], true), (Question, IsSeen()));

        Copy(game, "Whole exercise");
        Assert.Equal((Exercises[^1].Questions[0], true), (Question, IsSeen()));

        static bool IsSeen()
        {
            var (list, entry) = (Application.GetPanel<MenuPanel>()!.mainHolder.Rect, Menu.QuestionHolder!.Rect);
            return list.ToLocal(entry.ToWorld(entry.Min)).Y >= list.Min.Y && list.ToLocal(entry.ToWorld(entry.Max)).Y <= list.Max.Y;
        }
    }

    /// <summary>An author who has left the chapter meanwhile finds the copy there already.</summary>
    [Fact]
    public void ACopyWhoseAnswerComesLateIsThereOnce()
    {
        const string Address = "/v2/questions/*/exercises/*/clone";
        using var game = WritingTests.Open(river);
        var count = Exercises[0].Questions.Count;
        // The first request locks the screen until its response is lost. The retry doesn't lock it, so the author can leave before the response arrives.
        game.Server.Fault(Address, "lose", inMethod: "POST");
        game.Server.Fault(Address, "late", inDelayMs: 60000, inMethod: "POST");
        Open(game);
        game.Tap("Copy there");
        game.Tap("Yes");
        game.Pass(1);
        game.Tap("Leave chapter");
        game.WaitFor(() => game.Sees("Leave anyway?"), "the question");
        game.Pass(0.5f);
        game.Tap("Yes");
        game.WaitForScene("MainEditor");
        game.WaitFor(static () => Models.selectedChapter != null, "the place of the last time");
        WritingTests.GoIn(game);
        game.Server.EndFaults();
        game.Pass(2);
        Assert.Equal(count + 1, Exercises[0].Questions.Count);
    }

    [Fact]
    public void TheListShowsTheChaptersOfTheLastChoice()
    {
        using var game = WritingTests.Open(river);
        Open(game);
        var (type, other) = (Models.selectedChapterType!, Models.selectedSubject!.ChapterTypes.First(static type => type.id != Models.selectedChapterType!.id && type.chapters.Count > 0));
        List<string> Offered() => Panel.target.Steps[3].Items.ConvertAll(static item => item.Label);
        var before = Offered();
        game.Server.Fault($"/v2/levels/*/subjects/*/chapter-types/{other.id}/chapters", "late", inDelayMs: 60_000);
        Choose(game, 2, other.name);
        Choose(game, 2, type.name);
        game.WaitFor(() => Offered().Count > 0, "the chapters");
        game.Server.EndFaults();
        game.Pass(2);
        Assert.Equal(before, Offered());
    }

    /// <summary>Without a connection, the confirmed change is made later, when the lists may show another target.</summary>
    [Theory]
    [InlineData("Move there")]
    [InlineData("Copy there")]
    public void AMoveOrCopyUsesTheTargetThatWasConfirmed(string inWhat)
    {
        using var game = WritingTests.Open(river);
        var before = Exercises.ConvertAll(static exercise => exercise.Questions.Count);
        Open(game);
        Choose(game, [.. river, "3"]);
        game.Server.Stop();
        // This change must be saved before the question can be moved or copied.
        game.Tap("Hard");
        game.Tap(inWhat);
        game.Tap("Yes");
        game.Pass(1);
        Choose(game, 4, "2");
        game.Tap(Menu.SelectedGroupQuestion!.Holders[1]);
        game.Server.Start();
        game.WaitFor(() => game.Sees(inWhat == "Move there" ? "Question moved successfully !" : "Question copied successfully !"), "the end", 60);
        game.Pass(0.5f);
        game.Tap("Ok");
        WritingTests.WaitUntilSaved(game);
        GoTo(game);
        Assert.Equal([before[0] - (inWhat == "Move there" ? 1 : 0), before[1], before[2] + 1], Exercises.Take(3).Select(static exercise => exercise.Questions.Count));
        Assert.Equal("hard", Exercises[2].Questions[^1].difficultyLevel);
    }

    /// <summary>
    /// A busy back-end has refused the typed words and may refuse them again. Unsaved words of another question don't prevent the copy or the
    /// move.
    /// </summary>
    [Theory]
    [InlineData("Copy there", false)]
    [InlineData("Move there", false)]
    [InlineData("Copy there", true)]
    [InlineData("Copy there", true, "Whole exercise")]
    [InlineData("Move there", true)]
    public void AQuestionIsNeitherCopiedNorMovedBeforeItsWordsAreSaved(string inWhat, bool inIsStillBusy, string inPart = "This question")
    {
        using var game = WritingTests.Open(river);
        var (question, other, before) = (Question!, Exercises[1].Questions[0], Exercises[2].Questions.Count);
        var form = Application.GetPanel<EditModePanel>()!.questionForm;
        void Refuse(QuestionModel inQuestion, int inTimes) => game.Server.Fault($"/v2/questions/{inQuestion.id}", inTimes: inTimes, inMethod: "PUT");
        Refuse(other, -1);
        Menu.OpenSelectedExercise(Exercises[1], other);
        form.successMessage.Field.Value = "Bien !";
        game.WaitFor(() => game.Sees("1 change is not saved"), "the other refusal");
        Menu.OpenSelectedExercise(Exercises[0], question);
        Refuse(question, inIsStillBusy ? 2 : 1);
        form.successMessage.Field.Value = "Bravo, Lina !";
        game.WaitFor(() => game.Sees("2 changes are not saved"), "the refusal");
        Open(game);
        if (inPart == "Whole exercise")
        {
            game.Tap(inPart);
            Choose(game, "Year 5", "Français", "Lecture", "Le dragon enrhumé");
        }
        else Choose(game, [.. river, "3"]);
        game.Tap(inWhat);
        game.Tap("Yes");
        if (inIsStillBusy)
        {
            game.WaitFor(() => game.Sees("can’t be saved now"), "the reason");
            game.Pass(0.5f);
            game.Picture("arrange-unsaved");
            game.Tap("Ok");
            game.Pass(0.5f);
            Assert.DoesNotContain(game.Server.Requests(), static request => request.Contains("/clone", StringComparison.Ordinal) || request.Contains("exerciseId=", StringComparison.Ordinal));
            // The second attempt succeeds.
            game.Tap(inWhat);
            game.Tap("Yes");
        }
        game.WaitFor(() => game.Sees("successfully !"), "the end");
        game.Pass(0.5f);
        game.Tap("Ok");
        game.Server.EndFaults();
        Application.GetSystem<SavingDesk>()!.TryAgain();
        WritingTests.WaitUntilSaved(game);
        if (inPart == "Whole exercise") GoTo(game, "Year 5", "Français", "Lecture", "Le dragon enrhumé");
        else GoTo(game);
        var place = inPart == "Whole exercise" ? Exercises[^1].Questions[0] : Exercises[2].Questions[before];
        Assert.Equal("Bravo, Lina !", place.successMessage);
    }

    [Theory]
    [InlineData("Move there")]
    [InlineData("Copy there")]
    public void APlaceThatAColleagueHasDeletedIsNotOfferedAgain(string inButton)
    {
        using var game = WritingTests.Open(river);
        var (question, gone) = (Question!.id, Exercises[2].id);
        Open(game);
        Choose(game, [.. river, "3"]);
        game.Server.ElsewhereAsStaff(HttpMethod.Delete, $"/v2/exercises/{gone}");
        game.Tap(inButton);
        game.Tap("Yes");
        game.WaitFor(() => game.Sees($"The question was not {(inButton == "Move there" ? "moved" : "copied")}.") && game.Sees("Somebody has deleted this question or that exercise."), "the reason");
        game.Pass(0.5f);
        game.Tap("Ok");
        Assert.Equal(question, Question!.id);
        Assert.DoesNotContain(Exercises, exercise => exercise.id == gone);
    }

    [Theory]
    [InlineData("This question", "questions")]
    [InlineData("Whole exercise", "exercises")]
    public void WhatAColleagueHasDeletedIsNotCopied(string inPart, string inPath)
    {
        using var game = WritingTests.Open(river);
        var (exercise, question) = (Exercises[0], Question!);
        Open(game);
        if (inPart == "Whole exercise") game.Tap(inPart);
        Choose(game, inPart == "Whole exercise" ? river : [.. river, "3"]);
        game.Server.ElsewhereAsStaff(HttpMethod.Delete, $"/v2/{inPath}/{(inPart == "This question" ? question.id : exercise.id)}");
        game.Tap("Copy there");
        game.Tap("Yes");
        game.WaitFor(() => game.Sees($"Somebody has deleted this {inPath[..^1]} or that "), "the reason");
        game.Pass(0.5f);
        game.Tap("Ok");
        Assert.DoesNotContain(Exercises.SelectMany(static other => other.Questions), other => other.id == question.id);
        game.Pass(0.5f);
        Assert.Null(game.Find("Ok"));
    }

    /// <summary>When an author copies a question and the response can't be read, the author is still told that the copy failed.</summary>
    [Fact]
    public void AnAnswerThatCannotBeReadIsAFailure()
    {
        using var game = WritingTests.Open(river);
        var exercise = Exercises[0];
        var failures = new List<string>();
        var request = Records.CreationRequest(ApiList.CloneQuestion(exercise.Questions[0].id, exercise.id), []);
        DataBaseManager.SendRequest<QuestionModel>(request, static _ => throw new JsonException("No question"), static _ => Assert.Fail("It was read"), failures.Add);
        game.WaitFor(() => failures.Count > 0, "the failure");
        game.WaitFor(() => game.Find("Ok") != null, "the message");
        Assert.Equal(["No question"], failures);
        Assert.Single(game.Server.Requests(), static sent => sent.Contains("/clone", StringComparison.Ordinal));
    }

    /// <summary>An author who still sees the old list must neither move the question back nor change its position there.</summary>
    [Fact]
    public void AQuestionStaysWhereAColleagueHasPutIt()
    {
        using var game = WritingTests.Open(river);
        var (second, to) = (Exercises[0].Questions[1].id, Exercises[2].id);
        var move = DataBaseManager.CreatePutRequest(ApiList.UpdateQuestion(second));
        move.form = new Form { { "exerciseId", to } };
        var isThere = false;
        DataBaseManager.SendRequest(move, _ => isThere = true, null);
        game.WaitFor(() => isThere, "the colleague's move");
        game.Tap("Delete question");
        game.Tap("Yes");
        game.WaitFor(() => Question?.id == second, "the next question");
        WritingTests.WaitUntilSaved(game);
        Assert.DoesNotContain(game.Server.Requests(), request => request.StartsWith($"PUT /v2/questions/{second} index", StringComparison.Ordinal));
        GoTo(game);
        Assert.Equal(second, Exercises[2].Questions[^1].id);
    }

    [Fact]
    public void AnExerciseMovesToAnotherChapter()
    {
        using var game = WritingTests.Open(river);
        var old = Exercises.ToList();
        game.Tap("New exercise");
        game.WaitFor(() => Question == null, "an exercise without question");
        game.Pass(0.5f);
        Open(game);
        game.Picture("arrange-empty");
        Assert.Null(game.Find("Difficulty"));
        game.Tap(Application.GetPanel<MenuPanel>()!.Entries.Children[1].Get<GroupQuestionButton>()!.Button);
        game.WaitFor(() => !Panel.IsOpen, "the end of arranging");
        game.Pass(0.5f);
        Open(game);
        game.Tap("Whole exercise");
        Choose(game, [.. river]);
        Assert.Equal((true, false), (Panel.copyBtn.IsInteractable, Panel.moveButton.IsInteractable));
        Choose(game, "Year 5", "Français", "Lecture", "Le dragon enrhumé");
        game.Picture("arrange-exercise");
        // The back-end refuses to move results of pupils into an exam.
        game.Server.Fault($"/v2/exercises/{old[1].id}", inStatus: 412, inMethod: "PUT");
        game.Tap("Move there");
        game.Tap("Yes");
        game.WaitFor(() => game.Sees("Press “Copy there”."), "the reason");
        game.Pass(0.5f);
        game.Picture("arrange-played");
        game.Tap("Ok");
        game.Pass(0.5f);
        game.Tap("Move there");
        game.WaitFor(() => game.Sees("move this exercise definitely to (Le dragon enrhumé) ?"), "the question");
        game.Server.Stop();
        game.Tap("Yes");
        game.WaitFor(() => game.Sees("Waiting for the connection"), "a word about it", 60);
        game.Picture("arrange-offline");
        Assert.Contains(old[1], Exercises);
        game.Server.Start();
        game.WaitFor(() => !Exercises.Contains(old[1]), "the move");
        WritingTests.WaitUntilSaved(game);
        Assert.Equal(Enumerable.Range(0, 6), Exercises.Select(static exercise => exercise.index));
        GoTo(game, "Year 5", "Français", "Lecture", "Le dragon enrhumé");
        Assert.Equal(old[1].id, Exercises[^1].id);
        // Year 5 doesn't have this tag of Year 3. The author can take it off, but not delete it for the questions of Year 3.
        var question = Exercises[^1].Questions.Single(static question => question.Tags.Count > 0);
        Menu.OpenSelectedExercise(Exercises[^1], question);
        Open(game);
        game.Picture("arrange-tag-of-another-year");
        var tag = game.Host.Scenes.Active.GetAll<QuestionTagButton>().Single(static tag => tag.Model.label == "animaux");
        game.Tap(tag);
        Assert.Empty(question.Tags);
        Assert.False(tag.deleteBtn.Object.Active);
    }
}
