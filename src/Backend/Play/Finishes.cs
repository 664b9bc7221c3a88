namespace Norvel.Backend.Play;

/// <summary>
/// The history of finished exercises. A finished exercise is closed for a day and then opens again; it also opens when the pupil restarts
/// its chapter. For each time that it was open, only the best result is paid. Several devices may send results late and in any order, so
/// every result is stored with its time, and everything else is computed from them when needed. Only the stars in competitions are also stored
/// ("contestStars").
/// </summary>
static class Finishes
{
    /// <summary>Limits of a common back-end, which no child reaches by playing: the results of a day, and the results and restarts that are read around a new one.</summary>
    const int MostADay = 1000, MostAround = 50;
    static readonly TimeSpan ClosedFor = TimeSpan.FromHours(24), Leeway = TimeSpan.FromMinutes(1), Week = TimeSpan.FromDays(7);

    static int Around(Call inCall) => inCall.Site.IsShared ? MostAround : int.MaxValue;

    public static void BeginAnew(Call inCall, int inChapter) => inCall.Db.Execute(
        "INSERT INTO rounds (pupilId, exerciseId, begunAt) SELECT @pupil, id, @now FROM exercises WHERE chapterId = @inChapter",
        new { pupil = inCall.Pupil.id, inChapter, now = Text(inCall.Time) });

    /// <summary>The chapter's current round, from 1. Each restart by the pupil begins another one.</summary>
    public static int PresentRound(Call inCall, int inExercise) =>
        1 + inCall.Db.First<int>("SELECT count(*) FROM rounds WHERE pupilId = @id AND exerciseId = @inExercise", new { inCall.Pupil.id, inExercise });

    /// <summary>The start times of the latest rounds after the first, latest first. A time in the future was stored while the clock was wrong, and is left out.</summary>
    public static List<string> Begun(Call inCall, int inExercise) => inCall.Db.Query<string>(
        $"SELECT begunAt FROM rounds WHERE pupilId = @id AND exerciseId = @inExercise AND begunAt <= @now ORDER BY begunAt DESC LIMIT {Around(inCall)}",
        new { inCall.Pupil.id, inExercise, now = Text(inCall.Time) });

    /// <summary>
    /// Called before the pupil restarts a chapter. Stores a result for each exercise that was only read, because these have none yet: without it,
    /// the restart would lower the number of questions that the pupil has ever done, and lock avatars again.
    /// </summary>
    public static void StoreReadExercises(Call inCall, int inChapter) => inCall.Db.Execute("""
        INSERT OR IGNORE INTO finishes (pupilId, payment, exerciseId, round, finishedAt, stars, questions)
        SELECT pupilId, 'read ' || exerciseId, exerciseId,
            (SELECT count(*) + 1 FROM rounds WHERE rounds.pupilId = scores.pupilId AND rounds.exerciseId = scores.exerciseId), @now, 0,
            (SELECT count(*) FROM questions WHERE questions.exerciseId = scores.exerciseId)
        FROM scores WHERE pupilId = @pupil AND isDone AND exerciseId IN (SELECT id FROM exercises WHERE chapterId = @inChapter)
            AND exerciseId NOT IN (SELECT exerciseId FROM finishes WHERE pupilId = @pupil)
        """, new { pupil = inCall.Pupil.id, inChapter, now = Text(inCall.Time) });

    /// <returns>
    /// False when this result was stored before: the response got lost, and the device has sent it again. Also false when a common back-end already
    /// has too many results of that day, and among them one of the same exercise with as many stars.
    /// </returns>
    public static bool Store(Call inCall, Score inResult, int inRound, DateTime inEnd)
    {
        var (db, pupil, exercise, end) = (inCall.Db, inCall.Pupil.id, inResult.exerciseId, Text(inEnd));
        // A result up to a week in the future was finished while the clock was wrong: it counts as finished now. One further in the future may
        // be right, and the clock wrong now.
        db.Execute("UPDATE finishes SET finishedAt = @now WHERE pupilId = @pupil AND finishedAt BETWEEN @soon AND @nextWeek",
            new { pupil, now = Text(inCall.Time), soon = Text(inCall.Time + Leeway), nextWeek = Text(inCall.Time + Week) });
        // A caller with a copied access token may have sent invented results. They must not displace the real ones.
        if (inCall.Site.IsShared && db.First<bool>("""
            SELECT count(*) >= @MostADay AND max(iif(exerciseId = @exercise, stars, -1)) >= @stars
            FROM finishes WHERE pupilId = @pupil AND finishedAt BETWEEN @day AND @day || 'Z'
            """, new { pupil, exercise, inResult.stars, day = end[..10], MostADay }))
            return false;
        var isNew = false;
        PayOnce(inCall, exercise, inRound, inEnd, () => isNew = db.Execute("""
            INSERT OR IGNORE INTO finishes (pupilId, payment, exerciseId, round, finishedAt, stars, questions)
            VALUES (@pupil, @payment, @exercise, @inRound, @end, @stars, (SELECT count(*) FROM questions WHERE exerciseId = @exercise))
            """, new { pupil, inResult.payment, exercise, inRound, end, inResult.stars }) > 0);
        return isNew;
    }

