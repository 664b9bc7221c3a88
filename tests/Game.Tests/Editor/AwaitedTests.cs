using Norvel.App;
using Norvel.Data;
using Norvel.Editor;
using Norvel.Editor.Arrange;
using Norvel.Editor.Chapter;
using Norvel.Editor.Fields;
using Norvel.Editor.Situations;
using Norvel.Editor.Trial;
using Norvel.Engine;
using Norvel.Play;
using Norvel.Server;

namespace Norvel.Tests;

/// <summary>
/// Changes that an author makes without a connection are carried out later. Until then the screen says so, and nothing that is written meanwhile
/// is lost.
/// </summary>
public class AwaitedTests
{
    static readonly string[] river = ["Year 3", "Français", "Lecture", "Au bord de la rivière"];

    static ChapterModel Chapter => Application.GetEditorModel()!.selectedChapter!;
    static MenuSystem Menu => Application.GetSystem<MenuSystem>()!;
    static QuizFieldContainerSystem Fields => Application.GetSystem<QuizFieldContainerSystem>()!;
    static SituationView Situation => Application.GetPanel<SituationView>()!;

    static void GoTo(QuestionModel inQuestion) => Menu.OpenSelectedExercise(Chapter.Exercises.Find(exercise => exercise.Questions.Contains(inQuestion))!, inQuestion);

    static string WordsOf(IEnumerable<AppModel> inRecords) => string.Join('\n', inRecords.Select(static record => Json.Write(record.ToForm())));

    static void TapIn(GameSession inGame, Component inPart, string inName) => inGame.Tap(inPart.Object.Find(inName)!.Get<Button>()!);

    /// <summary>Opens a question and adds an answer, so that one can be deleted.</summary>
    internal static GameSession Open(out QuestionModel outQuestion)
    {
        var game = WritingTests.Open(river);
        var question = Menu.QuestionHolder!.Model;
        game.Tap("Add a field");
        game.WaitFor(() => Fields.AllFields.Count == 4, "one more answer");
        game.Type("Son chien");
        WritingTests.WaitUntilSaved(game);
        outQuestion = question;
        return game;
    }

    internal static void Ask(GameSession inGame, string inFor)
    {
        switch (inFor)
        {
            case "no question": inGame.Tap("Delete question"); break;
            case "no exercise":
                inGame.Tap("Arrange");
                inGame.Tap("Whole exercise");
                inGame.Tap("Delete exercise");
                break;
            case "no answer": TapIn(inGame, Fields.AllFields[^1], "Remove"); break;
            default:
                inGame.Tap("Template");
                WritingTests.Choose(inGame, "Other", "Résumé");
                break;
        }
        inGame.Tap("Yes");
        inGame.Pass(1);
    }

    /// <summary>Adds a letter to every text that can be edited.</summary>
    static void WriteEverywhere(GameSession inGame)
    {
        for (var i = 0; i < 30; i++)
        {
            inGame.Press(Key.Tab);
            if (inGame.Host.Keyboard.Focused is InputField) inGame.Type("x");
        }
        inGame.Host.Keyboard.Focus(null);
    }

    [Theory]
    [InlineData("no question")]
    [InlineData("no exercise")]
    [InlineData("no answer")]
    [InlineData("another template")]
    public void TextsThatAreBeingDeletedCannotBeEdited(string inFor)
    {
        using var game = Open(out var question);
        var exercise = Menu.SelectedGroupQuestion!.Model;
        AppModel[] going = inFor switch { "no answer" => [question.Fields[^1]], "another template" => [.. question.Fields], _ => [question, .. question.Fields] };
        var before = WordsOf(going);
        game.Server.Stop();
        Ask(game, inFor);
        game.Picture("awaited-" + inFor);
        Assert.True(game.Sees("Waiting for the connection"));
        WriteEverywhere(game);
        if (game.Find("Close arranging") != null) game.Tap("Close arranging");
        // Other questions can be edited meanwhile.
        var other = Chapter.Exercises[1].Questions[0];
        GoTo(other);
        game.Pass(0.5f);
        Assert.False(game.Sees("Waiting for the connection"));
        game.Tap("Main question");
        game.Type("Qui nage ?");
        var written = other.mainQuestion;
        GoTo(question);
        game.Pass(1);
        Assert.True(game.Sees("Waiting for the connection"));
        WriteEverywhere(game);
        Assert.Equal(before, WordsOf(going));
        var kept = question.mainQuestion;

        game.Server.Start();
        game.WaitFor(() => inFor switch
        {
            "no question" => !exercise.Questions.Contains(question),
            "no exercise" => !Chapter.Exercises.Contains(exercise),
            "no answer" => !question.Fields.Contains((QuizFieldModel)going[0]),
            _ => question.templateId == 129 && game.Find("Add a field") != null,
        }, "its end", 60);
        WritingTests.WaitUntilSaved(game);
        game.Pass(1);
        Assert.False(game.Sees("Waiting for the connection") || game.Sees("One moment"));
        Assert.Null(game.Find("Ok") ?? game.Find("Yes"));
        Assert.Empty(LostWords.Waiting);
        Assert.Contains("Qui nage ?", written, StringComparison.Ordinal);
        foreach (var (text, place) in (ValueTuple<string, QuestionModel>[])[(written, other), (kept, question)])
            Assert.Equal(text, place.mainQuestion);
    }

