using Norvel.Exercises;
using Norvel.Play.Feedback;

namespace Norvel.Play;

// The record of the exercise: its stars, its mistakes, and when it is done.
partial class PlayableExerciseSystem
{
    // Pages that only want to be read: they are settled once they were seen.
    readonly HashSet<QuestionModel> readPages = [];
    // Another play of a closed record changes nothing in it, but the pupil is told how it went.
    readonly Dictionary<ExerciseModel, int> replayMistakes = [];
    // What pupils say their own answers still lack. It costs stars, but nobody made a mistake.
    readonly Dictionary<ExerciseModel, int> ownDoubts = [];
    // The exercise that was answered and still has to show its result, and whether that pays: an exam may close and pay it while its last page is read.
    ExerciseModel? unseenResult;
    bool isUnseenPaid;
    ScoreModel? currentScore;
    int tryNumberOfMistakes;
    bool canBeUpdated, isUpdating;

    public int ScoreNumberOfMistakes { get; private set; }

    bool IsResultUnseen => unseenResult != null && unseenResult == currentExercise;
    bool IsRewardUnseen => IsResultUnseen && isUnseenPaid;

    /// <summary>Whether the record could still change before its last update, or the pupil hasn't seen yet what it paid: only then is there a reward to collect.</summary>
    public bool IsRewardAvailable { get; private set; }

    public void SetMistakes(int inMistakes)
    {
        ScoreNumberOfMistakes = inMistakes;
        if (!canBeUpdated) replayMistakes[currentExercise!] = inMistakes;
    }

    void StartScore(ExerciseModel inExercise, QuestionModel inQuestion)
    {
        // Also of a question that was left without an answer.
        if (currentScore is { canUpdate: true } last) last.time = Math.Max(last.time, Scores.CurrentTime);
        if (IsDue(inExercise)) Reopen(inExercise);
        currentScore = inExercise.score ??= new ScoreModel();
        if (currentScore.exerciseId == 0) currentScore.exerciseId = inExercise.id;
        canBeUpdated = currentScore.canUpdate;
        // Whoever left the chapter solves every question again: earlier mistakes don't count beside the new ones.
        if (inExercise.questions.TrueForAll(static q => q.state == QuestionState.InProgress))
        {
            replayMistakes.Remove(inExercise);
            ownDoubts.Remove(inExercise);
            if (canBeUpdated) currentScore.totalMistakes = 0;
        }
        ScoreNumberOfMistakes = canBeUpdated || IsRewardUnseen ? currentScore.totalMistakes : replayMistakes.GetValueOrDefault(inExercise);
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

    /// <summary>The time is over for which the exercise was closed. The back-end doesn't say so by itself to a chapter that stays on the screen.</summary>
    static bool IsDue(ExerciseModel inExercise) => inExercise.score is { canUpdate: false } score && ResetCountdown.TimeTo(score.nextTimeResetAt) <= TimeSpan.Zero;

    /// <summary>It begins as in a chapter that is opened now: nothing is solved yet, and so no earlier mistake counts.</summary>
    void Reopen(ExerciseModel inExercise)
    {
        var score = inExercise.score!;
        (score.canUpdate, score.nextTimeResetAt) = (true, "");
        BeginAnew(inExercise);
    }

    /// <summary>All its questions are open again, and its pages unread.</summary>
    public void BeginAnew(ExerciseModel inExercise)
    {
        unseenResult = null;
        readPages.ExceptWith(inExercise.questions);
        foreach (var question in inExercise.questions) question.state = QuestionState.InProgress;
    }

    /// <summary>The same question may be on the screen since yesterday: what is done with it now counts.</summary>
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

    /// <summary>Pages say themselves whether they were looked at. Who only looks in again has read them all the same.</summary>
    bool IsRead => TemplatesSystem.IsOnlyRead(currentExercise!) && CurrentPlayableTemplate is { IsReady: true } template && template.GetResult();

    /// <summary>What nobody can play keeps no chapter open. It pays nothing, and may be played once it can be.</summary>
    bool IsBroken => currentExercise!.questions.TrueForAll(Stage.HasBroken);

    bool IsSettled(QuestionModel inQuestion) => inQuestion.state == QuestionState.Correct || Stage.HasBroken(inQuestion) || readPages.Contains(inQuestion);

    public bool GetExerciseStatus() => Stage.IsSolved(currentExercise, IsSettled);

    /// <summary>Whether the exercise is open and would be done, were its result written down now.</summary>
    public bool IsDoneNow(ExerciseModel inExercise) => inExercise == currentExercise && (GetExerciseStatus() || IsRead || IsBroken);

    /// <summary>The place of the first question that still waits for its right answer; -1 when nothing is left to earn.</summary>
    public int FirstOpenQuestion => currentScore?.canUpdate == true ? currentExercise!.questions.FindIndex(q => !IsSettled(q)) : -1;

    public void UpdateCurrentExerciseScore()
    {
        if (currentScore is not { } score || currentExercise == null) return;
        IsRewardAvailable = score.canUpdate || IsRewardUnseen;
        if (!score.canUpdate || isUpdating) return;
        isUpdating = true;
        var scores = Scores;
        score.time = scores.CurrentTime;
        score.attemptTime = scores.AttemptTime;
        if (score.isDone && Stars >= score.stars) scores.ReduceTotalTime();
        var (isComplete, wasDone) = (GetExerciseStatus(), score.isDone);
        score.isDone |= isComplete || IsRead;
        score.canUpdate = !isComplete;
        score.totalMistakes = ScoreNumberOfMistakes;
        score.attemptMistakes = tryNumberOfMistakes;
        var gained = isComplete ? Math.Max(0, Stars - score.stars) : 0;
        score.stars += gained;
        if (playerModels?.achievements is { } achievements) Count(achievements, gained, score.isDone && !wasDone, isComplete);
        score.isDone |= IsBroken;
        Keep(score);
        isUpdating = false;
    }

    /// <param name="inIsNew">Done for the first time. Later plays count for the row, but not as further exercises.</param>
    void Count(AchievementsModel inAchievements, int inStars, bool inIsNew, bool inIsComplete)
    {
        inAchievements.stars += inStars;
        if (inIsNew)
        {
            inAchievements.totalExercises++;
            inAchievements.totalQuestions += currentExercise!.questions.Count;
        }
        if (!inIsNew && !inIsComplete) return;
        inAchievements.currentExercisesCombo++;
        inAchievements.SetBestCombo();
    }
}