    /// <summary>Stores a gain. If the result for which it was paid hasn't arrived yet, the counters are corrected when it arrives.</summary>
    public static void Pay(Call inCall, string inPayment, Action inNews)
    {
        if (inCall.Db.First<Finished>("SELECT * FROM finishes WHERE pupilId = @id AND payment = @inPayment", new { inCall.Pupil.id, inPayment }) is { } result)
            PayOnce(inCall, result.exerciseId, result.round, result.Time, inNews);
        else
            inNews();
    }

    /// <summary>
    /// Each device gives the pupil a gain for its own result, and the pupil's counters include all of these gains. But for each time that the
    /// exercise was open, only the highest gain may stay. So this computes the surplus before and after the new result or gain, and corrects the
    /// counters by the difference.
    /// </summary>
    static void PayOnce(Call inCall, int inExercise, int inRound, DateTime inEnd, Action inNews)
    {
        var before = Surplus(Around(inCall, inExercise, inRound, inEnd));
        inNews();
        var now = Surplus(Around(inCall, inExercise, inRound, inEnd));
        Counters.Gain(inCall, inCall.Pupil.id, before.donuts - now.donuts, before.cakes - now.cakes, before.coins - now.coins);
    }

    /// <summary>
    /// Marks the chapter as finished once all its exercises are done. If the pupil has restarted it before all results arrived, the scores
    /// never contain all of them at once: then the exercises finished in that round count.
    /// </summary>
    public static void CountChapter(Call inCall, int inExercise, int inRound) => inCall.Db.Execute("""
        INSERT OR IGNORE INTO finishedChapters (pupilId, chapterId) SELECT @id, chapterId FROM exercises AS one WHERE id = @inExercise AND (
            NOT EXISTS (SELECT 1 FROM playable WHERE chapterId = one.chapterId AND NOT EXISTS (SELECT 1 FROM scores WHERE pupilId = @id AND exerciseId = playable.id AND isDone))
            OR NOT EXISTS (SELECT 1 FROM playable WHERE chapterId = one.chapterId AND NOT EXISTS (SELECT 1 FROM finishes WHERE pupilId = @id AND exerciseId = playable.id AND round = @inRound)))
        """, new { inCall.Pupil.id, inExercise, inRound });

    static (int donuts, int cakes, int coins) Surplus(List<List<Finished>> inOpenings)
    {
        int Of(Func<Finished, int> inKind) => inOpenings.Sum(opening => opening.Sum(inKind) - opening.Max(inKind));
        return (Of(finished => finished.donuts), Of(finished => finished.cakes), Of(finished => finished.coins));
    }

    /// <returns>When the exercise opens again; null while it is open.</returns>
    public static DateTime? ClosedUntil(Call inCall, int inExercise)
    {
        var last = Around(inCall, inExercise, PresentRound(inCall, inExercise), inCall.Time).FindLast(opening => opening[0].Time < inCall.Time + Leeway);
        return last?[0].Time + ClosedFor is { } next && next > inCall.Time ? next : null;
    }

    /// <summary>
    /// The results of one round around the given time, grouped by the time that the exercise was open. Such a group has several results when another
    /// device didn't know yet that the exercise was closed. A group always ends before a day without a result, so nothing beyond such a day is read.
    /// </summary>
    static List<List<Finished>> Around(Call inCall, int inExercise, int inRound, DateTime inTime)
    {
        List<List<Finished>> openings = [];
        foreach (var finished in Near("< @time ORDER BY finishedAt DESC").Reverse().Concat(Near(">= @time ORDER BY finishedAt")))
            if (openings is [.., var last] && finished.Time < last[0].Time + ClosedFor)
                last.Add(finished);
            else
                openings.Add([finished]);
        return openings;

        IEnumerable<Finished> Near(string inSide)
        {
            var neighbour = inTime;
            foreach (var finished in inCall.Db.Query<Finished>($"""
                SELECT finishes.*, donuts, cakes, coins FROM finishes LEFT JOIN reports ON reports.pupilId = finishes.pupilId AND number = payment
                WHERE finishes.pupilId = @id AND exerciseId = @inExercise AND round = @inRound AND finishedAt {inSide} LIMIT {Around(inCall)}
                """, new { inCall.Pupil.id, inExercise, inRound, time = Text(inTime) }))
            {
                if ((finished.Time - neighbour).Duration() >= ClosedFor)
                    break;
                neighbour = finished.Time;
                yield return finished;
            }
        }
    }

    /// <summary>Includes fractions of a second: an exam may restart in the same second in which it ended.</summary>
    static string Text(DateTime inTime) => inTime.ToString("O", CultureInfo.InvariantCulture);

    sealed class Finished
    {
        public string finishedAt = "";
        public int exerciseId = 0, round = 0, donuts = 0, cakes = 0, coins = 0;

        public DateTime Time => Clock.Time(finishedAt);
    }
}
