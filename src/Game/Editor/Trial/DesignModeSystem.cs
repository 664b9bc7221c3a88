using Norvel.App;
using Norvel.Editor.Chapter;
using Norvel.Exercises;
using Norvel.Play;
using Norvel.Play.Feedback;
using Norvel.Play.Hud;
using Norvel.Play.OwnJudgement;
using Norvel.Play.Situation;
using Norvel.Play.Zoom;
using Norvel.Presentation;
using Norvel.Ui;
using Norvel.Ui.Keyboard;
using Norvel.Ui.Scenery;

namespace Norvel.Editor.Trial;

/// <summary>
/// Lets authors play their questions as a pupil would, with one more attempt. No results are stored.
/// Everything around the question is built again each time, in the present colours of the chapter.
/// </summary>
public sealed class DesignModeSystem : AppSystem, IQuestionHost
{
    // The author's answers are only stored here, not in the questions.
    readonly Dictionary<QuestionModel, QuestionState> answered = [];
    SceneObject? play;
    int tryNumberOfMistakes, mistakes;

    /// <summary>After more than this many wrong answers to a question, the author may see the right one.</summary>
    public int maxMistakesNumber = 2;

    public QuestionStage Stage { get; private set; } = null!;
    public bool IsOpen { get; private set; }

    static GameplaySystem Gameplay => Need<GameplaySystem>();
    static DesignModePanel Panel => Need<DesignModePanel>();
    static PermanentUIPanel Bar => Need<PermanentUIPanel>();

    public void OpenDesignMode(ExerciseModel inExercise, QuestionModel inQuestion)
    {
        if (IsOpen) return;
        // The screen of the last trial may still be fading out.
        TakeDown();
        IsOpen = true;
        var chapter = Application.GetEditorModel()!.selectedChapter!;
        // Pupils play in the chapter's language, even if the question has one of its
        // own. After the trial, the author writes in the question's language again.
        Need<MLSystem>().ChangeLanguage(chapter.language);
        Stage = new(static () => GetPanel<PlayableExercisePanel>()?.card);
        Stage.Ready += () => Panel.settings.Initialise(Stage.Template!.Layout);
        Stage.Broken += Explain;
        play = Panel.Screen.Inside().Whole(BuildPlay).Object;
        play.GetAll<AdditiveSceneSetter>().Single().OnNewSystemLoaded += _ =>
        {
            if (!IsOpen) return;
            Gameplay.SetAvailableExercises(chapter);
            Gameplay.ExerciseSelected(inExercise, inExercise.questions.IndexOf(inQuestion));
        };
        Panel.settings.Initialise(null);
        Panel.OpenPanel();
    }

    CanvasGroup BuildPlay(Builder inScreen)
    {
        var group = inScreen.Group("Play").Fill();
        group.Inside().Scenery(SceneryKind.Play, PlayLanguage.Subject, Reading.Chapter.FromRight);
        ScenePlan.Additive(group.Inside(),
            [PlayableExercisePanel.Build, InGameHUDPanel.Build, QuestionBubblesPanel.Build, AnswersTransitionPanel.Build, ManualAnswerPanel.Build, InGameSituationPanel.Build, ZoomPanel.Build],
            [MakeGameplay, static () => new InGameHUDSystem(), static () => new ZoomSystem(), static () => new InGameSituationSystem(),
                static () => new QuestionBubblesSystem(), static () => new AnswersTransitionSystem(), static () => new ManualAnswerSystem()]);
        return group;
    }

    // These handlers are added before all others, so that a new question is shown before the controls around it are updated.
    GameplaySystem MakeGameplay()
    {
        var gameplay = new GameplaySystem();
        gameplay.OnQuestionChange += BindData;
        gameplay.OnCorrection += static () => LetLeave(true);
        return gameplay;
    }

    void BindData(ExerciseModel inExercise, int inQuestionIndex)
    {
        tryNumberOfMistakes = 0;
        ForgetMistakes(inExercise);
        LetLeave(true);
        var question = inExercise.questions[inQuestionIndex];
        Panel.ShowPlace(inExercise, inQuestionIndex, TemplatesSystem.WhatIsMissing(question), Gameplay.Beside(-1), Gameplay.Beside(1));
        Panel.settings.Initialise(null);
        if (Need<PlayableExercisePanel>() is { IsOpen: false } panel) panel.OpenPanel();
        Stage.Show(question, AppSection.Editor);
    }

    // Authors get the reason; pupils would only get a friendly message.
    void Explain(string inError) => Need<EditorPopupsSystem>().QuickError(Need<TemplatesSystem>().CanPlay(Stage.Question!.templateId)
        ? "This question can't be played. " + inError
        : "This template can’t be tried yet\n" + EditorPopUpText.TemplateUnderConstruction);

    public void VerifyAnswer(bool isTimer)
    {
        if (!IsOpen || Stage.Template is not { IsReady: true } template) return;
        switch (Stage.Verify(isTimer))
        {
            case Verdict.Unfinished:
                Need<EditorPopupsSystem>().QuickInfo(PlayLanguage.Text(template.UnfinishedTextId));
                break;
            case Verdict.NextPhase:
                Need<InGameHUDSystem>().PauseTimer();
                Answer(GameResultTransitionType.Phase, true);
                break;
            case Verdict.OwnJudgement:
                Need<InGameHUDSystem>().StopTimer();
                LetLeave(false);
                break;
            case var verdict:
                SimpleTemplate(verdict == Verdict.Right);
                break;
        }
    }

    public void TakeOwnJudgement(int inMistakes)
    {
        mistakes += inMistakes;
        SimpleTemplate(true);
    }

