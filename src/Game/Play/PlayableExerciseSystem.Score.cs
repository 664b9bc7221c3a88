using Norvel.Exercises;
using Norvel.Play.Feedback;

namespace Norvel.Play;

// Keeps the result of the current exercise: its stars, its mistakes, and whether it is done.
partial class PlayableExerciseSystem
{
    sealed class Attempt(bool inIsPaid, int inMistakes)
    {
        /// <summary>Whether the result earns stars. If not, the pupil is still told about the mistakes.</summary>
        public readonly bool isPaid = inIsPaid;
        public int mistakes = inMistakes, mistakesInQuestion;
        /// <summary>Mistakes that pupils have found while judging their own answers. They cost stars, but aren't shown as mistakes.</summary>
        public int ownDoubts;
    }

    // The pages that the pupil has opened. They count as solved, because there is nothing to answer.
    readonly HashSet<QuestionModel> readPages = [];
    /// <summary>The last attempt at each exercise.</summary>
    readonly Dictionary<ExerciseModel, Attempt> attempts = [];
    Attempt attempt = new(false, 0);
    // The attempt whose result the pupil hasn't seen yet. In an exam, an automatic save may pay the reward before that.
    Attempt? unseen;
    ScoreModel? currentScore;

    public int ScoreNumberOfMistakes => attempt.mistakes;

    public bool HasUnseenResult(ExerciseModel? inExercise) => unseen != null && inExercise != null && attempts.GetValueOrDefault(inExercise) == unseen;

    /// <summary>True if there is a reward to collect: the exercise was open at the last update, or the pupil hasn't seen what an earlier update paid.</summary>
    public bool IsRewardAvailable { get; private set; }

    public void SetMistakes(int inMistakes) => attempt.mistakes = inMistakes;

    void StartScore(ExerciseModel inExercise, QuestionModel inQuestion)
    {
        // Keeps the time of the previous question, even if the pupil left it without an answer.
        if (currentScore is { canUpdate: true } last) last.time = Math.Max(last.time, Scores.CurrentTime);
        if (IsDue(inExercise)) Reopen(inExercise);
        currentScore = inExercise.score ??= new ScoreModel();
        if (currentScore.exerciseId == 0) currentScore.exerciseId = inExercise.id;
        var isPaid = currentScore.canUpdate;
        // When no question is solved, for example after leaving the chapter, the pupil solves all of them again. So earlier mistakes don't count.
        var isNew = IsUntouched(inExercise);
        // The list shows the mistakes of a done exercise until the pupil gives the first answer of another attempt.
        if (isNew && isPaid && !currentScore.isDone) currentScore.totalMistakes = 0;
        var earlier = attempts.GetValueOrDefault(inExercise);
        // An attempt also ends when the exercise is closed or opened again, but not before the pupil has seen the result.
        attempt = !isNew && earlier != null && (earlier.isPaid == isPaid || earlier == unseen) ? earlier : new(isPaid, isPaid && !isNew ? currentScore.totalMistakes : 0);
        attempts[inExercise] = attempt;
        attempt.mistakesInQuestion = 0;
        if (TemplatesSystem.KindOf(inQuestion).IsPage) readPages.Add(inQuestion);
        if (isPaid) Scores.StartTimer(currentScore.time);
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
        unseen = null;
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
        attempt.mistakesInQuestion++;
    }

    public int Stars => IQuestionHost.StarsFor(currentExercise, attempt.mistakes + attempt.ownDoubts);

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
