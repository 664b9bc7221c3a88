using Norvel.Data;

namespace Norvel.Backend.Play;

/// <summary>
/// One record per pupil and exercise, with the best result since the pupil last restarted the chapter. <see cref="Finishes"/> stores every
/// finished result, also those from before the restart.
/// </summary>
static class Scores
{
    public const int PointsPerStar = 10;
    const int LongestTime = 86_400, MostMistakes = 10_000;

    /// <summary>The score as it is sent to devices.</summary>
    public static Score Of(Call inCall, int inExercise)
    {
        var score = inCall.Db.First<Score>($"SELECT *, stars * {PointsPerStar} AS score FROM scores WHERE pupilId = @id AND exerciseId = @inExercise",
            new { inCall.Pupil.id, inExercise }) ?? new() { exerciseId = inExercise };
        (score.round, score.roundBegunAt) = (Finishes.PresentRound(inCall, inExercise), Finishes.Begun(inCall, inExercise).FirstOrDefault(""));
        if (Finishes.ClosedUntil(inCall, inExercise) is { } next)
            (score.canUpdate, score.nextTimeResetAt) = (false, Clock.Text(next));
        else
            // The mistakes stay visible. The game counts from 0 when the pupil begins the next attempt.
            score.canUpdate = true;
        return score;
    }

    public static void Store(Call inCall, Score inSent)
    {
        var db = inCall.Db;
        var key = new { pupil = inCall.Pupil.id, exercise = inSent.exerciseId };
        // A finished exercise counts even when an author has deleted it since.
        if (db.First<int>("SELECT id FROM exercises WHERE id = @exercise" + (inSent.canUpdate ? "" : " UNION SELECT id FROM deletedExercises WHERE id = @exercise"), key) == 0)
            return;
        inSent.stars = Math.Clamp(inSent.stars, 0, Chapters.StarsPerExercise);
        var end = LateResult.EndOf(inSent.endedAt, inCall.Form.Decimal("sentAt", 0), inCall.Time);
        var presentRound = Finishes.PresentRound(inCall, key.exercise);
        var round = LateResult.RoundOf(inSent.round, end, presentRound, Finishes.Begun(inCall, key.exercise));
        // True when the pupil has restarted the chapter since: then this result doesn't count for the current round.
        var isOver = round < presentRound;
        var isBehind = LateResult.IsBehind(inSent.round, round);
        var counts = inSent.canUpdate ? !isOver && !isBehind && Finishes.ClosedUntil(inCall, key.exercise) is null : Finishes.Store(inCall, inSent, round, end);
        if (!counts)
            return;
        if (!isOver)
            Keep(db, db.First<StoredScore>("SELECT * FROM scores WHERE pupilId = @pupil AND exerciseId = @exercise", key)
                ?? new() { pupilId = key.pupil, exerciseId = key.exercise }, inSent, isBehind);
        Finishes.CountChapter(inCall, key.exercise, round);
    }

    /// <summary>Updates the stored score, which keeps the best result.</summary>
    static void Keep(Db inDb, StoredScore inScore, Score inSent, bool inIsBehind)
    {
        // An attempt at a finished exercise that was only begun leaves its mistakes as they are.
        if (!inSent.canUpdate || !inScore.isDone)
            inScore.totalMistakes = Math.Clamp(inSent.totalMistakes, 0, MostMistakes);
        (inScore.stars, inScore.isDone) = (Math.Max(inSent.stars, inScore.stars), inSent.isDone || inScore.isDone);
        if (!inIsBehind)
            inScore.time = Math.Max(Math.Min(inSent.time, LongestTime), inScore.time);
        (inScore.canUpdate, inScore.initialStatus, inScore.attemptTime) = (inSent.canUpdate, inSent.initialStatus, Math.Clamp(inSent.attemptTime, 0, LongestTime));
        inScore.attemptMistakes = Math.Clamp(inSent.attemptMistakes, 0, MostMistakes);
        if (inScore.id == 0)
            inDb.Insert("scores", inScore);
        else
            inDb.Update("scores", inScore);
    }

    public static void Reset(Call inCall, int inChapter)
    {
        Finishes.StoreReadExercises(inCall, inChapter);
        inCall.Db.Execute("DELETE FROM scores WHERE pupilId = @pupil AND exerciseId IN (SELECT id FROM exercises WHERE chapterId = @inChapter)",
            new { pupil = inCall.Pupil.id, inChapter });
        Finishes.BeginAnew(inCall, inChapter);
    }

    sealed class StoredScore : Score
    {
        public int pupilId;
    }
}
