using Norvel.App;
using Norvel.Data;
using Norvel.Editor;
using Norvel.Editor.Chapter;
using Norvel.Editor.Fields;
using Norvel.Editor.Pickers;
using Norvel.Engine;
using Norvel.Server;

namespace Norvel.Tests;

public class WritingTests
{
    /// <summary>Signs in and opens a chapter, given by its path in the tree.</summary>
    internal static GameSession Open(params string[] inPlace)
    {
        var game = StaffSignInTests.AtTree();
        GoIn(game, inPlace);
        return game;
    }

    internal static void GoIn(GameSession inGame, params string[] inPlace) => GoIn(inGame, inPlace, false);

    /// <param name="inIsInUse">True when a colleague has the chapter open and the author opens it all the same.</param>
    internal static void GoIn(GameSession inGame, string[] inPlace, bool inIsInUse)
    {
        foreach (var name in inPlace)
        {
            inGame.Tap(TreeTests.Entry(inGame, name));
            // The previous list may contain the same names, so the next one must be loaded first.
            inGame.WaitFor(() => !inGame.Sees("One moment"), "what follows");
        }
        inGame.Tap("Edit chapter");
        if (inIsInUse)
        {
            inGame.WaitFor(() => inGame.Sees("Somebody else is working on this chapter"), "the question");
            inGame.Tap("Yes");
        }
        inGame.WaitForScene("InEditor");
        inGame.Pass(0.6f);
    }

    static ChapterModel Chapter => Application.GetEditorModel()!.selectedChapter!;
    static MenuSystem Menu => Application.GetSystem<MenuSystem>()!;
    static GroupQuestionButton Exercise => Menu.SelectedGroupQuestion!;
    static QuestionModel? Question => Menu.QuestionHolder?.Model;

    static TemplateBtn Kind(GameSession inGame, string inName) => inGame.Host.Scenes.Active.GetAll<TemplateBtn>().First(button => button.LabelText.Value == inName);

    internal static void Choose(GameSession inGame, string inGroup, string inKind)
    {
        inGame.Tap(inGroup);
        inGame.Tap(Kind(inGame, inKind));
        inGame.Tap("Choose");
    }

    internal static void WaitUntilSaved(GameSession inGame) => inGame.WaitFor(() => Application.GetSystem<SavingDesk>()!.Unsaved == 0 && inGame.Sees("Saved"), "all to be saved");

    /// <summary>
    /// The text has three or four bytes for each letter, and is longer than the back-end accepts. A character of two UTF-16 units isn't split.
    /// </summary>
    [Theory]
    [InlineData("河のほとり ", 16000)]
    [InlineData("😀 ", 15999)]
    public void TheBeginningOfATooLongTextIsSaved(string inPiece, int inLength)
    {
        using var game = Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var form = Application.GetPanel<EditModePanel>()!.questionForm;
        game.Tap(form.successMessage.Field);
        game.Host.Post(new InputEvent(InputKind.Text) { Text = string.Concat(Enumerable.Repeat(inPiece, 10000)) });
        game.Pass(0.2f);
        Assert.True(game.Sees("Only 16,000 letters fit here"));
        WaitUntilSaved(game);
        Assert.Equal(inLength, Application.GetEditorModel()!.selectedChapter!.Exercises[0].Questions[0].successMessage.Length);
    }

