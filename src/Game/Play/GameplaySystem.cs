using Norvel.App;
using Norvel.Exercises;
using Norvel.Play.Feedback;
using Norvel.Play.Hud;

namespace Norvel.Play;

/// <summary>Controls the order of play in a chapter: which exercise and which question is open, and what comes next.</summary>
public sealed class GameplaySystem : AppSystem, IAsksQuestions
{
    /// <summary>Seconds until the right answer is shown. By then the pop-up has gone, and the pupil has seen the wrong answer again.</summary>
    const float AnswerDelay = 0.35f;

    List<ExerciseModel> availableExercises = [];
    ChapterModel? currentChapter;
    int currentQuestionIndex;

    /// <summary>Raised when a question is opened, even the same one again, with its exercise and its index there.</summary>
    public event Action<ExerciseModel, int>? OnQuestionChange;
    public event Action? OnCorrection;
    public event Action? OnRestartQuestion;
    public event Action<int>? OnExerciseSelected;

    /// <summary>Whether the buttons for the previous and the next exercise are disabled at the ends of the chapter.</summary>
    public bool disableExerciseButtons = true;

    public bool IsEditor => Application.Section == AppSection.Editor;
    public bool IsFirstQuestion => currentQuestionIndex == 0;
    public bool IsLastQuestion => currentQuestionIndex == (CurrentExercise?.questions.Count ?? 1) - 1;
    public bool IsFirstExercise => Place == 0;
    public bool IsLastExercise => Place == availableExercises.Count - 1;
    int Place => CurrentExercise == null ? 0 : availableExercises.IndexOf(CurrentExercise);
    public ExerciseModel? CurrentExercise { get; private set; }
    public int OpenedQuestions { get; private set; }
    /// <summary>Returns an exercise near the current one: 1 for the next, -1 for the previous. Returns null if there is none.</summary>
    public ExerciseModel? Beside(int inPlaces) => availableExercises.ElementAtOrDefault(Place + inPlaces);

    public QuestionModel? CurrentQuestion
    {
        get
        {
            if (CurrentExercise is not { questions.Count: > 0 } exercise) return null;
            currentQuestionIndex = Math.Clamp(currentQuestionIndex, 0, exercise.questions.Count - 1);
            return exercise.questions[currentQuestionIndex];
        }
    }

    // These systems are missing in the authoring tool, because only pupils have results.
    static PlayableExerciseSystem? Results => GetSystem<PlayableExerciseSystem>();
    ScoreSubmitSystem? Scores => GetSystem<ScoreSubmitSystem>();

    /// <summary>
    /// Sets the exercises to play: those of the chapter that have questions. They are a list of their own, because authors may change the chapter's
    /// list meanwhile. For a pupil, another call with the same chapter changes nothing.
    /// </summary>
    public void SetAvailableExercises(ChapterModel selectedChapter)
    {
        if (!IsEditor && selectedChapter == currentChapter) return;
        currentChapter = selectedChapter;
        availableExercises = selectedChapter.PlayableExercises;
        if (IsEditor) availableExercises = [.. availableExercises.OrderBy(static e => e.index)];
        foreach (var exercise in availableExercises) exercise.questions = [.. exercise.questions.OrderBy(static q => q.index)];
    }

    public void ClearAvailableExercises() => availableExercises = [];

    /// <summary>Opens an exercise. Pupils continue at the first question that they haven't passed; authors choose the question themselves.</summary>
    public void ExerciseSelected(ExerciseModel inExercise, int questionIndex)
    {
        CurrentExercise = inExercise;
        OpenedQuestions++;
        currentQuestionIndex = IsEditor ? questionIndex : PlaceToGoOn(inExercise);
        AddressableScenesSystem.OpenScene(AddressableScenesList.PlayableExercise, () =>
        {
            // The pupil may have chosen another exercise while the screen was loading.
            if (CurrentExercise != inExercise) return;
            RaiseQuestionChange();
            OnExerciseSelected?.Invoke(inExercise.id);
            CallLater(nameof(SetExerciseNavigationButtons), SetExerciseNavigationButtons, 0.5f);
        });
    }

    // Returns the index of the first question that the pupil hasn't passed, or of a page right before it, because the pupil may have left that page half read.
    static int PlaceToGoOn(ExerciseModel inExercise)
    {
        var questions = inExercise.questions;
        var place = questions.FindIndex(static question => !IsPassed(question));
        // All questions are passed. If the pupil left on the last page, before the result was shown, the exercise continues on that page.
        if (place < 0) return Results?.HasUnseenResult(inExercise) == true ? questions.Count - 1 : 0;
        return place > 0 && questions[place - 1].state != QuestionState.Correct ? place - 1 : place;
    }

