using System.Globalization;
using Norvel.Rewards;
using Norvel.Server;

namespace Norvel.Play;

// The way of the results: to the device at once, from there to the back-end.
partial class PlayableExerciseSystem
{
    bool isFullTold, isAsking;

    void SaveResult()
    {
        var tracker = Need<UserProgressTracker>();
        var isSafe = Host.Settings.Together(() =>
        {
            UpdateCurrentExerciseScore();
            tracker.CountChapter();
        });
        if (isSafe) isFullTold = false;
        else SendWhatCannotBeKept(tracker);
    }

    void SendWhatCannotBeKept(UserProgressTracker inTracker)
    {
        inTracker.UpdateAchievements();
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
        currentScore = null;
        replayMistakes.Clear();
        ownDoubts.Clear();
        Scores.UpdateLocalScores(Pending.FindAll(score => inChapter.GetExercise(score.exerciseId) == null));
    }

    /// <summary>Only the back-end knows when an exercise that was closed just now brings new stars.</summary>
    void AskForNextStars()
    {
        if (isAsking || playerModels is not { selectedChapter: { } chapter, currentStudent: { } pupil }) return;
        if (!chapter.exercises.Exists(static exercise => exercise.score is { canUpdate: false, nextTimeResetAt: "" })) return;
        isAsking = true;
        PendingScores.Current.Upload(_ =>
        {
            // Of the others it doesn't know yet that they are closed.
            var known = chapter.exercises.FindAll(exercise => exercise.score is { canUpdate: false } && !Pending.Exists(score => score.exerciseId == exercise.id));
            var request = DataBaseManager.CreateGetRequest(ApiList.UserExercises(pupil.id, chapter.id));
            request.isSilent = true;
            request.mayLeave = this.IsAlive;
            DataBaseManager.SendRequestGeneric<ChapterModel>(request, reply =>
            {
                isAsking = false;
                foreach (var exercise in known)
                    if (exercise.score is { canUpdate: false } score && reply.Record?.GetExercise(exercise.id)?.score is { } stored)
                        score.nextTimeResetAt = stored.canUpdate ? DataBaseManager.Now.ToString("O", CultureInfo.InvariantCulture) : stored.nextTimeResetAt;
            }, (_, _) => isAsking = false, skipLock: true);
        });
    }
}
