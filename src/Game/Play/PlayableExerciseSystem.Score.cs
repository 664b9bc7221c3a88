using Norvel.Data;

namespace Norvel.Play;

// The record of the exercise: stars, mistakes, and the list that waits for its upload.
partial class PlayableExerciseSystem
{
    List<ScoreModel> updateData = [];
    ScoreModel? currentScore;
    bool canBeUpdated, isUpdating;

    /// <summary>Whether the record could still change before its last update: only then does the result pay.</summary>
    public bool IsRewardAvailable { get; private set; }

    void StartScore(ExerciseModel inExercise)
    {
        currentScore = inExercise.score ??= new ScoreModel();
        if (currentScore.exerciseId == 0) currentScore.exerciseId = inExercise.id;
        ScoreNumberOfMistakes = currentScore.totalMistakes;
        tryNumberOfMistakes = 0;
        canBeUpdated = currentScore.canUpdate;
        if (Scores is not { } scores) return;
        if (canBeUpdated) scores.StartTimer(currentScore.time);
        scores.AutoSave = true;
    }

    /// <summary>Three without a mistake, two with up to one mistake for each question, else one.</summary>
    public int GetNumberOfStars()
    {
        var questions = Math.Max(1, currentExercise?.questions.Count ?? 0);
        return Math.Clamp((3 * questions - ScoreNumberOfMistakes) / questions, 1, 3);
    }

    /// <summary>Whether every question is solved. Those that can't be shown ask for nothing, as long as there are others.</summary>
    public bool GetExerciseStatus()
    {
        var questions = currentExercise?.questions ?? [];
        return questions.TrueForAll(q => q.state == QuestionState.Correct || brokenQuestions.Contains(q))
            && (questions.Count == 0 || questions.Exists(q => !brokenQuestions.Contains(q)));
    }

    /// <summary>The place of the first question that still waits for its right answer; -1 when nothing is left to earn.</summary>
    public int FirstOpenQuestion => currentScore?.canUpdate == true
        ? currentExercise!.questions.FindIndex(q => q.state != QuestionState.Correct && !brokenQuestions.Contains(q))
        : -1;

    public void UpdateCurrentExerciseScore()
    {
        if (currentScore is not { } score || currentExercise is not { } exercise) return;
        IsRewardAvailable = score.canUpdate;
        if (!score.canUpdate || isUpdating) return;
        isUpdating = true;
        if (Scores is { } scores)
        {
            score.time = scores.CurrentTime;
            score.attemptTime = scores.AttemptTime;
            if (score.isDone && GetNumberOfStars() >= score.stars) scores.ReduceTotalTime();
        }
        var isComplete = GetExerciseStatus();
        score.isDone |= isComplete;
        score.canUpdate = !isComplete;
        score.totalMistakes = ScoreNumberOfMistakes;
        score.attemptMistakes = tryNumberOfMistakes;
        var gained = isComplete ? Math.Max(0, GetNumberOfStars() - score.stars) : 0;
        score.stars += gained;
        if (score.isDone && playerModels?.achievements is { } achievements)
        {
            achievements.stars += gained;
            achievements.totalExercises++;
            achievements.totalQuestions += exercise.questions.Count;
            achievements.currentExercisesCombo++;
            achievements.SetBestCombo();
        }
        // Pages, stories and pictures say themselves whether they were looked at.
        if (CurrentQuestion?.templateId is ExamPaper or 50 or 58 or 70 && CurrentPlayableTemplate is { IsReady: true } template) score.isDone = template.GetResult();
        updateData.RemoveAll(other => other.exerciseId == score.exerciseId);
        updateData.Add(score);
        Scores?.UpdateLocalScores(updateData);
        isUpdating = false;
    }

    /// <summary>Results that the back-end does not know yet take their place in the chapter again.</summary>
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
        return stored;
    }

    /// <summary>After an upload only those wait that have changed since.</summary>
    void ClearScores()
    {
        var left = PendingScores.Read(playerModels!.playerPrefKeys.scoreKey);
        updateData.RemoveAll(score => !left.Exists(other => other.exerciseId == score.exerciseId));
    }
}
