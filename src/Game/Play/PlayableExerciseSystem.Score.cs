using Norvel.Exercises;
using Norvel.Play.Feedback;

namespace Norvel.Play;

// Keeps the result of the current exercise: its stars, its mistakes, and whether it is done.
partial class PlayableExerciseSystem
{
    // The pages that the pupil has opened. They count as solved, because there is nothing to answer.
    readonly HashSet<QuestionModel> readPages = [];
    // Mistakes in exercises that can't earn stars at present. They don't change the result, but the pupil is told about them.
    readonly Dictionary<ExerciseModel, int> replayMistakes = [];
    // Mistakes that pupils have found while judging their own answers. They cost stars, but aren't shown as mistakes.
    readonly Dictionary<ExerciseModel, int> ownDoubts = [];
    // The exercise whose result the pupil hasn't seen yet, and whether it earns a reward. In an exam, an automatic save may pay the reward before that.
    ExerciseModel? unseenResult;
    bool isUnseenPaid;
    ScoreModel? currentScore;
    int tryNumberOfMistakes;
    bool canBeUpdated, isUpdating;

    public int ScoreNumberOfMistakes { get; private set; }

    public bool HasUnseenResult(ExerciseModel? inExercise) => inExercise != null && inExercise == unseenResult;
    bool IsResultUnseen => HasUnseenResult(currentExercise);
    bool IsRewardUnseen => IsResultUnseen && isUnseenPaid;

    /// <summary>True if there is a reward to collect: the exercise was open at the last update, or the pupil hasn't seen what an earlier update paid.</summary>
    public bool IsRewardAvailable { get; private set; }

    public void SetMistakes(int inMistakes)
    {
        ScoreNumberOfMistakes = inMistakes;
        if (!canBeUpdated) replayMistakes[currentExercise!] = inMistakes;
    }

    void StartScore(ExerciseModel inExercise, QuestionModel inQuestion)
    {
        // Keeps the time of the previous question, even if the pupil left it without an answer.
        if (currentScore is { canUpdate: true } last) last.time = Math.Max(last.time, Scores.CurrentTime);
        if (IsDue(inExercise)) Reopen(inExercise);
        currentScore = inExercise.score ??= new ScoreModel();
        if (currentScore.exerciseId == 0) currentScore.exerciseId = inExercise.id;
        canBeUpdated = currentScore.canUpdate;
        // When no question is solved, for example after leaving the chapter, the pupil solves all of them again. So earlier mistakes don't count.
        var isNew = IsUntouched(inExercise);
        if (isNew)
        {
            replayMistakes.Remove(inExercise);
            ownDoubts.Remove(inExercise);
            // The list shows the mistakes of a done exercise until the pupil gives the first answer of another attempt.
            if (canBeUpdated && !currentScore.isDone) currentScore.totalMistakes = 0;
        }
        ScoreNumberOfMistakes = !canBeUpdated && !IsRewardUnseen ? replayMistakes.GetValueOrDefault(inExercise) : canBeUpdated && isNew ? 0 : currentScore.totalMistakes;
        tryNumberOfMistakes = 0;
        if (TemplatesSystem.KindOf(inQuestion).IsPage) readPages.Add(inQuestion);
        if (canBeUpdated) Scores.StartTimer(currentScore.time);
        else
        {
            Scores.RestTimer();
            AskForNextStars();
        }
        Scores.AutoSave = true;
    }

    /// <summary>True when none of the questions has been answered in this attempt.</summary>
    static bool IsUntouched(ExerciseModel inExercise) => inExercise.questions.TrueForAll(static question => question.state == QuestionState.InProgress);

    /// <summary>True when a closed exercise can earn stars again. The back-end doesn't notify a chapter that is already open.</summary>
    static bool IsDue(ExerciseModel inExercise) => inExercise.score is { canUpdate: false } score && ResetCountdown.TimeTo(score.nextTimeResetAt) <= TimeSpan.Zero;

    /// <summary>Opens a closed exercise again, as if the chapter had just been loaded: no question is solved, and no earlier mistake counts.</summary>
    void Reopen(ExerciseModel inExercise)
    {
        var score = inExercise.score!;
        (score.canUpdate, score.nextTimeResetAt) = (true, "");
        BeginAnew(inExercise);
    }

    /// <summary>Opens all questions of the exercise again, and marks its pages as unread.</summary>
    public void BeginAnew(ExerciseModel inExercise)
    {
        unseenResult = null;
        readPages.ExceptWith(inExercise.questions);
        foreach (var question in inExercise.questions) question.state = QuestionState.InProgress;
    }

    /// <summary>Opens the current exercise again if it can earn stars by now. Its question may have been on the screen since yesterday.</summary>
    void StartWhenDue()
    {
        if (currentExercise is { } exercise && IsDue(exercise)) StartScore(exercise, CurrentQuestion!);
    }

    void CountMistake()
    {
        SetMistakes(ScoreNumberOfMistakes + 1);
        tryNumberOfMistakes++;
    }

    public int Stars => IQuestionHost.StarsFor(currentExercise, ScoreNumberOfMistakes + (currentExercise == null ? 0 : ownDoubts.GetValueOrDefault(currentExercise)));

    /// <summary>
    /// True when the exercise has only pages, and the pupil has opened all of them and read the current one. The exercise is then marked as done,
    /// and stays so.
    /// </summary>
    bool IsRead => TemplatesSystem.IsOnlyRead(currentExercise!) && currentExercise!.questions.TrueForAll(IsSettled)
        && CurrentPlayableTemplate is { IsReady: true } template && template.GetResult();

    /// <summary>
    /// True when none of the questions can be shown. The exercise then counts as done, without a reward, to let the chapter be completed.
    /// </summary>
    bool IsBroken => currentExercise!.questions.TrueForAll(Stage.HasBroken);

    bool IsSettled(QuestionModel inQuestion) => inQuestion.state == QuestionState.Correct || Stage.HasBroken(inQuestion) || readPages.Contains(inQuestion);

    public bool GetExerciseStatus() => Stage.IsSolved(currentExercise, IsSettled);

    /// <summary>Whether the exercise is the current one and would be done if its result were stored now.</summary>
    public bool IsDoneNow(ExerciseModel inExercise) => inExercise == currentExercise && (GetExerciseStatus() || IsRead || IsBroken);

    /// <summary>The index of the first question that isn't solved yet; -1 if there is none, or if the exercise is closed.</summary>
    public int FirstOpenQuestion => currentScore?.canUpdate == true ? currentExercise!.questions.FindIndex(q => !IsSettled(q)) : -1;
}
