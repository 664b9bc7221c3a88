using Norvel.App;
using Norvel.Data;
using Norvel.Editor.Chapter;
using Norvel.Editor.Trial;
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Tests;

/// <summary>Authors try out the questions that they write.</summary>
public class TrialTests
{
    static DesignModeSystem Trial => Application.GetSystem<DesignModeSystem>()!;
    static MenuSystem Menu => Application.GetSystem<MenuSystem>()!;
    static ChapterModel Chapter => Application.GetEditorModel()!.selectedChapter!;
    static QuestionModel? Chosen => Menu.QuestionHolder?.Model;

    static void Try(GameSession inGame)
    {
        inGame.Tap("Try it");
        WaitForQuestion(inGame);
    }

    static void WaitForQuestion(GameSession inGame)
    {
        inGame.WaitFor(() => Trial.Stage?.Template is { IsReady: true } && inGame.Find("AnswersTransition") == null, "a question to answer");
        inGame.Pass(0.3f);
    }

    static void Answer(GameSession inGame, bool inRight)
    {
        WaitForQuestion(inGame);
        PlaySession.Give(inGame, Trial.Stage.Template!.Object, inRight);
        inGame.Tap("Validate");
    }

    /// <summary>Returns everything that saving would send, and the values that are never sent, such as the state of a question.</summary>
    static List<string> Content() =>
    [
        .. from exercise in Chapter.Exercises
           from question in exercise.Questions
           from record in (AppModel[])[exercise, question, .. question.Fields]
           select $"{record.GetType().Name} {record.GetId()} {exercise.index} {exercise.score?.stars} {question.state} {string.Join("|", record.ToForm().Select(static pair => pair.Key + "=" + pair.Value))} {record.ToJson()}"
    ];

    [Fact]
    public void AnExerciseIsPlayedLikeAPupilWouldAndNothingOfItStays()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var (before, requests) = (Content(), game.Server.Requests().Count);
        Try(game);
        game.Picture("trial-phrases");
        foreach (var screen in (string[])["TryAgain", "TryAgain", "ShowAnswer"])
        {
            Answer(game, false);
            game.Pass(1.5f);
            game.Picture("trial-" + screen);
            Assert.Null(game.Find("Try it"));
            game.Tap(screen);
        }
        game.Pass(1);
        game.Picture("trial-answer");
        game.Tap("Validate");
        Answer(game, false);
        game.Tap("TryAgain");
        Answer(game, true);
        game.Tap("Continue");
        WaitForQuestion(game);
        game.Picture("trial-lanterns");
        Assert.Equal([LanternState.Wrong, LanternState.Right, LanternState.Now], game.Host.Scenes.Active.GetAll<Lantern>().Select(static lantern => lantern.State));
        Answer(game, true);
        game.Pass(3);
        game.Picture("trial-message");
        game.Tap("Continue");