    [Theory]
    [InlineData("no question")]
    [InlineData("no exercise")]
    [InlineData("no answer")]
    [InlineData("another template")]
    public void TextsWhoseDeletionFailedCanBeEditedAgain(string inFor)
    {
        using var game = Open(out var question);
        game.Server.Fault("/v2/**", inStatus: 500, inTimes: 1, inMethod: inFor == "another template" ? "PUT" : "DELETE");
        Ask(game, inFor);
        game.Tap("Ok");
        game.Pass(0.5f);
        if (game.Find("Close arranging") != null) game.Tap("Close arranging");
        game.Pass(0.5f);
        game.Tap(Fields.AllFields[^1].Object.GetAll<EditedText>().First().Field);
        game.Type("x");
        Assert.EndsWith("x", question.Fields[^1].textA, StringComparison.Ordinal);
        game.Tap("Main question");
        game.Type("x");
        WritingTests.WaitUntilSaved(game);
        Assert.EndsWith("x", question.mainQuestion, StringComparison.Ordinal);
    }

    /// <summary>The new answer was requested before the other template, and arrives first.</summary>
    [Fact]
    public void ALateAnswerForTheFormerTemplateCannotBeEdited()
    {
        using var game = Open(out var question);
        game.Server.Stop();
        game.Tap("Add a field");
        game.Pass(1);
        Ask(game, "another template");
        game.Server.Start();
        game.Server.Fault("/v2/questions/*", "pass", inDelayMs: 60000, inMethod: "PUT");
        game.WaitFor(() => question.Fields.Count == 5, "the answer", 60);
        game.Pass(1);
        Assert.Empty(Fields.AllFields);
        game.Server.EndFaults();
        game.WaitFor(() => question.templateId == 129 && game.Find("Add a field") != null, "the other template");
    }

    /// <summary>The other template arrives while the author types. Saving the question then must not restore the former template.</summary>
    [Fact]
    public void AnotherTemplateStaysWhateverIsTypedMeanwhile()
    {
        using var game = Open(out var question);
        game.Server.Fault("/v2/questions/*", "pass", inDelayMs: 60000, inMethod: "PUT");
        Ask(game, "another template");
        game.Server.EndFaults();
        var text = Application.GetPanel<EditModePanel>()!.questionForm.mainQuestion.Field;
        game.WaitFor(() =>
        {
            text.Value += "!";
            return question.templateId == 129;
        }, "the other template");
        WritingTests.WaitUntilSaved(game);
        Assert.Single(game.Server.Requests(), static request => request.Contains("templateId=", StringComparison.Ordinal) && request.StartsWith("PUT", StringComparison.Ordinal));
    }