    /// <summary>Chooses the screen that follows an answer.</summary>
    public void SimpleTemplate(bool inIsCorrect)
    {
        Need<InGameHUDSystem>().StopTimer();
        var question = Stage.Question!;
        if (TemplatesSystem.IsPaperAmongQuestions(question, Gameplay.CurrentExercise!))
        {
            answered[question] = QuestionState.Correct;
            if (Stage.Template!.HasCorrection) Answer(GameResultTransitionType.Exam, false);
            else GoOn();
            return;
        }
        var isPaper = TemplatesSystem.KindOf(question).IsPaper;
        var isRight = IQuestionHost.IsRight(question, inIsCorrect);
        if (!isRight) mistakes++;
        answered[question] = isRight ? QuestionState.Correct : QuestionState.Wrong;
        // The exercise can be played again from the beginning.
        if (isRight && Gameplay.IsLastQuestion) answered.Clear();
        var end = Gameplay.IsLastQuestion ? GameResultTransitionType.Exercise : GameResultTransitionType.Question;
        if (isRight) Answer(string.IsNullOrEmpty(question.successMessage) ? end : GameResultTransitionType.SuccessMessageTransition, true);
        else Answer(isPaper ? GameResultTransitionType.Exam : tryNumberOfMistakes++ < maxMistakesNumber ? end : GameResultTransitionType.Correction, false);
    }

    static void Answer(GameResultTransitionType inType, bool inIsRight)
    {
        LetLeave(false);
        Gameplay.OnGetResult(inType, inIsRight);
    }

    // Locks the buttons around the question while the result of an answer is shown, because that screen has buttons of its own.
    static void LetLeave(bool inMay)
    {
        Bar.UpdateMainButtonsStatus(inMay);
        Panel.previousExercise.Interactable = Panel.nextExercise.Interactable = inMay;
    }

    /// <summary>Resets the mistakes, unless the author has already answered a question of this exercise. Mistakes count until the exercise ends.</summary>
    void ForgetMistakes(ExerciseModel inExercise)
    {
        if (!inExercise.questions.Exists(answered.ContainsKey)) mistakes = 0;
    }

    public void RestartQuestion()
    {
        ForgetMistakes(Gameplay.CurrentExercise!);
        LetLeave(true);
        Stage.Restart();
    }

    public void NextPhase()
    {
        LetLeave(true);
        Stage.NextPhase();
        Need<InGameHUDSystem>().ContinueTimer();
    }

    /// <summary>Continues with the next question. After the last one, shows the result if the exercise is solved; otherwise opens the next exercise.</summary>
    public void GoOn()
    {
        if (Stage.WhatIsUnread(Gameplay.CurrentExercise) is { } word)
        {
            Need<EditorPopupsSystem>().QuickInfo(PlayLanguage.Text(word));
            Need<InGameHUDPanel>().EnableInput();
        }
        else if (!Gameplay.IsLastQuestion) Gameplay.NextQuestion();
        else if (Stage.IsSolved(Gameplay.CurrentExercise, IsSettled))
        {
            answered.Clear();
            Answer(GameResultTransitionType.Exercise, true);
        }
        else Gameplay.NextExercise();
    }

    bool IsSettled(QuestionModel inQuestion) => StateOf(inQuestion) == QuestionState.Correct || Stage.HasBroken(inQuestion) || TemplatesSystem.KindOf(inQuestion).IsPage;

    public int Stars => IQuestionHost.StarsFor(Gameplay.CurrentExercise, mistakes);

    public QuestionState StateOf(QuestionModel inQuestion) => answered.GetValueOrDefault(inQuestion);

    public void OpenExerciseList() => CloseDesignMode();

    /// <summary>Ends the trial and returns to writing.</summary>
    public void CloseDesignMode()
    {
        if (!IsOpen) return;
        IsOpen = false;
        Panel.settings.KeepChanges();
        // If the author returns very quickly, the game may not be loaded yet.
        var gameplay = GetSystem<GameplaySystem>();
        AudioSystem.StopAudio();
        Panel.ClosePanel(TakeDown);
        Bar.OpenEditMode(gameplay?.CurrentExercise, gameplay?.CurrentQuestion);
    }

    /// <summary>
    /// Called when the exercise or one of its questions is removed. The trial only ends if
    /// this exercise is being played, because the removal may happen long after the request.
    /// </summary>
    internal void Leave(ExerciseModel inExercise)
    {
        if (GetSystem<GameplaySystem>()?.CurrentExercise is not { } played || played == inExercise) CloseDesignMode();
    }

    /// <summary>
    /// Called when the question has got another exercise kind, which can't use the layout that the author was changing. The trial ends if
    /// it plays this question's exercise, or if the question is still open in the editor: its form is then filled again, in the question's language.
    /// </summary>
    internal void Leave(QuestionModel inQuestion)
    {
        if (Stage?.Question == inQuestion) Panel.settings.DropChanges();
        if (GetSystem<GameplaySystem>()?.CurrentExercise is not { } played || played.Questions.Contains(inQuestion) || Need<EditModeSystem>().SelectedQuestion == inQuestion) CloseDesignMode();
    }

    /// <summary>Updates the exercises and questions that an open trial plays, after those of the chapter have changed.</summary>
    internal void UpdateOrder(ChapterModel inChapter)
    {
        if (IsOpen) GetSystem<GameplaySystem>()?.SetAvailableExercises(inChapter);
    }

    void TakeDown()
    {
        if (play == null) return;
        answered.Clear();
        Stage.Clear();
        GetSystem<QuestionBubblesSystem>()?.TakeDown();
        Need<VirtualKeyboardSystem>().ResetTransform();
        play.Destroy();
        play = null;
        Application.ClearLists();
    }

    public override void ReleaseReferences() => play = null;
}
