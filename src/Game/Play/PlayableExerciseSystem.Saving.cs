using System.Globalization;
using Norvel.App;
using Norvel.Play.Exam;
using Norvel.Play.List;
using Norvel.Rewards;
using Norvel.Server;
using Norvel.Shell.Loading;

namespace Norvel.Play;

// The way of the results: to the device at once, from there to the back-end.
partial class PlayableExerciseSystem
{
    bool isFullTold, isAsking;
    // The back-end has answered while a question was on the screen.
    bool isListOld;

    void SaveResult()
    {
        var tracker = Need<UserProgressTracker>();
        var isSafe = Host.Settings.Together(() =>
        {
            UpdateCurrentExerciseScore();
            tracker.CountChapter();
        });
        if (isSafe) isFullTold = false;
        else SendWhatCannotBeKept();
    }

    void SendWhatCannotBeKept()
    {
        Scores.UpdateScore();
        if (isFullTold) return;
        isFullTold = true;
        PlayMessages.Say("PlayDeviceFull");
    }

    /// <summary>A result that closes pays in the same moment, however the pupil leaves the exercise.</summary>
    void Keep(ScoreModel inScore)
    {
        // In one piece: a program that ends here has earned all of it or nothing.
        Host.Settings.Together(() =>
        {
            inScore.endedAt = PendingScores.Now;
            if (!inScore.canUpdate) inScore.payment = Guid.NewGuid().ToString("N");
            Scores.UpdateLocalScores([.. Pending.Where(other => other.exerciseId != inScore.exerciseId || other.round < inScore.round), inScore]);
            if (!inScore.canUpdate) Need<UserProgressTracker>().Earn(RewardType, Stars, inScore.payment);
        });
    }

    List<ScoreModel> Pending => PendingScores.Read(playerModels!.playerPrefKeys.scoreKey);

    /// <summary>The chapter begins anew: nothing of what was reached in it goes up any more. Other chapters keep theirs.</summary>
    public void ResetExamScore(ChapterModel inChapter)
    {
        ForgetPlay();
        Scores.UpdateLocalScores(Pending.FindAll(score => inChapter.GetExercise(score.exerciseId) == null));
    }

    void ForgetPlay()
    {
        currentScore = null;
        replayMistakes.Clear();
        ownDoubts.Clear();
    }

    /// <summary>Only the back-end knows when an exercise that was closed just now brings new stars, and what other devices have done meanwhile.</summary>
    void AskForNextStars()
    {
        if (isAsking || playerModels is not { selectedChapter: { } chapter, currentStudent: { } pupil }) return;
        if (!isListOld && !chapter.exercises.Exists(static exercise => exercise.score is { canUpdate: false, nextTimeResetAt: "" })) return;
        isAsking = true;
        if (Pending.Count > 0) Need<UserProgressTracker>().UpdateAchievements(_ => Ask());
        else Ask();

        void Ask()
        {
            var unknown = PendingScores.Current.Follow(playerModels.playerPrefKeys.scoreKey);
            var request = DataBaseManager.CreateGetRequest(ApiList.UserExercises(pupil.id, chapter.id));
            request.sort = RequestSort.Silent;
            request.isWanted = this.IsAlive;
            DataBaseManager.SendRequestGeneric<ChapterModel>(request, reply =>
            {
                isAsking = false;
                if (reply.Record is { } stored && playerModels.selectedChapter == chapter) TakeOver(stored, chapter, unknown());
            }, (_, _) => isAsking = false, skipLock: true);
        }
    }

    /// <param name="inUnknown">Results that the back-end may not have known yet.</param>
    void TakeOver(ChapterModel inStored, ChapterModel inChapter, List<ScoreModel> inUnknown)
    {
        // Nobody is taken out of a question, or kept on the way out.
        isListOld = !Application.Interactive || GetPanel<SelectExercisePanel>() is not { IsOpen: true };
        if (!isListOld)
        {
            if (inChapter.exercises.Exists(exercise => inStored.GetExercise(exercise.id)?.score?.round > exercise.score?.round))
            {
                GoOnInNewExam(inStored, inUnknown);
                return;
            }
            var wasOver = Scores.IsExamOver;
            PendingScores.Show([.. inStored.exercises.Select(static exercise => exercise.score!).Where(static score => score is { canUpdate: false })], inChapter);
            Scores.TakeOver(inStored.totalTime);
            Need<SelectExerciseSystem>().ShowExerciseList();
            // What was missing here was done there, or its time has run out there.
            if (!wasOver && Scores.IsExamOver) ExamResultPanel.Show();
        }
        foreach (var exercise in inChapter.exercises)
            if (exercise.score is { canUpdate: false } score && inStored.GetExercise(exercise.id)?.score is { } stored && (!stored.canUpdate || !inUnknown.Exists(result => result.exerciseId == exercise.id)))
                score.nextTimeResetAt = stored.canUpdate ? DataBaseManager.Now.ToString("O", CultureInfo.InvariantCulture) : stored.nextTimeResetAt;
    }

    /// <summary>Another device has begun the exam anew. What the answer doesn't know finds its place by itself.</summary>
    void GoOnInNewExam(ChapterModel inExam, List<ScoreModel> inUnknown)
    {
        var result = GetPanel<ExamResultPanel>();
        var isNews = result is not { HasAskedForNext: true };
        if (result is { IsOpen: true } && !result.MakeWay()) return;
        ForgetPlay();
        LoadGameMode.AssignExercises(inExam);
        PendingScores.Show(inUnknown, inExam);
        Need<SelectExerciseSystem>().ResetExam();
        if (Scores.IsExamOver) ExamResultPanel.Show();
        else if (isNews) PlayMessages.Say("ExamBegunElsewhere");
    }
}