    /// <summary>The choice has not been sent yet, or its request or the response gets lost.</summary>
    [Theory]
    [InlineData("")]
    [InlineData("cut")]
    [InlineData("lose")]
    public void AnAuthorCanReturnToTheFormerTemplate(string inLine)
    {
        using var game = Open(out var question);
        question.additionalData = "{}";
        Records.Save(question);
        WritingTests.WaitUntilSaved(game);
        var (template, before) = (question.templateId, WordsOf(question.Fields));
        if (inLine == "") game.Server.Stop();
        else game.Server.Fault("/v2/questions/*", inLine, inTimes: 3, inMethod: "PUT");
        Ask(game, "another template");
        Assert.True(game.Sees("Résumé"));
        game.Tap("Template");
        game.Pass(0.5f);
        game.Picture("awaited-back-" + inLine);
        Assert.True(game.Sees("In use now"));
        WritingTests.Choose(game, "Selecting", "Choisir des phrases");
        game.Pass(0.5f);
        if (inLine == "")
        {
            // The first choice is cancelled, so no change waits for the connection.
            game.WaitFor(() => game.Sees("No connection"), "the word about the connection", 60);
            Assert.False(game.Sees("waits") || game.Sees("Waiting for the connection"));
            game.Tap(Fields.AllFields[^1].Object.GetAll<EditedText>().First().Field);
            game.Type("x");
            before = WordsOf(question.Fields);
            game.Server.Start();
        }
        WritingTests.WaitUntilSaved(game);
        game.Tap("Main question");
        game.Type("x");
        game.Pass(1);
        WritingTests.WaitUntilSaved(game);
        Assert.Null(game.Find("Ok") ?? game.Find("Yes"));
        Assert.Equal((template, "{}"), (question.templateId, question.additionalData));
        Assert.Equal(before, WordsOf(question.Fields));
        Assert.Equal(question.Fields.Count, Fields.AllFields.Count);
    }

    /// <summary>
    /// The back-end has already stored the first choice, but its response got lost. The author chooses again while the request is being repeated.
    /// </summary>
    [Theory]
    [InlineData("Vrai ou faux", 102)]
    [InlineData("Choisir des phrases", 1)]
    public void TheTemplateThatIsChosenLastStays(string inName, int inTemplate)
    {
        using var game = Open(out var question);
        // The first request only reads the question, the second one is the change, the third one its retry.
        game.Server.Fault("/v2/questions/*", "pass", inMethod: "PUT");
        game.Server.Fault("/v2/questions/*", "lose", inMethod: "PUT");
        game.Server.Fault("/v2/questions/*", "pass", inDelayMs: 60000, inMethod: "PUT");
        Ask(game, "another template");
        game.WaitFor(() => game.Server.HasFaulted, "the retry");
        game.Tap("Template");
        WritingTests.Choose(game, "Selecting", inName);
        // The tool still has the former answers, so it asks before it replaces them.
        if (inTemplate != question.templateId) game.Tap("Yes");
        game.Pass(0.5f);
        game.Server.EndFaults();
        game.WaitFor(() => question.templateId == inTemplate && question.Fields.Count == 3 && Fields.AllFields.Count == 3, "the last choice");
        WritingTests.WaitUntilSaved(game);
        game.Pass(1);
        Assert.Null(game.Find("Ok") ?? game.Find("Yes"));
        var stored = UnheardTests.Stored(game).Exercises.SelectMany(static exercise => exercise.Questions).First(other => other.id == question.id);
        Assert.Equal(inTemplate, stored.templateId);
        Assert.Equal(question.Fields.Select(static field => field.id), stored.Fields.Select(static field => field.id));
    }

    [Theory]
    [InlineData("no question")]
    [InlineData("no exercise")]
    [InlineData("another template")]
    public void ATrialEndsWhenItsQuestionIsDeletedOrReplaced(string inFor)
    {
        using var game = Open(out var question);
        game.Server.Stop();
        Ask(game, inFor);
        game.Tap("Try it");
        game.WaitFor(() => game.Sees("Play as often as you like"), "the trial");
        game.Pass(1);
        game.Server.Start();
        game.WaitFor(() => inFor == "another template" ? question.templateId == 129 : Menu.QuestionHolder!.Model != question, "its end", 60);
        game.Pass(1);
        Assert.False(Application.GetSystem<DesignModeSystem>()!.IsOpen);
        game.Tap("Main question");
        game.Type("x");
        WritingTests.WaitUntilSaved(game);
        Assert.EndsWith("x", Menu.QuestionHolder!.Model.mainQuestion, StringComparison.Ordinal);
        Assert.Null(game.Find("Ok") ?? game.Find("Yes"));
    }

    /// <summary>
    /// Only the deleted question or exercise disappears from the trial. When a question of another exercise gets a new kind, the trial continues, too.
    /// </summary>
    [Theory]
    [InlineData("no question")]
    [InlineData("no exercise")]
    [InlineData("another kind")]
    public void ATrialOfAnotherExerciseContinues(string inFor)
    {
        using var game = Open(out var question);
        var (gone, played, template) = (Menu.SelectedGroupQuestion!.Model, Chapter.Exercises[1], question.templateId);
        game.Server.Stop();
        Ask(game, inFor);
        if (game.Find("Close arranging") != null) game.Tap("Close arranging");
        GoTo(played.Questions[0]);
        game.Tap("Try it");
        game.WaitFor(() => game.Sees("Play as often as you like"), "the trial");
        game.Server.Start();
        game.WaitFor(() => !gone.Questions.Contains(question) || !Chapter.Exercises.Contains(gone) || question.templateId != template, "its end", 60);
        game.Pass(1);
        var trial = Application.GetSystem<DesignModeSystem>()!;
        Assert.True(trial.IsOpen);
        Assert.Equal(played.Questions[0], trial.Stage.Question);
        Assert.Equal(inFor == "no exercise" ? null : gone, Application.GetSystem<GameplaySystem>()!.Beside(-1));
        game.Tap("Edit");
        game.WaitFor(() => Menu.QuestionHolder?.Model == played.Questions[0], "the question that was played");
    }

