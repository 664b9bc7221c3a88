namespace Norvel.Backend.Play;

/// <summary>
/// A finished exercise is closed for a day, then it is open again, as when its chapter begins anew. Each time that it was open pays once:
/// what the best result is worth that was finished then. Several devices may bring one, late and in any order. So all of them are kept
/// with their times, and what follows from them is never stored, but found out each time.
/// </summary>
static class Finishes
{
    static readonly TimeSpan ClosedFor = TimeSpan.FromHours(24), Leeway = TimeSpan.FromMinutes(1), Week = TimeSpan.FromDays(7);

    public static void BeginAnew(Call inCall, int inChapter) => inCall.Db.Execute(
        "INSERT INTO rounds (pupilId, exerciseId, begunAt) SELECT @pupil, id, @now FROM exercises WHERE chapterId = @inChapter",
        new { pupil = inCall.Pupil.id, inChapter, now = Text(inCall.Time) });

    /// <summary>Which time the chapter is taken, from 1.</summary>
    public static int PresentRound(Call inCall, int inExercise) =>
        1 + inCall.Db.First<int>("SELECT count(*) FROM rounds WHERE pupilId = @id AND exerciseId = @inExercise", new { inCall.Pupil.id, inExercise });

    /// <summary>When the rounds after the first began, the present one last. What lies ahead was noted while the clock was wrong.</summary>
    public static List<string> Begun(Call inCall, int inExercise) => inCall.Db.Query<string>(
        "SELECT begunAt FROM rounds WHERE pupilId = @id AND exerciseId = @inExercise AND begunAt <= @now ORDER BY begunAt",
        new { inCall.Pupil.id, inExercise, now = Text(inCall.Time) });

    /// <returns>False when the result was known: its answer got lost.</returns>
    public static bool Note(Call inCall, Score inResult, int inRound, DateTime inEnd)
    {
        var (db, pupil, exercise, end) = (inCall.Db, inCall.Pupil.id, inResult.exerciseId, Text(inEnd));
        // What lies a few days ahead was finished while the clock was wrong: it counts as finished now. What lies further ahead may be
        // right, and the clock wrong now.
        db.Execute("UPDATE finishes SET finishedAt = @now WHERE pupilId = @pupil AND finishedAt BETWEEN @soon AND @nextWeek",
            new { pupil, now = Text(inCall.Time), soon = Text(inCall.Time + Leeway), nextWeek = Text(inCall.Time + Week) });
        var isNew = false;
        PayOnce(inCall, exercise, () => isNew = db.Execute("""
            INSERT OR IGNORE INTO finishes (pupilId, payment, exerciseId, round, finishedAt, stars, questions)
            VALUES (@pupil, @payment, @exercise, @inRound, @end, @stars, (SELECT count(*) FROM questions WHERE exerciseId = @exercise))
            """, new { pupil, inResult.payment, exercise, inRound, end, inResult.stars }) > 0);
        return isNew;
    }

    /// <summary>The exercise for which a gain was paid, as far as its result has come; else 0.</summary>
    public static int ExerciseOf(Call inCall, string inPayment) =>
        inCall.Db.First<int>("SELECT exerciseId FROM finishes WHERE pupilId = @id AND payment = @inPayment", new { inCall.Pupil.id, inPayment });

    /// <summary>
    /// Each device has paid for its own result, and all of that is booked. Of what belongs to one opening only the most stays: the news, a
    /// result or a gain, may change how much is too much, and the pupil's counts change by that.
    /// </summary>
    public static void PayOnce(Call inCall, int inExercise, Action inNews)
    {
        var before = Surplus(inCall, inExercise);
        inNews();
        var now = Surplus(inCall, inExercise);
        Counters.Gain(inCall, inCall.Pupil.id, before.donuts - now.donuts, before.cakes - now.cakes, before.coins - now.coins);
    }

    /// <summary>
    /// Notes the chapter as finished once all of it is done. When it has begun anew before all its results came, they never stand in the scores
    /// together: then all that was finished in that round counts.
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

    /// <summary>All results, by openings. On another device the exercise was open still when the first one had closed it.</summary>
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

    /// <summary>Exactly: an exam may begin anew in the second in which it ended.</summary>
    static string Text(DateTime inTime) => inTime.ToString("O", CultureInfo.InvariantCulture);

    sealed class Finished
    {
        public string finishedAt = "";
        public int round = 0, donuts = 0, cakes = 0, coins = 0;

        public DateTime Time => Clock.Time(finishedAt);
    }
}