    [Fact]
    public void AnAuthorWritesAnExerciseAndFindsItAgain()
    {
        using var game = Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        game.Picture("chapter-french");
        var before = Chapter.Exercises.Count;
        game.Tap("New exercise", 2, 0.1f);
        game.WaitFor(() => game.Sees("has no question yet"), "the new exercise");
        game.Pass(0.6f);
        Assert.Equal(before + 1, Chapter.Exercises.Count);
        game.Picture("chapter-new-exercise");

        game.Tap("Note button");
        Choose(game, "Selecting", "Choisir des phrases");
        game.WaitFor(() => Question != null, "the question");
        game.Pass(0.6f);
        Assert.True(game.Sees("Answers, shown in this order") && game.Sees("Add an answer"));
        game.Tap("Main question");
        game.Type("Quel animal vole ?");
        game.Tap("New question");
        Choose(game, "Sorting", "Ordonner des phrases");
        game.WaitFor(() => Question?.index == 2, "the second question");
        game.Tap("Sub question");
        game.Type("Regarde bien.");
        game.Pass(1);
        game.Tap("Move up");
        game.WaitFor(() => Question?.index == 1, "the move");
        WaitUntilSaved(game);
        Assert.Equal((false, true), (Exercise.Holders[0].indexUpButton.Interactable, Exercise.Holders[0].indexDownButton.Interactable));
        game.Picture("chapter-written");

        game.Tap("Leave chapter");
        game.WaitForScene("MainEditor");
        game.WaitFor(() => Application.GetEditorModel()!.selectedChapter != null, "the place of the last time");
        GoIn(game);
        var written = Chapter.Exercises[^1];
        Assert.Equal(["Regarde bien.", "Quel animal vole ?"], written.Questions.OrderBy(static q => q.index).Select(static q => q.subQuestion + q.mainQuestion));
    }

    /// <summary>
    /// The author presses "Move down" several times without moving the pointer. Each press moves the same question, although another one is below
    /// the pointer by then. At the end of the list it can't move any further.
    /// </summary>
    [Fact]
    public void AQuestionMovesOnWithEveryPress()
    {
        using var game = Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var (question, last) = (Question!, Exercise.Holders.Count);
        Assert.True(last > 2);
        game.Tap("Move down", last + 1, 0.7f);
        Assert.Equal((question, last), (Question, question.index));
        // After a pause, a press at another point selects the question that is there.
        game.Pass(2);
        game.Tap(Exercise.Holders[0]);
        Assert.Equal(1, Question!.index);
    }

    /// <summary>
    /// Pupils never get the voice or the picture of a message without a text. Pages that are only read have no such message, but a stored one can
    /// be removed.
    /// </summary>
    [Fact]
    public void AMessageAfterAnAnswerAsksForItsText()
    {
        using var game = Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var (form, question) = (Application.GetPanel<EditModePanel>()!.questionForm, Question!);
        (question.successMessage, question.successVocalId, question.successIconId) = ("", 0, 0);
        void Show(int inTemplate) => form.BindData(question, Application.GetSystem<Exercises.TemplatesSystem>()!.GetTemplateMap(inTemplate));
        string Shown() => $"{game.Find("Success message") != null} {game.Find("Success picture") != null} {game.Sees("Text missing")}";
        Show(1);
        Assert.Equal("True True False", Shown());
        var voice = form.successMessage.Object.GetAll<VoiceButton>().Single();
        voice.SubmitAudio(new(201));
        Assert.Equal("True True True", Shown());
        game.Picture("message-without-text");
        form.successMessage.Field.Value = "Bravo";
        Assert.Equal("True True False", Shown());
        Show(58);
        Assert.Equal("True True False", Shown());
        form.successMessage.Field.Value = "";
        voice.SubmitAudio(new(0));
        foreach (var page in (int[])[58, 39])
        {
            Show(page);
            game.Step();
            Assert.Equal("False False False", Shown());
        }
        game.Picture("message-of-a-page");
    }

