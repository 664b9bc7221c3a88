namespace Norvel.Backend.Play;

/// <summary>
/// One record per pupil and exercise. A finished exercise is closed for a day, then it can be played for stars again. What was
/// reached with it the database writes down by itself: see Schema.sql.
/// </summary>
static class Scores
{
    public const int PointsPerStar = 10;
    const int LongestTime = 86_400, MostMistakes = 10_000;
    static readonly TimeSpan ClosedFor = TimeSpan.FromHours(24), Leeway = TimeSpan.FromMinutes(1);

    public static Dictionary<int, Score> OfChapter(Call inCall, int inChapter) => inCall.Db.Query<Score>($"""
        SELECT *, stars * {PointsPerStar} AS score FROM scores
        WHERE pupilId = @pupil AND exerciseId IN (SELECT id FROM exercises WHERE chapterId = @inChapter)
        """, new { pupil = inCall.Pupil.id, inChapter }).ToDictionary(score => score.exerciseId, score => Reopen(inCall, score));

    /// <returns>False when the device has paid for what was finished already: that is taken back, once. It may not have heard the first answer.</returns>
    public static bool Store(Call inCall, Score inSent)
    {
        var db = inCall.Db;
        var key = new { pupil = inCall.Pupil.id, exercise = inSent.exerciseId };
        var isGone = db.First<int>("SELECT id FROM exercises WHERE id = @exercise", key) == 0;
        var hasPaid = !inSent.canUpdate && inSent.payment != "";
        var stored = db.First<StoredScore>("SELECT * FROM scores WHERE pupilId = @pupil AND exerciseId = @exercise", key);
        var isClosed = (stored is not null && !Reopen(inCall, stored).canUpdate)
            // What an author has deleted meanwhile closes as well, by a payment under the number of the exercise.
            || (isGone && hasPaid && !Counters.Settle(inCall, new() { payment = $"exercise {key.exercise}" }, inIsVoid: false));
        // One that comes again, for its answer got lost, has counted already, also when the exercise is open again by now.
        var isKnown = hasPaid && !Counters.Settle(inCall, inSent, isClosed);
        var stars = Math.Clamp(inSent.stars, 0, Chapters.StarsPerExercise);
        // Of two devices the better result stays. A contest counts it when it was finished on one of its days.
        if (isClosed && !inSent.canUpdate)
            db.Execute("UPDATE scores SET stars = @stars, finishedAt = @end WHERE pupilId = @pupil AND exerciseId = @exercise AND stars < @stars",
                new { key.pupil, key.exercise, stars, end = Clock.Text(EndOf(inCall, inSent)) });
        if (isKnown || isClosed)
            return !hasPaid;
        if (isGone)
            return true;
        var next = new StoredScore
        {
            id = stored?.id ?? 0, pupilId = key.pupil, exerciseId = key.exercise,
            time = Math.Max(Math.Min(inSent.time, LongestTime), stored?.time ?? 0),
            stars = Math.Max(stars, stored?.stars ?? 0),
            isDone = inSent.isDone || stored is { isDone: true }, canUpdate = inSent.canUpdate, initialStatus = inSent.initialStatus,
            totalMistakes = Math.Clamp(inSent.totalMistakes, 0, MostMistakes), attemptMistakes = Math.Clamp(inSent.attemptMistakes, 0, MostMistakes),
            attemptTime = Math.Clamp(inSent.attemptTime, 0, LongestTime),
            nextTimeResetAt = inSent.canUpdate ? "" : Clock.Text(inCall.Time + ClosedFor),
            finishedAt = inSent.isDone && (!inSent.canUpdate || stored is null || stored.finishedAt == "") ? Clock.Text(EndOf(inCall, inSent)) : stored?.finishedAt ?? "",
        };
        if (stored is null)
            db.Insert("scores", next);
        else
            db.Update("scores", next);
        return true;
    }

    static DateTime EndOf(Call inCall, Score inSent) => inCall.Before(inSent.endedAt == 0 ? 0 : inCall.Form.Decimal("sentAt", 0) - inSent.endedAt);

    public static void Reset(Call inCall, int inChapter) => inCall.Db.Execute(
        "DELETE FROM scores WHERE pupilId = @pupil AND exerciseId IN (SELECT id FROM exercises WHERE chapterId = @inChapter)",
        new { pupil = inCall.Pupil.id, inChapter });

    static Score Reopen(Call inCall, Score inScore)
    {
        if (!inScore.canUpdate && (string.CompareOrdinal(inScore.nextTimeResetAt, inCall.Now) <= 0
            // It was played while the clock was wrong.
            || string.CompareOrdinal(inScore.nextTimeResetAt, Clock.Text(inCall.Time + ClosedFor + Leeway)) > 0))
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
