namespace Norvel.Backend.Play;

/// <summary>
/// The history of finished exercises. A finished exercise is closed for a day and then opens again; it also opens when the pupil restarts
/// its chapter. For each time that it was open, only the best result is paid. Several devices may send results late and in any order, so
/// every result is stored with its time, and everything else is computed from them when needed. Only the stars in competitions are also stored
/// ("contestStars").
/// </summary>
static class Finishes
{
    static readonly TimeSpan ClosedFor = TimeSpan.FromHours(24), Leeway = TimeSpan.FromMinutes(1), Week = TimeSpan.FromDays(7);

    public static void BeginAnew(Call inCall, int inChapter) => inCall.Db.Execute(
        "INSERT INTO rounds (pupilId, exerciseId, begunAt) SELECT @pupil, id, @now FROM exercises WHERE chapterId = @inChapter",
        new { pupil = inCall.Pupil.id, inChapter, now = Text(inCall.Time) });

    /// <summary>The chapter's current round, from 1. Each restart by the pupil begins another one.</summary>
    public static int PresentRound(Call inCall, int inExercise) =>
        1 + inCall.Db.First<int>("SELECT count(*) FROM rounds WHERE pupilId = @id AND exerciseId = @inExercise", new { inCall.Pupil.id, inExercise });

    /// <summary>The start times of all rounds after the first, in order. A time in the future was stored while the clock was wrong, and is left out.</summary>
    public static List<string> Begun(Call inCall, int inExercise) => inCall.Db.Query<string>(
        "SELECT begunAt FROM rounds WHERE pupilId = @id AND exerciseId = @inExercise AND begunAt <= @now ORDER BY begunAt",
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

    /// <returns>False when this result was stored before: the response got lost, and the device has sent it again.</returns>
    public static bool Store(Call inCall, Score inResult, int inRound, DateTime inEnd)
    {
        var (db, pupil, exercise, end) = (inCall.Db, inCall.Pupil.id, inResult.exerciseId, Text(inEnd));
        // A result up to a week in the future was finished while the clock was wrong: it counts as finished now. One further in the future may
        // be right, and the clock wrong now.
        db.Execute("UPDATE finishes SET finishedAt = @now WHERE pupilId = @pupil AND finishedAt BETWEEN @soon AND @nextWeek",
            new { pupil, now = Text(inCall.Time), soon = Text(inCall.Time + Leeway), nextWeek = Text(inCall.Time + Week) });
        var isNew = false;
        PayOnce(inCall, exercise, () => isNew = db.Execute("""
            INSERT OR IGNORE INTO finishes (pupilId, payment, exerciseId, round, finishedAt, stars, questions)
            VALUES (@pupil, @payment, @exercise, @inRound, @end, @stars, (SELECT count(*) FROM questions WHERE exerciseId = @exercise))
            """, new { pupil, inResult.payment, exercise, inRound, end, inResult.stars }) > 0);
        return isNew;
    }

    /// <summary>The exercise for whose result a gain was paid; 0 when that result hasn't arrived yet.</summary>
    public static int ExerciseOf(Call inCall, string inPayment) =>
        inCall.Db.First<int>("SELECT exerciseId FROM finishes WHERE pupilId = @id AND payment = @inPayment", new { inCall.Pupil.id, inPayment });

    /// <summary>
    /// Each device gives the pupil a gain for its own result, and the pupil's counters include all of these gains. But for each time that the
    /// exercise was open, only the highest gain may stay. So this computes the surplus before and after the new result or gain, and corrects the
    /// counters by the difference.
    /// </summary>
    public static void PayOnce(Call inCall, int inExercise, Action inNews)
    {
        var before = Surplus(inCall, inExercise);
        inNews();
        var now = Surplus(inCall, inExercise);
        Counters.Gain(inCall, inCall.Pupil.id, before.donuts - now.donuts, before.cakes - now.cakes, before.coins - now.coins);
    }

    /// <summary>
    /// Marks the chapter as finished once all its exercises are done. If the pupil has restarted it before all results arrived, the scores
    /// never contain all of them at once: then the exercises finished in that round count.
    /// </summary>
    public static void CountChapter(Call inCall, int inExercise, int inRound) => inCall.Db.Execute("""
        INSERT OR IGNORE INTO finishedChapters (pupilId, chapterId) SELECT @id, chapterId FROM exercises AS one WHERE id = @inExercise AND (
            NOT EXISTS (SELECT 1 FROM playable WHERE chapterId = one.chapterId AND id NOT IN (SELECT exerciseId FROM scores WHERE pupilId = @id AND isDone))
            OR NOT EXISTS (SELECT 1 FROM playable WHERE chapterId = one.chapterId AND id NOT IN (SELECT exerciseId FROM finishes WHERE pupilId = @id AND round = @inRound)))
        """, new { inCall.Pupil.id, inExercise, inRound });

    static (int donuts, int cakes, int coins) Surplus(Call inCall, int inExercise)
    {
        var openings = All(inCall, inExercise);
        int Of(Func<Finished, int> inKind) => openings.Sum(opening => opening.Sum(inKind) - opening.Max(inKind));
        return (Of(finished => finished.donuts), Of(finished => finished.cakes), Of(finished => finished.coins));
    }

    /// <returns>When the exercise opens again; null while it is open.</returns>
    public static DateTime? ClosedUntil(Call inCall, int inExercise)
    {
        var round = PresentRound(inCall, inExercise);
        var last = All(inCall, inExercise).FindLast(opening => opening[0].round == round && opening[0].Time < inCall.Time + Leeway);
        return last?[0].Time + ClosedFor is { } next && next > inCall.Time ? next : null;
    }

    /// <summary>
    /// All results, grouped by the time that the exercise was open. Such a group has several results when another device didn't know yet
    /// that the exercise was closed.
    /// </summary>
    static List<List<Finished>> All(Call inCall, int inExercise)
    {
        List<List<Finished>> openings = [];
        foreach (var finished in inCall.Db.Query<Finished>("""
            SELECT round, finishedAt, donuts, cakes, coins FROM finishes LEFT JOIN reports ON reports.pupilId = finishes.pupilId AND number = payment
            WHERE finishes.pupilId = @id AND exerciseId = @inExercise ORDER BY round, finishedAt
            """, new { inCall.Pupil.id, inExercise }))
            if (openings is [.., var last] && last[0].round == finished.round && finished.Time < last[0].Time + ClosedFor)
                last.Add(finished);
            else
                openings.Add([finished]);
        return openings;
    }

    /// <summary>Includes fractions of a second: an exam may restart in the same second in which it ended.</summary>
    static string Text(DateTime inTime) => inTime.ToString("O", CultureInfo.InvariantCulture);

    sealed class Finished
    {
        public string finishedAt = "";
        public int round = 0, donuts = 0, cakes = 0, coins = 0;

        public DateTime Time => Clock.Time(finishedAt);
    }
}