        // The next exercise begins with a text with gaps.
        WaitForQuestion(game);
        Assert.Equal((Chapter.Exercises[1], 31), (Chapter.Exercises.Find(e => e.Questions.Contains(Trial.Stage.Question!)), Trial.Stage.Question!.templateId));
        game.Tap(game.Host.Scenes.Active.GetAll<Play.Hud.BubbleItem>().Last());
        Answer(game, false);
        game.Tap("TryAgain");
        Answer(game, true);
        game.Pass(3);
        game.Picture("trial-result");
        Assert.Equal(2, game.Host.Scenes.Active.GetAll<Play.Feedback.ResultStar>().Count(static star => star.Object.Find("Lit")!.Get<CanvasGroup>()!.Alpha > 0));
        Assert.DoesNotContain(game.Host.Scenes.Active.GetAll<Counter>(), static counter => counter.Object.ActiveInTree);
        game.Tap("Replay");
        WaitForQuestion(game);
        game.Picture("trial-gaps");
        game.Tap("Edit");
        game.WaitFor(() => game.Find("Frame") == null, "the form");
        game.Pass(0.5f);
        game.Picture("trial-over");
        // In a trial, “Replay” repeats only the last question, not the whole exercise. So the form shows this question.
        Assert.Equal(Chapter.Exercises[1].Questions[^1], Chosen);
        Assert.Equal(before, Content());
        Assert.Equal(requests, game.Server.Requests().Count);
    }

    /// <summary>
    /// Arabic, French and English have fixed colours. Those of other subjects follow from the subject's picture, which the chapter doesn't contain.
    /// </summary>
    [Fact]
    public void ASubjectIsTriedOutInItsOwnColours()
    {
        using var game = WritingTests.Open("Year 3", "Maths", "Numbers", "The tower of numbers");
        Assert.Equal("abacus", PlayLanguage.Subject.Picture);
    }

    [Theory]
    [InlineData(58)]
    [InlineData(39)]
    public void AnExerciseThatEndsWithAPageHasItsStars(int inKind)
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var questions = Chapter.Exercises[0].Questions;
        questions.RemoveRange(1, questions.Count - 1);
        var page = inKind == 58 ? ExerciseApp.Question(58, (int)ContentLanguage.French, "text|La rivière", "imageStaticText|", "paragraphetext|Elle va vers la mer.")
            : ExerciseApp.Question(39, (int)ContentLanguage.French, "text|http://127.0.0.1:9/exam", "text|http://127.0.0.1:9/correction");
        page.index = questions[0].index + 1;
        questions.Add(page);
        Try(game);
        Answer(game, true);
        game.Tap("Continue");
        game.WaitFor(() => Trial.Stage.Question == page, "the page");
        WaitForQuestion(game);
        game.Tap("Validate");
        if (inKind == 39)
        {
            game.Tap("ShowCorrection");
            WaitForQuestion(game);
            game.Tap("Validate");
        }
        game.WaitFor(() => game.Host.Scenes.Active.GetAll<Play.Feedback.ResultStar>().Count(static star => star.Object.Find("Lit")!.Get<CanvasGroup>()!.Alpha > 0) == 3, "three stars");
        game.Tap("Continue");
        game.WaitFor(() => Chapter.Exercises[1].Questions.Contains(Trial.Stage.Question!), "the next exercise");
    }

    [Fact]
    public void TheLargeButtonStillWorksAfterItWasPressedBeforeTheStoryWasRead()
    {
        using var game = WritingTests.Open("Year 5", "English", "Reading", "The small cat");
        Try(game);
        for (var i = 0; i < 2; i++)
        {
            game.Tap("Validate");
            game.Tap("Ok");
            game.Pass(1);
        }
    }

    static T Part<T>(GameSession inGame, Func<T, bool> inWhich) where T : Component => inGame.Host.Scenes.Active.GetAll<T>().First(inWhich);

    [Fact]
    public void AQuestionIsLaidOutBesideThePupilsScreen()
    {
        using var game = WritingTests.Open("Year 3", "اللغة العربية", "القراءة", "في بيتنا");
        game.Tap(Part<GroupQuestionButton>(game, static entry => entry.Model.displayIndex == 2));
        Try(game);
        game.Tap("Gear");
        var slider = Part<Slider>(game, static slider => slider.Object.Parent!.Name == "SettingFontSize");
        game.Drag(slider.Handle!.Object.Get<Box>()!, slider.Object.Parent!.Find("Number")!.Get<Text>()!);
        game.Server.Fault("/v2/questions/*", inStatus: 500);
        game.Tap("Save");
        game.WaitFor(() => game.Sees("Not saved"), "the refusal");
        game.Pass(0.5f);
        game.Picture("trial-refused");
        game.Tap("Again");
        game.WaitFor(() => Part<Text>(game, static text => text.Name == "Message").Value == "Saved", "the second try");
        var size = Chosen!.additionalData;
        Assert.Contains("fontSize", size, StringComparison.Ordinal);
        game.Picture("trial-laid-out");

        // The keyboard opens only over the pupil's screen.
        var panel = Application.GetPanel<DesignModePanel>()!;
        var field = panel.Screen.Inside().Input("Field", "", new TextStyle(40, 600)).At(Anchor.LowerRight);
        Application.GetSystem<Ui.Keyboard.VirtualKeyboardSystem>()!.OpenKeyboard(field);
        game.Pass(0.6f);
        game.Picture("trial-keyboard");
        var keys = game.Find("Keyboard")!.Rect;
        Assert.All((System.Numerics.Vector2[])[keys.Min, keys.Max], corner => Assert.True(panel.Screen.Rect.Contains(keys.ToWorld(corner))));
        field.Object.Destroy();

        // While a save is under way, the author changes the layout again. The new layout is saved when the author leaves the trial.
        game.Server.Fault("/v2/questions/*", "pass", inDelayMs: 60000);
        game.Tap("Save");
        game.Drag(slider.Handle!.Object.Get<Box>()!, slider.Object.Parent!.Find("Name")!.Get<Text>()!);
        game.Server.EndFaults();
        WritingTests.WaitUntilSaved(game);
        Assert.Equal("Not saved yet", Part<Text>(game, static text => text.Name == "Message").Value);
        game.Tap("List");
        game.WaitFor(() => game.Find("Frame") == null, "the form");
        game.Pass(0.5f);
        game.Picture("trial-over-arabic");
        Assert.NotEqual(size, Chosen!.additionalData);
        WritingTests.WaitUntilSaved(game);
        Assert.True(Application.GetPanel<EditModePanel>()!.questionForm.additionalDataButton.Interactable);
    }

    /// <summary>
    /// Authors drag zones and places on a picture during the trial, and turn a zone with the settings beside it. The chapter contains these changes
    /// when it is opened again.
    /// </summary>
    [Fact]
    public void WhatLiesOnAPictureIsMovedAndShaped()
    {
        using var game = WritingTests.Open("Year 5", "English", "Picture games", "The picture box");
        game.Tap(Part<GroupQuestionButton>(game, static entry => entry.Model == Chapter.Exercises[3]));
        Try(game);
        var places = Trial.Stage.Template!.Object.GetAll<SelectableDragZone>().OrderBy(static place => place.BlockId).ToArray();
        game.Drag(places[1], places[2]);
        game.Tap(Part<Button>(game, static name => name.Name == "Name" && name.Object.GetAll<Text>().Any(static text => text.Value == "cow")));
        var slider = Part<Slider>(game, static slider => slider.Object.Parent!.Name == "SettingTurned");
        game.Drag(slider.Handle!.Object.Get<Box>()!, slider.Object.Parent!.Find("Number")!.Get<Text>()!);
        game.Pass(0.5f);
        game.Picture("trial-zones");
        game.Tap(Application.GetPanel<DesignModePanel>()!.settings.Piece!.saveButton);

        List<string> Places() => [.. Chapter.Exercises[3].Questions.SelectMany(static question => question.Fields).Select(static field => $"{field.Position} {field.groupId} {field.additionalData}")];
        Assert.Equal(Chapter.Exercises[3].Questions[0].Fields[3].Position, Chapter.Exercises[3].Questions[0].Fields[2].Position);

        // Places can also be dragged while the right answer is shown.
        Application.Need<Play.GameplaySystem>().GoTo(4);
        WaitForQuestion(game);
        Trial.Stage.ShowAnswer();
        game.Pass(2);
        var slots = Trial.Stage.Template!.Object.GetAll<SlotDropBlock>().ToArray();
        var before = slots[1].Model!.Position;
        game.Drag(slots[1], slots[0]);
        Assert.NotEqual(before, slots[1].Model!.Position);
        var wanted = Places();
        game.Tap("Edit");
        WritingTests.WaitUntilSaved(game);
        game.Tap("Leave chapter");
        game.WaitForScene("MainEditor");
        game.WaitFor(() => Application.GetEditorModel()!.selectedChapter != null, "the place of the last time");
        WritingTests.GoIn(game);
        Assert.Equal(wanted, Places());
    }

    /// <summary>A layer above the field makes the field draggable, but must not take its keys: the first Enter only ends the word.</summary>
    [Fact]
    public void AWordOnAPictureIsDraggedAndTypedAsByPupils()
    {
        using var game = WritingTests.Open("Year 5", "English", "Picture games", "The picture box");
        Menu.OpenSelectedExercise(Chapter.Exercises[3], Chapter.Exercises[3].Questions[2]);
        game.Step();
        Try(game);
        InputFieldBlock[] words = [.. Trial.Stage.Template!.Object.GetAll<InputFieldBlock>().Where(static word => !word.Answer.IsGiven)];
        var before = words[0].Model!.Position;
        game.Drag(words[0], words[1]);
        Assert.NotEqual(before, words[0].Model!.Position);
        Assert.False(words[0].Answer.Field.HasFocus);
        game.Drag(words[0], game.Find("Validate")!.Get<Button>()!);
        game.Pass(0.6f);
        game.Tap(words[1]);
        game.Type("lamp");
        game.Press(Key.Enter);
        game.Pass(0.6f);
        Assert.Equal(("lamp", null), (words[1].Answer.Value, game.Find("Ok")));
        game.Press(Key.Enter);
        game.WaitFor(() => game.Find("Ok") != null, "the word that another one is missing");
    }

    /// <summary>Authors, like children, are told what is still to do. A missing answer isn't judged before the time is over.</summary>
    [Fact]
    public void AuthorsAreAskedForAnAnswerUntilTheTimeIsOver()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        (Chapter.Exercises[0].Questions[0].TimerType, Chapter.Exercises[0].Questions[0].time) = (QuestionTimerType.TimedAnswer, 20);
        Try(game);
        // The Escape key closes what was opened last, not the trial around it.
        game.WaitFor(() => game.Find("SituationScreen") != null, "the situation");
        game.Pass(0.5f);
        game.Press(Key.Escape);
        game.WaitFor(() => game.Find("SituationScreen") == null, "the end of the situation");
        game.Tap("Validate");
        game.WaitFor(() => game.Sees("Choisis d’abord une réponse"), "what to do");
        game.Pass(0.5f);
        game.Picture("trial-no-answer");
        // The time of the question stands still while the message is open.
        Assert.Equal(0, IPlay.Current!.QuestionDelta);
        game.Tap("Ok");
        game.Pass(0.5f);
        Assert.NotEqual(0, IPlay.Current!.QuestionDelta);
        Assert.Equal(QuestionState.InProgress, Trial.StateOf(Trial.Stage.Question!));
        game.WaitFor(() => game.Sees("Le temps est écoulé"), "the end of the time", 30);
        game.Tap("TryAgain");
        Answer(game, true);
        game.Tap("Continue");
    }

    [Fact]
    public void AQuestionThatCannotBePlayedSaysSoAndOthersUseTheirLanguage()
    {
        using var game = WritingTests.Open("Year 3", "اللغة العربية", "القراءة", "في بيتنا");
        var (templates, questions) = (Application.GetSystem<Exercises.TemplatesSystem>()!, Chapter.Exercises[0].Questions);
        foreach (var field in questions[1].Fields) field.toggleA = false;
        questions[2].templateId = templates.Templates.FirstOrDefault(map => !templates.CanPlay(map.model.id))?.model.id ?? 4711;
        Try(game);
        Answer(game, true);
        game.Tap("Continue");
        game.WaitFor(() => game.Sees("No answer is right"), "the reason");
        game.Pass(0.5f);
        game.Picture("trial-broken");
        game.Tap("Ok");
        game.Tap("Validate");
        game.WaitFor(() => game.Sees("قيد الإنشاء"), "the next reason");
        game.Tap("Ok");
        game.Pass(0.5f);
        game.Press(Key.Escape);
        game.Pass(0.5f);
        game.Tap("Try it");
        game.Pass(0.3f);
        game.Picture("trial-no-class");
        Assert.False(Trial.IsOpen);

        game.Tap(Part<QuestionHolderButton>(game, static holder => holder.Model.index == 1));
        game.Tap(Application.GetPanel<EditModePanel>()!.questionForm.mlDropDown.list);
        game.Pass(0.5f);
        game.Picture("trial-languages");
        game.Tap(Part<CustomDropDownItem>(game, static item => item.Id == (int)ContentLanguage.French));
        Try(game);
        // Pupils see the question in the language of its chapter.
        game.Picture("trial-other-language");
        Answer(game, false);
        game.WaitFor(() => game.Sees("أُحاوِلُ مَرَّةً أُخْرى"), "another try");
        game.Press(Key.Escape);
        game.Pass(0.5f);
        Assert.True(Trial.IsOpen);
        game.Tap("TryAgain");
        game.Tap("Edit");
        game.WaitFor(() => game.Find("Frame") == null, "the form");
        Assert.Equal((int)ContentLanguage.French, Application.Need<MLSystem>().CurrentLanguage!.language);
        game.Tap("Leave chapter");
        game.WaitForScene("MainEditor");
    }
}