    /// <summary>A refused text stays where it was typed, and is sent again when the author asks for it.</summary>
    [Fact]
    public void UnsavedTextsAreMarkedAndMentionedBeforeLeaving()
    {
        using var game = Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var question = Question!;
        game.Server.Fault("/v2/questions/*", inStatus: 503, inTimes: 2, inMethod: "PUT");
        game.Tap("Success message");
        game.Type("Bravo");
        game.WaitFor(() => game.Sees("1 change is not saved"), "the refusal");
        game.Picture("chapter-refused");
        game.Tap(Exercise.Holders[1]);
        game.WaitFor(() => Question != question, "the next question");
        game.Pass(0.3f);
        game.Picture("chapter-refused-list");
        game.Tap(Exercise.Holders[0]);
        game.WaitFor(() => game.Sees("Not saved"), "the word at the text that was refused");
        Assert.Single(game.Texts, "Not saved");
        game.Tap(Exercise.Holders[1]);

        game.Tap("Leave chapter");
        game.WaitFor(() => game.Sees("1 change is not saved yet. Leave anyway?"), "the question");
        game.Pass(0.5f);
        game.Picture("chapter-leave");
        game.Tap("No");
        game.Tap("Try again");
        game.WaitFor(() => game.Sees("1 change is not saved"), "the second refusal");
        game.Tap("Try again");
        WaitUntilSaved(game);

        // The question whether to leave closes by itself once the text is saved.
        game.Server.Fault("/v2/questions/*", "pass", inDelayMs: 60000, inMethod: "PUT");
        game.Tap("Success message");
        game.Type("!");
        game.Tap("Leave chapter");
        game.WaitFor(() => game.Sees("Leave anyway?"), "the question");
        game.Server.EndFaults();
        game.WaitForScene("MainEditor");
        game.WaitFor(() => Application.GetEditorModel()!.selectedChapter != null, "the place of the last time");
        GoIn(game);

        // While a response is late, the author can go on typing, and the window stays open until the text is saved.
        game.Server.Fault("/v2/questions/*", "pass", inDelayMs: 60000, inMethod: "PUT");
        game.Tap("Main question");
        game.Press(Key.End);
        game.Type(" Dis");
        game.WaitFor(() => game.Sees("Saving"), "a word about it");
        game.Type("-moi.");
        game.Server.EndFaults();
        game.Host.Post(new InputEvent(InputKind.CloseRequested));
        var typed = Question!;
        game.WaitFor(() => game.Host.CloseRequested, "the window's end");
        Assert.EndsWith(" Dis-moi.", typed.mainQuestion, StringComparison.Ordinal);
        Assert.Contains(game.Server.Requests(), request => request.StartsWith($"PUT /v2/questions/{typed.id}", StringComparison.Ordinal) && request.Contains("Dis-moi.", StringComparison.Ordinal));
        Assert.Contains("GET /v2/chapter/321/unlock", game.Server.Requests());
    }

    /// <summary>The same limits hold as in course files. With a negative time, pupils can check their answer only after that many seconds.</summary>
    [Theory]
    [InlineData("1", 0)]
    [InlineData("-9999", 0)]
    [InlineData("3601", 0)]
    [InlineData("5", 5)]
    [InlineData("-20", -20)]
    public void ATimeIsOneInWhichPupilsCanAnswer(string inTyped, int inTaken)
    {
        using var game = Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var time = Application.GetPanel<EditModePanel>()!.questionForm.time;
        game.Tap(time);
        time.SelectAll();
        game.Type(inTyped);
        game.Press(Key.Enter);
        game.Picture("time-" + inTyped);
        Assert.Equal((inTaken, inTyped, inTaken == 0), (Question!.time, time.Value, game.Sees("5 to 3600")));
    }

    /// <summary>The text isn't saved while the author is typing, however long the sentence gets.</summary>
    [Fact]
    public void ATextIsSavedWhenTheTypingRests()
    {
        using var game = Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var saves = $"PUT /v2/questions/{Question!.id} ";
        game.Tap("Success message");
        foreach (var letter in "Bravo, loutre !")
        {
            game.Type(letter.ToString());
            game.Pass(0.2f);
        }
        WaitUntilSaved(game);
        game.WaitFor(() => game.Server.Requests().Exists(request => request.StartsWith(saves, StringComparison.Ordinal)), "the save");
        Assert.Contains("successMessage=Bravo, loutre !&", Assert.Single(game.Server.Requests(), request => request.StartsWith(saves, StringComparison.Ordinal)), StringComparison.Ordinal);
    }

    [Fact]
    public void WithoutAConnectionTypingGoesOn()
    {
        using var game = Open("Year 3", "اللغة العربية", "القراءة", "في بيتنا");
        game.Picture("chapter-arabic");
        game.Server.Stop();
        game.Tap("Success message");
        game.Type("أحسنت");
        game.WaitFor(() => game.Sees("No connection. 1 change waits"), "the word about it", 60);
        game.Picture("chapter-offline");
        game.Tap(Exercise.Holders[1]);
        game.Server.Start();
        WaitUntilSaved(game);
        Assert.Contains(game.Server.Requests(), static request => request.StartsWith("PUT /v2/questions/", StringComparison.Ordinal) && request.Contains("أحسنت", StringComparison.Ordinal));
    }