    [Fact]
    public void ADeletedTagDisappearsAlsoWhenAnotherQuestionIsOpen()
    {
        using var game = WritingTests.Open(river);
        game.Tap("Arrange");
        game.Server.Stop();
        game.Tap("Delete tag");
        game.Tap("Yes");
        game.Pass(1);
        game.Picture("awaited-tag");
        Assert.Null(game.Find("Delete tag"));
        game.Tap(Menu.SelectedGroupQuestion!.Holders[1]);
        game.Pass(1);
        Assert.Null(game.Find("Delete tag"));
        game.Server.Start();
        game.WaitFor(() => game.Find(nameof(QuestionTagButton)) == null, "its end", 60);
        Assert.Empty(Application.GetEditorModel()!.labels!);
    }

    static List<ExerciseModel> Shown() => [.. Application.GetPanel<MenuPanel>()!.Entries.Children.Select(static child => child.Get<GroupQuestionButton>()!.Model)];

    [Fact]
    public void NewExercisesAndQuestionsAppearOnceTheConnectionIsBack()
    {
        using var game = WritingTests.Open(river);
        var (first, count, questions) = (Chapter.Exercises[0], Chapter.Exercises.Count, Chapter.Exercises[0].Questions.Count);
        game.Server.Stop();
        game.Tap("New exercise");
        game.Pass(1);
        foreach (var kind in (string[])["Choisir des phrases", "Choisir des phrases"])
        {
            game.Tap("New question");
            WritingTests.Choose(game, "Selecting", kind);
            game.Pass(1);
        }
        Assert.True(game.Sees("Waiting for the connection"));
        // The order that the author tries out meanwhile stays, and the new exercise comes at its end.
        game.Tap("Arrange");
        game.Tap("Exercise down");
        var order = Shown();
        game.Server.Start();
        game.WaitFor(() => Chapter.Exercises.Count == count + 1 && first.Questions.Count == questions + 2, "the new exercise and both questions", 60);
        game.Pass(1);
        Assert.False(game.Sees("Waiting for the connection"));
        Assert.Equal([.. order, Chapter.Exercises[^1]], Shown());
        Assert.Equal(first, Shown()[1]);
        Assert.Equal(Enumerable.Range(1, questions + 2), first.Questions.Select(static question => question.index));
    }

    /// <summary>After choosing the exercise kind, the author types a question and five answers without waiting for the back-end.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(2000)]
    public void FiveAnswersAreTypedWithoutTheMouse(int inDelayMs)
    {
        using var game = WritingTests.Open(river);
        if (inDelayMs > 0) game.Server.Fault("/v2/**", "pass", inTimes: -1, inDelayMs: inDelayMs, inMethod: "POST");
        game.Tap("New question");
        WritingTests.Choose(game, "Selecting", "Choisir des phrases");
        string[] answers = ["la loutre", "le héron", "le canard", "le castor", "la truite"];
        foreach (var words in (string[])["Qui vole ?", "", "", .. answers[..^1]])
        {
            game.Type(words);
            game.Press(Key.Enter);
        }
        game.Type("la tru");
        game.Picture($"awaited-typed-{inDelayMs}");
        game.WaitFor(() => Menu.QuestionHolder?.Model.Fields.Count == 5, "the fields", 60);
        game.Type("ite");
        WritingTests.WaitUntilSaved(game);
        var question = Menu.QuestionHolder!.Model;
        game.Picture($"awaited-typed-{inDelayMs}-there");
        Assert.Equal(("Qui vole ?", 4), (question.mainQuestion, question.index));
        Assert.Equal(answers, question.Fields.Select(static field => field.textA));
        Assert.Empty(LostWords.Waiting);
        var stored = UnheardTests.Stored(game).Exercises.SelectMany(static exercise => exercise.Questions).First(other => other.id == question.id);
        Assert.Equal(("Qui vole ?", string.Join(',', answers)), (stored.mainQuestion, string.Join(',', stored.Fields.OrderBy(static field => field.index).Select(static field => field.textA))));
    }

