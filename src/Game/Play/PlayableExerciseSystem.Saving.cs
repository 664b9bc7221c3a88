using System.Globalization;
using Norvel.App;
using Norvel.Play.Exam;
using Norvel.Play.List;
using Norvel.Pupil.Counters;
using Norvel.Pupil.Unsent;
using Norvel.Server;
using Norvel.Shell.Loading;

namespace Norvel.Play;

// Stores results on this device at once, and sends them to the back-end from there.
partial class PlayableExerciseSystem
{
    bool isFullTold, isAsking;
    // True when the exercise list doesn't show the back-end's last response yet, because it arrived while the list wasn't open.
    bool isListOld;

    /// <summary>Updates the result of the open exercise, and tells the pupil when the disk is full.</summary>
    void SaveResultAndChapter()
    {
        if (Host.Settings.WriteAtomically(UpdateCurrentExerciseScore)) isFullTold = false;
        else SendWhatCannotBeKept();
    }

    void SendWhatCannotBeKept()
    {
        Scores.UpdateScore();
        if (isFullTold) return;
        isFullTold = true;
        PlayMessages.Show("PlayDeviceFull");
    }

    /// <summary>Stores the result of the open exercise. If it completes the exercise, pays the reward; if it completes the chapter, counts that, too.</summary>
    public void UpdateCurrentExerciseScore()
    {
        if (currentScore is not { } score || currentExercise == null) return;
        IsRewardAvailable = score.canUpdate || unseen == attempt && attempt.isPaid;
        if (!score.canUpdate) return;
        var scores = Scores;
        score.time = scores.CurrentTime;
        score.attemptTime = scores.AttemptTime;
        if (score.isDone && Stars >= score.stars) scores.ReduceTotalTime();
        var (isComplete, wasDone) = (GetExerciseStatus(), score.isDone);
        score.isDone |= isComplete || IsRead;
        score.canUpdate = !isComplete;
        if (!IsUntouched(currentExercise)) score.totalMistakes = ScoreNumberOfMistakes;
        score.attemptMistakes = attempt.mistakesInQuestion;
        var gained = isComplete ? Math.Max(0, Stars - score.stars) : 0;
        score.stars += gained;
        if (playerModels?.achievements is { } achievements) Count(achievements, gained, score.isDone && !wasDone, isComplete);
        score.isDone |= IsBroken;
        Keep(score);
        Need<UserProgressTracker>().CountChapter();
    }

    /// <param name="inIsNew">Whether the exercise is done for the first time. Later plays change only the stars and the number of exercises in a row.</param>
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

    /// <summary>Stores a result. If it completes the exercise, the reward is paid at once, even if the pupil leaves without collecting it.</summary>
    void Keep(ScoreModel inScore)
    {
        // The result and the reward are written together. If the program ends here, either everything is stored or nothing.
        Host.Settings.WriteAtomically(() =>
        {
            inScore.endedAt = PendingScores.Now;
            if (!inScore.canUpdate) inScore.payment = Guid.NewGuid().ToString("N");
            Scores.UpdateLocalScores([.. Pending.Where(other => other.exerciseId != inScore.exerciseId || other.round < inScore.round), inScore]);
            if (!inScore.canUpdate) Need<UserProgressTracker>().Earn(RewardType, Stars, inScore.payment);
        });
    }

    List<ScoreModel> Pending => PendingScores.Read(playerModels!.PupilId);

    /// <summary>
    /// Deletes the unsent results of an exam that the pupil takes again; those of other chapters stay. Also takes back what the exam has added to the
    /// counters, as the back-end does, and loads the others. Otherwise the exam would count twice, and trophies would come too early.
    /// </summary>
    public void ResetExamScore(ChapterModel inChapter)
    {
        if (playerModels?.achievements is { } achievements)
        {
            var done = inChapter.exercises.FindAll(static exercise => exercise.IsDone);
            achievements.stars -= inChapter.exercises.Sum(static exercise => exercise.score?.stars ?? 0);
            achievements.totalExercises -= done.Count;
            achievements.totalQuestions -= done.Sum(static exercise => exercise.questions.Count);
        }
        ForgetPlay();
        Scores.UpdateLocalScores(Pending.FindAll(score => inChapter.GetExercise(score.exerciseId) == null));
        Need<UserProgressTracker>().UpdateAchievements();
    }

    void ForgetPlay()
    {
        currentScore = null;
        attempts.Clear();
    }

    /// <summary>Requests the times at which closed exercises can earn stars again, and what the pupil has done on other devices.</summary>
    void AskForNextStars()
    {
        if (isAsking || playerModels is not { selectedChapter: { } chapter, currentStudent: { } pupil }) return;
        if (!isListOld && !chapter.exercises.Exists(static exercise => exercise.score is { canUpdate: false, nextTimeResetAt: "" })) return;
        isAsking = true;
        if (Pending.Count > 0) Need<UserProgressTracker>().UpdateAchievements(_ => Ask());
        else Ask();

        void Ask()
        {
            var unknown = PendingScores.Current.TrackUnknown(pupil.id);
            var request = DataBaseManager.CreateGetRequest(ApiList.UserExercises(pupil.id, chapter.id));
            request.sort = RequestSort.Silent;
            request.isWanted = this.IsAlive;
            DataBaseManager.SendRequestGeneric<ChapterModel>(request, reply =>
            {
                isAsking = false;
                if (reply.Record is { } stored && playerModels.selectedChapter == chapter) TakeOver(stored, chapter, unknown());
            }, (_, _) => isAsking = false);
        }
    }

    /// <param name="inUnknown">Results that the back-end's response may lack.</param>
    void TakeOver(ChapterModel inStored, ChapterModel inChapter, List<ScoreModel> inUnknown)
    {
        // Results of other devices are shown only while the exercise list is open. They must not interrupt a question, or hold up a pupil who is leaving.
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
            // The pupil has finished the exam on another device, or its time has run out there.
            if (!wasOver && Scores.IsExamOver) ExamResultPanel.Show();
        }
        foreach (var exercise in inChapter.exercises)
            if (exercise.score is { canUpdate: false } score && inStored.GetExercise(exercise.id)?.score is { } stored
                && (!stored.canUpdate || !inUnknown.Exists(result => result.exerciseId == exercise.id)))
                score.nextTimeResetAt = stored.canUpdate ? DataBaseManager.Now.ToString("O", CultureInfo.InvariantCulture) : stored.nextTimeResetAt;
    }

    /// <summary>Switches to the exam that another device has begun again, and adds the results that the back-end's response may lack.</summary>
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
        else if (isNews) PlayMessages.Show("ExamBegunElsewhere");
    }
}