    /// <summary>The new exercise arrives when the author has long been writing elsewhere.</summary>
    [Fact]
    public void ALateExerciseDoesNotInterruptTheAuthor()
    {
        using var game = Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var (question, count) = (Question, Chapter.Exercises.Count);
        game.Server.Stop();
        game.Tap("New exercise");
        game.Pass(2);
        game.Tap("Main question");
        game.Type("A");
        game.Server.Start();
        game.WaitFor(() => Chapter.Exercises.Count > count, "the new exercise", 60);
        game.Type("B");
        game.Press(Key.Enter);
        Assert.Equal(question, Question);
        Assert.EndsWith("AB", question!.mainQuestion, StringComparison.Ordinal);
    }

    /// <summary>The author writes a question from top to bottom, with a situation, and later empties an answer.</summary>
    [Fact]
    public void PupilsSeeANewExerciseWhileItsQuestionIsComplete()
    {
        using var game = Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var count = Chapter.Exercises.Count;
        void Check(bool inIsSeen)
        {
            WaitUntilSaved(game);
            Assert.Equal((inIsSeen, inIsSeen), (GroupQuestionButton.HasNumber(Chapter.Exercises[count]), UnheardTests.Stored(game).Exercises[count].PlayableQuestions.Count > 0));
        }
        game.Tap("New exercise");
        game.WaitFor(() => Chapter.Exercises.Count > count, "the new exercise");
        game.Tap("Note button");
        Choose(game, "Sorting", "Ordonner des phrases");
        game.Type("Range ma journée.");
        game.WaitFor(static () => Question?.Fields.Count > 1, "the question");
        SituationWritingTests.Open(game, count, 0);
        SituationWritingTests.Write(game, "Le soir", "Il fait nuit.");
        SituationWritingTests.SaveAlone(game);
        SituationWritingTests.WaitUntilClosed(game);
        Check(false);

        var answers = Application.GetPanel<FieldsContainer>()!.Object.GetAll<EditedText>().Take(2).ToList();
        foreach (var (place, answer) in answers.Index())
        {
            game.Tap(answer.Field);
            game.Type($"Phrase {place}");
        }
        Check(true);

        answers[1].Field.SelectAll();
        game.Press(Key.Backspace);
        game.Tap(Application.GetPanel<MenuPanel>()!.Entries.Children[count - 1].Get<GroupQuestionButton>()!.Button);
        Check(false);
    }

    [Fact]
    public void FortyExercisesAreReachedAndTheNewOneComesLast()
    {
        using var game = StaffSignInTests.AtTree();
        for (var i = 6; i < 40; i++) Records.Create(new ExerciseModel(321, "Exercise", i));
        game.WaitFor(() => game.Server.Requests().Count(static request => request.StartsWith("POST /v2/exercises", StringComparison.Ordinal)) == 34, "a long chapter");
        GoIn(game, "Year 3", "Français", "Lecture", "Au bord de la rivière");
        Assert.DoesNotContain(game.Server.Requests(), static request => request.StartsWith("PUT", StringComparison.Ordinal));
        var list = Application.GetPanel<MenuPanel>()!;
        int Shown() => list.Entries.Children.Count;
        Assert.InRange(Shown(), 10, 20);
        for (var i = 0; i < 100 && Shown() < 40; i++)
        {
            list.mainHolder.OnScroll(new(0, -1));
            game.Step();
        }
        Assert.Equal(40, Shown());
        list.mainHolder.VerticalPosition = 0;
        game.Tap(list.Entries.Children[39].Get<GroupQuestionButton>()!.Button);
        game.WaitFor(() => game.Sees("This exercise has no question yet"), "the last one");
        game.Picture("chapter-long");
        game.Tap("New exercise");
        game.WaitFor(() => Chapter.Exercises.Count == 41 && Exercise.Model == Chapter.Exercises[40], "the new one");
        Assert.Equal(Enumerable.Range(0, 41), Chapter.Exercises.Select(static exercise => exercise.index));
    }

