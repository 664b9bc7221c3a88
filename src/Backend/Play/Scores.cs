namespace Norvel.Backend.Play;

/// <summary>
/// One record per pupil and exercise: the best result, and whether it is open for another one (<see cref="Openings"/>). What was
/// reached with it the database writes down by itself: see Schema.sql.
/// </summary>
static class Scores
{
    public const int PointsPerStar = 10;
    const int LongestTime = 86_400, MostMistakes = 10_000;

    public static Dictionary<int, Score> OfChapter(Call inCall, int inChapter)
    {
        Openings.ForgetAhead(inCall);
        return inCall.Db.Query<Score>($"""
            SELECT *, stars * {PointsPerStar} AS score FROM scores
            WHERE pupilId = @pupil AND exerciseId IN (SELECT id FROM exercises WHERE chapterId = @inChapter)
            """, new { pupil = inCall.Pupil.id, inChapter }).ToDictionary(score => score.exerciseId, score => Reopen(inCall, score));
    }

    /// <returns>False when the device has paid for what had paid already: that is taken back, once. It may not have heard the first answer.</returns>
    public static bool Store(Call inCall, Score inSent)
    {
        var db = inCall.Db;
        var key = new { pupil = inCall.Pupil.id, exercise = inSent.exerciseId };
        var hasPaid = !inSent.canUpdate && inSent.payment != "";
        // What was finished counts also when an author has deleted it meanwhile.
        if (db.First<int>(hasPaid ? "SELECT @exercise BETWEEN 1 AND seq FROM sqlite_sequence WHERE name = 'exercises'" : "SELECT id FROM exercises WHERE id = @exercise", key) == 0)
            return true;
        Openings.ForgetAhead(inCall);
        var end = EndOf(inCall, inSent);
        var present = db.First<StoredScore>("SELECT * FROM scores WHERE pupilId = @pupil AND exerciseId = @exercise", key);
        // Another device has begun the exam anew since: there it counts for nothing.
        var endOfRound = Openings.EndOfRound(inCall, inSent, end);
        var isOver = endOfRound < DateTime.MaxValue;
        var stored = isOver ? null : present;
        if (inSent.canUpdate && (isOver || (stored is not null && !Reopen(inCall, stored).canUpdate)))
            return true;
        // One that comes again, for its answer got lost, has counted already, also when the exercise is open again by now.
        var isKnown = hasPaid && Counters.IsSettled(inCall, inSent);
        var counts = !isKnown && (inSent.canUpdate || Openings.Finish(inCall, key.exercise, end < endOfRound ? end : endOfRound.AddTicks(-1)));
        if (hasPaid && !isKnown)
            Counters.Settle(inCall, inSent, inIsVoid: !counts);
        var best = (stars: stored?.stars ?? 0, finishedAt: stored?.finishedAt ?? "");
        var own = (stars: Math.Clamp(inSent.stars, 0, Chapters.StarsPerExercise), finishedAt: Clock.Text(end));
        var next = !counts && !isOver ? stored : new()
        {
            id = present?.id ?? 0, pupilId = key.pupil, exerciseId = key.exercise,
            time = Math.Max(Math.Min(inSent.time, LongestTime), stored?.time ?? 0),
            stars = Math.Max(own.stars, best.stars), finishedAt = inSent.isDone && best.finishedAt == "" ? own.finishedAt : best.finishedAt,
            isDone = inSent.isDone || stored is { isDone: true }, canUpdate = inSent.canUpdate, initialStatus = inSent.initialStatus,
            totalMistakes = Math.Clamp(inSent.totalMistakes, 0, MostMistakes), attemptMistakes = Math.Clamp(inSent.attemptMistakes, 0, MostMistakes),
            attemptTime = Math.Clamp(inSent.attemptTime, 0, LongestTime),
        };
        if (next is null)
            return counts || !hasPaid;
        if (!next.canUpdate && !isKnown)
            next.nextTimeResetAt = Clock.Text(Openings.Next(inCall, key.exercise));
        if (!inSent.canUpdate)
            (next.stars, next.finishedAt) = own;
        // With this its contest counts what was reached on its days.
        Write(db, next);
        if (isOver && present is null)
            db.Execute("DELETE FROM scores WHERE id = @id", new { next.id });
        else if (isOver)
            Write(db, present!);
        else if (next.stars < best.stars)
        {
            // Of all results the best stays.
            (next.stars, next.finishedAt) = best;
            Write(db, next);
        }
        return counts || !hasPaid;
    }

    static void Write(Db inDb, StoredScore inScore)
    {
        if (inScore.id == 0)
            inDb.Insert("scores", inScore);
        else
            inDb.Update("scores", inScore);
    }

    /// <summary>Both are whole seconds. It was rather later than earlier: what belongs to a new exam must not count for the old one.</summary>
    static DateTime EndOf(Call inCall, Score inSent) => inCall.Before(inSent.endedAt == 0 ? 0 : inCall.Form.Decimal("sentAt", 0) - inSent.endedAt - 1);

    public static void Reset(Call inCall, int inChapter)
    {
        inCall.Db.Execute("DELETE FROM scores WHERE pupilId = @pupil AND exerciseId IN (SELECT id FROM exercises WHERE chapterId = @inChapter)",
            new { pupil = inCall.Pupil.id, inChapter });
        Openings.BeginAnew(inCall, inChapter);
    }

    static Score Reopen(Call inCall, Score inScore)
    {
        if (!inScore.canUpdate && string.CompareOrdinal(inScore.nextTimeResetAt, inCall.Now) <= 0)
        {
            inScore.canUpdate = true;
            // Counted on from earlier ones, a missed star could never be won back.
            inScore.totalMistakes = 0;
            inScore.nextTimeResetAt = "";
        }
        return inScore;
    }

    sealed class StoredScore : Score
    {
        public int pupilId;
        public string finishedAt = "";
    }
}