    /// <summary>
    /// The author writes two questions with equal answers before the back-end has created them, and then changes the second one or the program ends.
    /// </summary>
    [Theory]
    [InlineData("")]
    [InlineData("no answer")]
    [InlineData("another template")]
    [InlineData("the end of the program")]
    public void EqualAnswersOfTwoNewQuestionsStayWhereTheyWereTyped(string inNext)
    {
        using var game = WritingTests.Open(river);
        // What was written and saved before doesn't change the order of what follows.
        foreach (var text in Application.GetPanel<FieldsContainer>()!.Object.GetAll<EditedText>()) text.Field.Value += "!";
        WritingTests.WaitUntilSaved(game);
        game.Server.Fault("/v2/**", "pass", inTimes: -1, inDelayMs: inNext == "the end of the program" ? 60000 : 1000, inMethod: "POST");
        foreach (var words in (string[])["Qui vole ?", "Qui nage ?"])
        {
            game.Tap("New question");
            WritingTests.Choose(game, "Selecting", "Choisir des phrases");
            foreach (var line in (string[])[words, "", "", "oui", "non", "parfois"])
            {
                game.Type(line);
                game.Press(Key.Enter);
            }
            game.Type("jamais");
        }
        game.Press(Key.Home);
        game.Type("presque");
        if (inNext == "the end of the program")
        {
            game.Restart(inIsKilled: true);
            game.Server.EndFaults();
            game.WaitFor(() => game.Scene == "MainEditor" && game.Find("Edit chapter") != null && Application.GetEditorModel()!.selectedChapter != null, "the tree");
            WritingTests.GoIn(game);
            game.WaitFor(() => game.Sees("“Qui vole ?”"), "the words");
            Assert.Equal(["Qui vole ?", "oui", "non", "parfois", "jamais", "Qui nage ?", "presquejamais"], LostWords.Waiting);
            return;
        }
        game.WaitFor(() => Menu.QuestionHolder?.Model.index == 5, "the question", 60);
        var question = Menu.QuestionHolder!.Model;
        game.Type(" ");
        // The tool asks only once before it deletes the author's own text. It would ask again about a colleague's text.
        if (inNext != "") Ask(game, inNext);
        game.WaitFor(() => inNext switch { "" => true, "no answer" => question.Fields.Count == 3, _ => question.templateId == 129 }, "the change", 60);
        WritingTests.WaitUntilSaved(game);
        Assert.Null(game.Find("Ok") ?? game.Find("Yes"));
        Assert.Empty(LostWords.Waiting);
        var stored = UnheardTests.Stored(game).Exercises[0].Questions.OrderBy(static question => question.index).TakeLast(2).Select(static question => string.Join(", ", question.Fields.OrderBy(static field => field.index).Select(static field => field.textA).Prepend(question.mainQuestion)));
        Assert.Equal(["Qui vole ?, oui, non, parfois, jamais", "Qui nage ?, " + inNext switch { "" => "oui, non, parfois, presque jamais", "no answer" => "oui, non, parfois", _ => string.Join(", ", question.Fields.Select(static _ => "")) }], stored);
    }

    /// <summary>The request for the first question takes longer than the author needs to write the second one.</summary>
    [Fact]
    public void NewQuestionsStayInTheOrderInWhichTheyWereWritten()
    {
        using var game = WritingTests.Open(river);
        game.Server.Fault("/v2/questions", "pass", inDelayMs: 3000, inMethod: "POST");
        foreach (var words in (string[])["Qui vole ?", "Qui nage ?"])
        {
            game.Tap("New question");
            WritingTests.Choose(game, "Selecting", "Choisir des phrases");
            game.Type(words);
        }
        game.WaitFor(static () => Chapter.Exercises[0].Questions.Count == 5, "both questions", 60);
        WritingTests.WaitUntilSaved(game);
        Assert.Equal(["Qui vole ?", "Qui nage ?"], UnheardTests.Stored(game).Exercises[0].Questions.OrderBy(static question => question.index).TakeLast(2).Select(static question => question.mainQuestion));
    }