    [Fact]
    public void AQuestionGetsAnotherTemplateAndIsDeleted()
    {
        using var game = Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var (first, others) = (Question!, Exercise.Model.Questions.Skip(1).ToList());
        game.Tap("Template");
        game.Tap("Other");
        game.Tap(Kind(game, "Expliquer 2"));
        game.WaitFor(() => game.Sees("This template is not ready yet."), "why not");
        game.Pass(0.5f);
        game.Tap("Ok");
        game.Pass(0.5f);
        Choose(game, "Other", "Résumé");
        game.WaitFor(() => game.Sees("All answers and other fields of this question will be deleted."), "the question");
        game.Tap("Yes");
        game.WaitFor(() => first.templateId == 129 && game.Find("Templates") == null, "the other template");
        Assert.True(game.Sees("Résumé"));

        game.Tap("Delete question");
        game.WaitFor(() => game.Find("Yes") != null, "the question");
        game.Press(Key.Enter);
        game.WaitFor(() => game.Find("Yes") == null, "the safe answer");
        game.Pass(0.5f);
        Assert.Equal(first, Question);
        game.Tap("Delete question");
        game.Tap("Yes");
        game.WaitFor(() => Question == others[0], "the next question");
        WaitUntilSaved(game);
        Assert.Equal(others, Exercise.Model.Questions);
        Assert.Equal([1, 2], others.Select(static question => question.index));
        while (Question != null)
        {
            game.Pass(0.5f);
            game.Tap("Delete question");
            game.Tap("Yes");
            var gone = Question;
            game.WaitFor(() => Question != gone, "its end");
        }
        Assert.True(game.Sees("This exercise has no question yet"));
    }

    /// <summary>Fields of the former template that arrive late would damage the question.</summary>
    [Fact]
    public void AnotherTemplateWaitsForTheFieldsThatAreBeingMade()
    {
        using var game = Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        game.Tap("New question");
        Choose(game, "Selecting", "Choisir des phrases");
        game.WaitFor(() => Question is { templateId: 1, Fields.Count: > 0 }, "the question");
        game.Tap("New question");
        game.Server.Fault("/v2/fields", "pass", inDelayMs: 60000, inMethod: "POST");
        Choose(game, "Selecting", "Choisir des phrases");
        game.WaitFor(() => Question is { id: > 0 } && Question.Fields.TrueForAll(static field => field.id < 1), "the beginning");
        var question = Question!;
        game.Tap("Template");
        Choose(game, "Other", "Résumé");
        game.Pass(1);
        game.Server.EndFaults();
        game.WaitFor(() => question.templateId == 129 && game.Find("Add a field") != null, "the other template");
        game.Pass(2);
        Assert.Equal(Application.GetSystem<Exercises.TemplatesSystem>()!.GetTemplateMap(129).model.fieldsBoundaries.x, question.Fields.Count);
        Assert.All(question.Fields, static field => Assert.Equal(129, field.templateId));
    }

    /// <summary>Escape first ends the typing, then leaves the chapter. The form fits into a narrow window, too.</summary>
    [Fact]
    public void EscapeEndsTheEditAndThenLeavesTheChapter()
    {
        using var game = Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        game.Host.Resize(1280, 960);
        game.Pass(0.2f);
        game.Picture("chapter-narrow");
        var form = Application.GetPanel<EditModePanel>()!.questionForm;
        Assert.InRange(form.mainQuestion.Rect.Width, form.Rect.Width - 60, form.Rect.Width);
        game.Tap("Success message");
        game.Type("Bravo");
        game.Press(Key.Escape);
        WaitUntilSaved(game);
        Assert.Equal(("InEditor", "Bravo"), (game.Scene, Question!.successMessage));
        // A colleague has opened the chapter meanwhile and still has it open.
        game.Server.OpenElsewhere(321);
        game.Press(Key.Escape);
        game.WaitForScene("MainEditor");
        game.WaitFor(() => game.Sees("in use"), "the colleague's mark");
    }

