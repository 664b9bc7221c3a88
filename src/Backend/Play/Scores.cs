using Norvel.Data;

namespace Norvel.Backend.Play;

/// <summary>
/// One record per pupil and exercise: the best result. Whether it is open for another one, <see cref="Finishes"/> know. What was
/// reached with it the database writes down by itself: see Schema.sql.
/// </summary>
static class Scores
{
    public const int PointsPerStar = 10;
    const int LongestTime = 86_400, MostMistakes = 10_000;

    /// <summary>As devices get it.</summary>
    public static Score Of(Call inCall, int inExercise)
    {
        var score = inCall.Db.First<Score>($"SELECT *, stars * {PointsPerStar} AS score FROM scores WHERE pupilId = @id AND exerciseId = @inExercise",
            new { inCall.Pupil.id, inExercise }) ?? new() { exerciseId = inExercise };
        (score.round, score.roundBegunAt) = (Finishes.PresentRound(inCall, inExercise), Finishes.Begun(inCall, inExercise).LastOrDefault(""));
        if (Finishes.ClosedUntil(inCall, inExercise) is { } next)
            (score.canUpdate, score.nextTimeResetAt) = (false, Clock.Text(next));
        else if (!score.canUpdate)
            // Counted on from earlier ones, a missed star could never be won back.
            (score.canUpdate, score.totalMistakes) = (true, 0);
        return score;
    }

    public static void Store(Call inCall, Score inSent)
    {
        var db = inCall.Db;
        var key = new { pupil = inCall.Pupil.id, exercise = inSent.exerciseId };
        // What was finished counts also when an author has deleted it meanwhile.
        if (db.First<int>(inSent.canUpdate ? "SELECT id FROM exercises WHERE id = @exercise" : "SELECT @exercise BETWEEN 1 AND seq FROM sqlite_sequence WHERE name = 'exercises'", key) == 0)
            return;
        var end = LateResult.EndOf(inSent.endedAt, inCall.Form.Decimal("sentAt", 0), inCall.Time);
        var presentRound = Finishes.PresentRound(inCall, key.exercise);
        var round = LateResult.RoundOf(inSent.round, end, presentRound, Finishes.Begun(inCall, key.exercise));
        // It was begun anew since: there this counts for nothing.
        var isOver = round < presentRound;
        var isBehind = LateResult.IsBehind(inSent.round, round);
        var counts = inSent.canUpdate ? !isOver && !isBehind && Finishes.ClosedUntil(inCall, key.exercise) is null : Finishes.Note(inCall, inSent, round, end);
        if (!counts)
            return;
        var present = db.First<StoredScore>("SELECT * FROM scores WHERE pupilId = @pupil AND exerciseId = @exercise", key);
        var best = isOver || present is null ? new() : present;
        var next = new StoredScore
        {
            id = present?.id ?? 0, pupilId = key.pupil, exerciseId = key.exercise,
            time = isBehind ? best.time : Math.Max(Math.Min(inSent.time, LongestTime), best.time),
            stars = Math.Clamp(inSent.stars, 0, Chapters.StarsPerExercise), finishedAt = Clock.Text(end),
            isDone = inSent.isDone || best.isDone, canUpdate = inSent.canUpdate, initialStatus = inSent.initialStatus,
            totalMistakes = Math.Clamp(inSent.totalMistakes, 0, MostMistakes), attemptMistakes = Math.Clamp(inSent.attemptMistakes, 0, MostMistakes),
            attemptTime = Math.Clamp(inSent.attemptTime, 0, LongestTime),
        };
        // The stars of one that goes on may have been reached long ago.
        if (next.canUpdate)
            (next.stars, next.finishedAt) = (Math.Max(next.stars, best.stars), best.finishedAt != "" || !next.isDone ? best.finishedAt : next.finishedAt);
        // With this its contest counts what was reached on its days.
        Write(db, next);
        if (isOver && present is null)
            db.Execute("DELETE FROM scores WHERE id = @id", new { next.id });
        else if (isOver)
            Write(db, present!);
        else if (next.stars < best.stars)
        {
            // Of all results the best stays.
            (next.stars, next.finishedAt) = (best.stars, best.finishedAt);
            Write(db, next);
        }
    }

    static void Write(Db inDb, StoredScore inScore)
    {
        if (inScore.id == 0)
            inDb.Insert("scores", inScore);
        else
            inDb.Update("scores", inScore);
    }

    public static void Reset(Call inCall, int inChapter)
    {
        inCall.Db.Execute("DELETE FROM scores WHERE pupilId = @pupil AND exerciseId IN (SELECT id FROM exercises WHERE chapterId = @inChapter)",
            new { pupil = inCall.Pupil.id, inChapter });
        Finishes.BeginAnew(inCall, inChapter);
    }

    sealed class StoredScore : Score
    {
        public int pupilId;
        public string finishedAt = "";
    }
}