    /// <summary>The author deletes an answer while the back-end is still creating the question.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ADeletedAnswerOfANewQuestionStaysAway(bool inIsOffline)
    {
        using var game = WritingTests.Open(river);
        if (inIsOffline) game.Server.Stop();
        else game.Server.Fault("/v2/questions", "pass", inDelayMs: 5000, inMethod: "POST");
        game.Tap("New question");
        WritingTests.Choose(game, "Selecting", "Choisir des phrases");
        foreach (var line in (string[])["Qui vole ?", "", "", "oui", "non", "parfois"])
        {
            game.Type(line);
            game.Press(Key.Enter);
        }
        Ask(game, "no answer");
        if (inIsOffline) game.Server.Start();
        game.WaitFor(() => Menu.QuestionHolder?.Model.index == 4, "the question", 60);
        WritingTests.WaitUntilSaved(game);
        game.Pass(1);
        Assert.Null(game.Find("Ok"));
        Assert.Equal(["oui", "non", "parfois"], Fields.AllFields.Select(static field => field.model.textA));
        Assert.Equal(["oui", "non", "parfois"], UnheardTests.Stored(game).Exercises[0].Questions.MaxBy(static question => question.index)!.Fields.OrderBy(static field => field.index).Select(static field => field.textA));
    }

    /// <summary>Enter adds the next word of a column. In an empty word it leads to the next column.</summary>
    [Fact]
    public void ATableIsTypedWithoutTheMouse()
    {
        using var game = WritingTests.Open("Year 5", "English", "Picture games", "The picture box");
        var question = QuestionFieldTests.New(game, 60);
        QuestionFieldTests.Bind(game, question);
        var columns = Fields.AllFields.OfType<ComposedQuizFieldBase>().ToList();
        game.Server.Fault("/v2/**", "pass", inTimes: -1, inDelayMs: 1000, inMethod: "POST");
        // The button adds the first word of the first column. Enter adds the first word of the last column.
        TapIn(game, columns[0], "Add inside");
        game.Tap(columns[0].Object.GetAll<EditedText>().First().Field);
        foreach (var word in (string[])["Fruit", "apple", "pear", "plum", "", "Vegetables", "leek", "bean"])
        {
            game.Type(word);
            if (word == "pear")
            {
                game.Pass(0.3f);
                game.Picture("awaited-inside");
            }
            game.Press(Key.Enter);
            game.WaitFor(() => word is "apple" or "pear" || Fields.AllFields.TrueForAll(static field => field is not ComposedQuizFieldBase { AddButton.Object.Active: false }), "the next word");
        }
        Assert.Equal(["Fruit: apple, pear, plum, ", "Vegetables: leek, bean, "], columns.Select(static column => $"{column.model.textA}: {string.Join(", ", column.children.Select(static word => word.model.textA))}"));
    }

    [Fact]
    public void WhatWasTypedForAQuestionThatIsRefusedIsOffered()
    {
        using var game = WritingTests.Open(river);
        var question = Menu.QuestionHolder!.Model;
        game.Server.Fault("/v2/questions", inStatus: 500, inDelayMs: 1000, inMethod: "POST");
        game.Tap("New question");
        WritingTests.Choose(game, "Selecting", "Choisir des phrases");
        game.Type("Qui nage ?");
        game.Tap("Ok");
        game.WaitFor(() => game.Sees("“Qui nage ?”"), "the words");
        game.Tap("No");
        Assert.Equal(question, Menu.QuestionHolder!.Model);
        game.Tap("Main question");
        game.Type("x");
        WritingTests.WaitUntilSaved(game);
        Assert.EndsWith("x", question.mainQuestion, StringComparison.Ordinal);
    }