    [Fact]
    public void AQuestionIsTypedWithoutTheMouse()
    {
        using var game = Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        game.Tap(Application.GetPanel<EditModePanel>()!.questionForm.mainQuestion.Field);
        game.Press(Key.End);
        foreach (var word in (string[])["loutre", "héron", "canard", "castor"])
        {
            game.Type(word);
            game.Press(Key.Enter);
        }
        string[] texts = [Question!.mainQuestion, Question.subQuestion, Question.successMessage, Question.Fields[0].textA];
        Assert.All(texts.Zip(["loutre", "héron", "canard", "castor"]), static pair => Assert.EndsWith(pair.Second, pair.First, StringComparison.Ordinal));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void EnterTakesTheKindThatIsChosen(bool inByKeyboard)
    {
        using var game = Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var exercise = Exercise.Model;
        game.Tap("New question");
        game.Tap("Other");
        var kind = Kind(game, "Résumé");
        if (inByKeyboard)
        {
            for (var i = 0; i < 60 && game.Host.Keyboard.Focused != kind.Button; i++) game.Press(Key.Tab);
            game.Press(Key.Enter);
        }
        else game.Tap(kind);
        game.Pass(0.6f);
        game.Picture("template-chosen-" + inByKeyboard);
        game.Press(Key.Enter);
        game.WaitFor(() => exercise.Questions.Count == 4, "the question");
        Assert.Equal(kind.Data.model.id, exercise.Questions[3].templateId);
    }

    /// <summary>Anything that is pressed or typed meanwhile would be lost.</summary>
    [Fact]
    public void TheFormShowsThatItWaitsForSomethingNew()
    {
        using var game = Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var page = Application.GetPanel<EditModePanel>()!.Page.GetUpwards<ScrollView>()!.Object.Get<CanvasGroup>()!;
        game.Server.Fault("/v2/exercises", "pass", inDelayMs: 60000, inMethod: "POST");
        game.Tap("New exercise");
        // A request in the background ends meanwhile, while the form must go on waiting.
        Records.Lock(Chapter.id);
        game.Pass(0.5f);
        Assert.Equal(0.5f, page.Alpha);
        game.Picture("chapter-waiting");
        game.Server.EndFaults();
        game.WaitFor(() => Chapter.Exercises.Count == 7, "the exercise");
        game.Step();
        Assert.Equal(1, page.Alpha);
    }

    /// <summary>The question was written with a newer program.</summary>
    [Fact]
    public void AnUnknownTemplateIsExplainedAndCanBeChanged()
    {
        using var game = Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var question = Chapter.Exercises[0].Questions[1];
        question.templateId = 9999;
        Menu.OpenSelectedExercise(Exercise.Model, question);
        game.Pass(0.5f);
        Assert.True(game.Sees("This program doesn’t know this template"));
        game.Picture("template-unknown");
        game.Tap("Help");
        Choose(game, "Other", "Résumé");
        game.Tap("Yes");
        game.WaitFor(() => question.templateId == 129 && game.Find("Add a field") != null, "the other template");
    }

    /// <summary>The changes that the panel for arranging a chapter makes.</summary>
    [Fact]
    public void ExercisesAreReorderedAndDeleted()
    {
        using var game = Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var old = Chapter.Exercises.ToList();
        List<ExerciseModel> wanted = [old[2], old[0], old[1], .. old[3..]];
        game.Server.Fault("/v2/exercises/reorder", inStatus: 500);
        bool? isDone = null;
        Menu.ReorderExercises(wanted, error => isDone = error == null);
        game.WaitFor(() => isDone == false, "the refusal");
        Assert.Equal(old, Chapter.Exercises);
        game.Tap("Ok");
        Menu.ReorderExercises(wanted, error => isDone = error == null);
        game.WaitFor(() => isDone == true, "the new order");
        Assert.Equal(wanted, Chapter.Exercises);
        Assert.Equal(old[0], Exercise.Model);

        Menu.RemoveExercise();
        game.Tap("Yes");
        game.WaitFor(() => Exercise.Model == old[1], "the one that takes its place");
        WaitUntilSaved(game);
        game.Picture("chapter-reordered");
        game.Tap("Leave chapter");
        game.WaitForScene("MainEditor");
        game.WaitFor(() => Application.GetEditorModel()!.selectedChapter != null, "the place of the last time");
        GoIn(game);
        Assert.Equal([(old[2].id, 0), (old[1].id, 1), (old[3].id, 2), (old[4].id, 3), (old[5].id, 4)], Chapter.Exercises.Select(static exercise => (exercise.id, exercise.index)));
    }
}
