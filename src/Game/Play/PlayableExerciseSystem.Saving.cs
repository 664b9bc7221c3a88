using Norvel.App;
using Norvel.Rewards;
using Norvel.Server;

namespace Norvel.Play;

// The way of the results: to the device at once, from there to the back-end.
partial class PlayableExerciseSystem
{
    List<ScoreModel> updateData = [];
    bool isFullTold, isAsking;

    void SaveResult()
    {
        var tracker = Need<UserProgressTracker>();
        var pays = CompletesExercise && currentScore?.canUpdate == true;
        // In one piece: a program that ends here has earned all of it or nothing.
        var isSafe = Host.Settings.Together(() =>
        {
            if (pays) (currentScore!.payment, currentScore.rewardType, currentScore.reward) = (Guid.NewGuid().ToString("N"), RewardType, GetNumberOfStars());
            UpdateCurrentExerciseScore();
            tracker.CountChapter();
            if (pays) tracker.HoldReward(RewardType, GetNumberOfStars());
        });
        if (isSafe) isFullTold = false;
        else SendWhatCannotBeKept(tracker);
    }

    void SendWhatCannotBeKept(UserProgressTracker inTracker)
    {
        inTracker.GrantReward();
        inTracker.ReportGains();
        Scores.UpdateScore();
        if (isFullTold) return;
        isFullTold = true;
        Say("PlayDeviceFull");
    }

    void Keep(ScoreModel inScore)
    {
        updateData.RemoveAll(other => other.exerciseId == inScore.exerciseId);
        updateData.Add(inScore);
        Scores.UpdateLocalScores(updateData);
    }

    /// <summary>Results that the back-end does not know yet take their place in the chapter again. A chapter that they complete has been counted.</summary>
    List<ScoreModel> LoadCachedScores()
    {
        var stored = PendingScores.Read(playerModels!.playerPrefKeys.scoreKey);
        foreach (var record in stored)
        {
            if (playerModels.selectedChapter?.exercises.Find(e => e.id == record.exerciseId) is not { } exercise) continue;
            var score = exercise.score ??= new ScoreModel { exerciseId = exercise.id };
            (score.score, score.time, score.isDone) = (record.score, record.time, record.isDone);
            (score.totalMistakes, score.stars, score.canUpdate) = (record.totalMistakes, record.stars, record.canUpdate);
        }
        if (playerModels.selectedChapter is { IsComplete: true } chapter) chapter.isDone = true;
        return stored;
    }

    /// <summary>The chapter begins anew: nothing of what was reached in it goes up any more. Other chapters keep theirs.</summary>
    public void ResetExamScore(ChapterModel inChapter)
    {
        currentScore = null;
        replayMistakes.Clear();
        updateData = PendingScores.Read(playerModels!.playerPrefKeys.scoreKey).FindAll(score => inChapter.GetExercise(score.exerciseId) == null);
        Scores.UpdateLocalScores(updateData);
    }

    /// <summary>
    /// Only the back-end knows when an exercise that was closed just now brings new stars, and only whoever plays it again wants to know.
    /// </summary>
    void AskForNextStars()
    {
        if (isAsking || playerModels is not { selectedChapter: { } chapter, currentStudent: { } pupil }) return;
        isAsking = true;
        PendingScores.Current.Upload(_ =>
        {
            var request = DataBaseManager.CreateGetRequest(ApiList.UserExercises(pupil.id, chapter.id));
            request.isSilent = true;
            request.mayLeave = this.IsAlive;
            DataBaseManager.SendRequestGeneric<ChapterModel>(request, reply =>
            {
                isAsking = false;
                foreach (var exercise in chapter.exercises)
                    if (exercise.score is { canUpdate: false } score && reply.Record?.GetExercise(exercise.id)?.score is { canUpdate: false } stored) score.nextTimeResetAt = stored.nextTimeResetAt;
            }, (_, _) => isAsking = false, skipLock: true);
        });
    }

    /// <summary>After an upload only those wait that have changed since.</summary>
    void ClearScores()
    {
        var left = PendingScores.Read(playerModels!.playerPrefKeys.scoreKey);
        updateData.RemoveAll(score => !left.Exists(other => other.exerciseId == score.exerciseId));
    }
}