    /// <summary>The author types a new answer and leaves before the back-end has created it, or the back-end never creates it.</summary>
    [Theory]
    [InlineData("another question")]
    [InlineData("a new question")]
    [InlineData("a refusal")]
    [InlineData("the end of the program")]
    public void WhatWasTypedForANewAnswerIsNotLost(string inCase)
    {
        using var game = Open(out var question);
        game.Server.Fault("/v2/fields", inCase == "a refusal" ? "status" : "pass", inStatus: 500, inDelayMs: 60000, inMethod: "POST");
        game.Press(Key.Enter);
        game.Type("Sa loutre");
        game.WaitFor(() => game.Server.HasFaulted, "the request");
        if (inCase == "another question") GoTo(Chapter.Exercises[0].Questions[1]);
        if (inCase == "a new question")
        {
            game.Tap("New question");
            WritingTests.Choose(game, "Selecting", "Choisir des phrases");
            game.WaitFor(() => Menu.QuestionHolder?.Model.index == 4, "the question");
            game.Type("Qui nage ?");
        }
        if (inCase == "the end of the program")
        {
            game.Restart(inIsKilled: true);
            game.WaitFor(() => game.Scene == "MainEditor" && game.Find("Edit chapter") != null && Application.GetEditorModel()!.selectedChapter != null, "the tree");
            WritingTests.GoIn(game);
        }
        game.Server.EndFaults();
        if (inCase is "a refusal" or "the end of the program")
        {
            if (inCase == "a refusal") game.Tap("Ok");
            game.WaitFor(() => game.Sees("“Sa loutre”"), "the words");
            game.Pass(0.5f);
            game.Picture("awaited-lost-" + inCase);
            return;
        }
        game.WaitFor(() => question.Fields.Count == 5, "the answer");
        WritingTests.WaitUntilSaved(game);
        if (inCase == "a new question") Assert.Equal("Qui nage ?", Menu.QuestionHolder!.Model.mainQuestion);
        Assert.Equal("Sa loutre", question.Fields[^1].textA);
        Assert.Contains("Sa loutre", UnheardTests.Stored(game).Exercises.SelectMany(static exercise => exercise.Questions).SelectMany(static other => other.Fields).Select(static field => field.textA));
        Assert.Empty(LostWords.Waiting);
    }

    /// <summary>Answers that are still being created count for the limit, also when the author looks at another question meanwhile.</summary>
    [Theory]
    [InlineData("Add a field", 1)]
    [InlineData("Add inside", 60)]
    public void NoMoreAnswersComeThanAreAllowed(string inButton, int inTemplate)
    {
        using var game = inTemplate == 1 ? WritingTests.Open(river) : WritingTests.Open("Year 5", "English", "Picture games", "The picture box");
        var question = QuestionFieldTests.OfKind(inTemplate);
        GoTo(question);
        game.Pass(0.5f);
        var (count, other) = (question.Fields.Count, Chapter.Exercises.SelectMany(static exercise => exercise.Questions).First(other => other != question));
        game.Server.Stop();
        for (var i = 0; i < 9; i++)
        {
            if (game.Find(inButton) is { } button) game.Tap(button.Get<Button>()!);
            game.Pass(0.5f);
            if (game.Find("Ok") != null) game.Tap("Ok");
            if (i == 0) game.Picture("awaited-" + inButton);
            if (i % 2 == 0) continue;
            GoTo(other);
            game.Pass(0.5f);
            GoTo(question);
            game.Pass(0.5f);
        }
        game.Server.Start();
        game.WaitFor(() => question.Fields.Count > count && question.Fields.TrueForAll(static field => field.id > 0), "what was added", 60);
        game.Pass(2);
        Assert.InRange(Fields.AllFields.Count(static field => field.parent == null), 1, Application.GetPanel<EditModePanel>()!.CurrentTemplate!.fieldsBoundaries.y);
        Assert.All(Fields.AllFields.OfType<ComposedQuizFieldBase>(), static field => Assert.InRange(field.children.Count, 0, Fields.MostInside));
        Assert.Equal(question.Fields.Count, Fields.AllFields.Count);
    }

    /// <summary>The first words are saved once the connection is back, while the author goes on writing.</summary>
    [Theory]
    [InlineData("a new one")]
    [InlineData("a stored one")]
    [InlineData("the first words are taken back")]
    public void ALateSituationByTheAuthorIsNotTakenForAColleagues(string inCase)
    {
        using var game = WritingTests.Open(river);
        var question = inCase == "a new one" ? Chapter.Exercises.SelectMany(static exercise => exercise.Questions).First(static question => !question.HasSituation) : Menu.QuestionHolder!.Model;
        GoTo(question);
        var (title, text) = (question.situation?.title ?? "Le fleuve", question.situation?.text ?? "");
        game.Server.Stop();
        OpenSituation(game);
        Situation.situationTitle.Field.Value = title;
        Write("Un");
        SituationWritingTests.SaveAlone(game);
        game.Pass(1);
        TapIn(game, Situation, "Close");
        game.WaitFor(static () => !Situation.IsOpen, "the end of the dialog");
        OpenSituation(game);
        if (inCase.EndsWith("back", StringComparison.Ordinal))
        {
            Write("");
            game.Press(Key.Backspace);
            game.Press(Key.Backspace);
        }
        else
        {
            Write(" héron");
            text += "Un héron vole";
        }
        game.Server.Start();
        game.WaitFor(() => question.situation?.text.EndsWith("Un", StringComparison.Ordinal) == true, "the first words", 60);
        game.Pass(0.5f);
        game.Picture("awaited-situation");
        // The text field still has the focus.
        if (text.EndsWith("vole", StringComparison.Ordinal)) game.Type(" vole");
        SituationWritingTests.SaveAlone(game);
        game.WaitFor(static () => !Situation.IsOpen, "the save");
        game.Pass(1);
        Assert.Equal((title, text), (question.situation!.title, question.situation.text));
        Assert.Null(game.Find("Ok") ?? game.Find("Yes"));
        Assert.Empty(LostWords.Waiting);

        void Write(string inText)
        {
            game.Tap(Situation.inputField.Field);
            game.Press(Key.End, KeyMods.Control);
            game.Type(inText);
        }
    }