    // If one listener throws an exception, the others must still get the new question.
    void RaiseQuestionChange()
    {
        if (CurrentExercise is not { } exercise || OnQuestionChange is not { } listeners) return;
        foreach (var listener in Delegate.EnumerateInvocationList(listeners)) Host.Guard(() => listener(exercise, currentQuestionIndex));
    }

    public void NextExercise()
    {
        Results?.UpdateCurrentExerciseScore();
        if (IsLastExercise || Scores?.IsExamOver == true)
        {
            DataLog.Debug("//. Final Exercise Reached");
            if (!IsEditor) Report();
            Need<InGameHUDSystem>().OpenExerciseList();
            return;
        }
        if (!IsEditor) Report();
        ExerciseSelected(availableExercises[Place + 1], 0);
    }

    public void Report() => Scores?.UpdateScore();

    public void PreviousExercise()
    {
        Results?.UpdateCurrentExerciseScore();
        if (IsFirstExercise)
        {
            DataLog.Debug("//. First Exercise Reached");
            Need<InGameHUDSystem>().OpenExerciseList();
            return;
        }
        if (!IsEditor) Scores?.UpdateScore();
        ExerciseSelected(availableExercises[Place - 1], 0);
    }

    public void NextQuestion()
    {
        if (!IsLastQuestion) GoTo(currentQuestionIndex + 1);
    }

    public void PreviousQuestion()
    {
        if (!IsFirstQuestion) GoTo(currentQuestionIndex - 1);
    }

    /// <summary>True for all questions up to the first one that isn't passed. If there are only pages, the current one must be read first.</summary>
    public bool CanGoTo(int inQuestionIndex) =>
        CurrentExercise is { } exercise && inQuestionIndex >= 0 && inQuestionIndex < exercise.questions.Count
        && (IsEditor || inQuestionIndex < currentQuestionIndex || exercise.questions.Take(inQuestionIndex).All(IsPassed) && Results?.WhatIsUnread == null);

    // In an exercise without questions, the state of an exam paper is never Correct. It is passed once the pupil has finished it.
    static bool IsPassed(QuestionModel inQuestion) =>
        IQuestionHost.Current.StateOf(inQuestion) is var state && (state == QuestionState.Correct || state == QuestionState.Wrong && TemplatesSystem.KindOf(inQuestion).IsPaper);

    public void GoTo(int inQuestionIndex)
    {
        currentQuestionIndex = inQuestionIndex;
        OpenedQuestions++;
        RaiseQuestionChange();
    }

    public void SetQuestionIndex(int inQuestionIndex) => currentQuestionIndex = inQuestionIndex;

    /// <summary>Opens all questions of the exercise again and starts with the first. The pupil keeps what was earned.</summary>
    public void RestartExercise()
    {
        if (CurrentExercise is not { } exercise) return;
        Results?.BeginAnew(exercise);
        ExerciseSelected(exercise, 0);
    }

    public void RestartQuestion()
    {
        CancelCall(nameof(ShowAnswer));
        Need<InGameHUDPanel>().UpdateVisuals(false);
        IQuestionHost.Current.RestartQuestion();
        if (IsEditor) return;
        OnRestartQuestion?.Invoke();
        ContinueTime();
    }

    void ContinueTime()
    {
        if (Scores is not { } scores) return;
        scores.ContinueTimer();
        scores.AutoSave = true;
    }

    /// <param name="updateHud">True when the pupil has just asked for the right answer; false when a question is opened that was already solved.</param>
    public void ShowCorrection(bool updateHud)
    {
        if (!updateHud)
        {
            ShowAnswer();
            return;
        }
        Need<InGameHUDPanel>().UpdateVisuals(true);
        ContinueTime();
        var opened = OpenedQuestions;
        CallLater(nameof(ShowAnswer), () =>
        {
            if (opened == OpenedQuestions) ShowAnswer();
        }, AnswerDelay);
    }

    void ShowAnswer() => IQuestionHost.Current.Stage.ShowAnswer(() => OnCorrection?.Invoke());

    /// <summary>Opens the screen that follows an answer.</summary>
    public void OnGetResult(GameResultTransitionType inResultType, bool inResult) =>
        AddressableScenesSystem.OpenScene(AddressableScenesList.AnswersTransition, () => Need<AnswersTransitionSystem>().PlayAnswerTransition(inResultType, inResult));

    public void SetExerciseNavigationButtons()
    {
        if (!disableExerciseButtons || GetPanel<PlayableExercisePanel>() is not { } panel) return;
        panel.UpdatePreviousButtonState(!IsFirstExercise);
        panel.UpdateNextButtonState(!IsLastExercise);
    }

    public override void ReleaseReferences()
    {
        OnQuestionChange = null;
        OnCorrection = null;
        OnRestartQuestion = null;
        OnExerciseSelected = null;
        ClearAvailableExercises();
        CurrentExercise = null;
        currentChapter = null;
    }
}