    /// <summary>The author opens the situation again before the response to its deletion arrives.</summary>
    [Fact]
    public void ASituationThatIsBeingDeletedCannotBeEdited()
    {
        using var game = WritingTests.Open(river);
        var question = Menu.QuestionHolder!.Model;
        game.Server.Stop();
        OpenSituation(game);
        game.Tap(Situation.inputField.Field);
        game.Type("x");
        game.Tap("Delete situation");
        game.Tap("Yes");
        game.Pass(1);
        TapIn(game, Situation, "Close");
        game.WaitFor(static () => !Situation.IsOpen, "the end of the dialog");
        OpenSituation(game);
        Assert.True(game.Sees("Waiting for the connection"));
        var before = Situation.inputField.Field.Value;
        WriteEverywhere(game);
        Assert.Equal(before, Situation.inputField.Field.Value);
        game.Server.Start();
        game.WaitFor(() => !question.HasSituation && !Situation.IsOpen, "its end", 60);
        game.Pass(1);
        Assert.Null(game.Find("Ok") ?? game.Find("Yes"));
        OpenSituation(game);
        Assert.Equal("", Situation.inputField.Field.Value);
    }

    /// <summary>
    /// The save reaches the back-end before the deletion. Its response gives the question a new situation object, which the deletion must
    /// remove, too.
    /// </summary>
    [Fact]
    public void ASituationThatIsSavedAndThenDeletedClosesItsDialog()
    {
        using var game = WritingTests.Open(river);
        var question = Menu.QuestionHolder!.Model;
        game.Server.Stop();
        OpenSituation(game);
        game.Tap(Situation.inputField.Field);
        game.Type("x");
        SituationWritingTests.SaveAlone(game);
        game.Pass(1);
        TapIn(game, Situation, "Close");
        game.WaitFor(static () => !Situation.IsOpen, "the end of the dialog");
        OpenSituation(game);
        game.Tap("Delete situation");
        game.Tap("Yes");
        game.WaitFor(() => game.Sees("No connection. 1 change waits"), "one change for both", 60);
        game.Server.Start();
        game.WaitFor(() => !question.HasSituation && !Situation.IsOpen, "its end", 60);
    }

    /// <summary>
    /// The response to a creation gets lost, so the request is sent again before the deletion. Requests for further fields may arrive after the
    /// deletion.
    /// </summary>
    [Theory]
    [InlineData("Add a field", "/v2/fields", "no question")]
    [InlineData("Add a field", "/v2/fields", "no question", true)]
    [InlineData("New question", "/v2/questions", "no exercise")]
    public void ADeletionByTheAuthorIsNotTakenForAColleagues(string inButton, string inPath, string inFor, bool inHasOtherTemplate = false)
    {
        using var game = Open(out var question);
        game.Server.Stop();
        game.Tap(inButton);
        if (inButton == "New question")
        {
            WritingTests.Choose(game, "Selecting", "Choisir des phrases");
            GoTo(question);
        }
        game.Pass(0.5f);
        if (inHasOtherTemplate) Ask(game, "another template");
        Ask(game, inFor);
        game.Server.Start();
        game.Server.Fault(inPath, "lose", inMethod: "POST");
        game.WaitFor(() => !Chapter.Exercises.Exists(exercise => exercise.Questions.Contains(question)), "its end", 60);
        Assert.True(game.Server.HasFaulted);
        WritingTests.WaitUntilSaved(game);
        game.Pass(1);
        Assert.Null(game.Find("Ok") ?? game.Find("Yes"));
    }

    static void OpenSituation(GameSession inGame)
    {
        inGame.Tap("Situation");
        inGame.WaitFor(static () => Situation.IsOpen, "the dialog");
        inGame.Pass(0.6f);
    }
}
