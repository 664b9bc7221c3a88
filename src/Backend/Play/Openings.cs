namespace Norvel.Backend.Play;

/// <summary>
/// A finished exercise is closed for a day, then it is open again, and each time that it is open it pays once. This goes by the
/// times at which it was finished, and all of them are kept: in which order the back-end hears of them makes no difference.
/// </summary>
static class Openings
{
    public static readonly TimeSpan ClosedFor = TimeSpan.FromHours(24), Leeway = TimeSpan.FromMinutes(1);

    /// <returns>
    /// Whether it pays: the exercise was open once more than was known. Which of the results of one opening has paid, nobody asks
    /// later: it is the first that was heard of, and a child was told so.
    /// </returns>
    public static bool Finish(Call inCall, int inExercise, DateTime inEnd)
    {
        var known = Closings(inCall, inExercise).Count;
        inCall.Db.Execute("INSERT OR IGNORE INTO payments (pupilId, number, isVoid) VALUES (@id, @number, 0)",
            new { inCall.Pupil.id, number = NameOf(inExercise) + Clock.Text(inEnd) });
        return Closings(inCall, inExercise).Count > known;
    }

    /// <summary>When the exercise opens again, or has opened, that was finished.</summary>
    public static DateTime Next(Call inCall, int inExercise) => Closings(inCall, inExercise)[^1] + ClosedFor;

    /// <summary>The chapter begins anew.</summary>
    public static void Forget(Call inCall, int inChapter) => inCall.Db.Execute("""
        DELETE FROM payments WHERE pupilId = @pupil AND EXISTS (SELECT 1 FROM exercises WHERE chapterId = @inChapter AND number LIKE 'exercise ' || id || ' %')
        """, new { pupil = inCall.Pupil.id, inChapter });

    /// <summary>The times that closed it. On another device it may have been open still: whatever was finished there within the day closed nothing.</summary>
    static List<DateTime> Closings(Call inCall, int inExercise)
    {
        List<DateTime> closings = [];
        // What lies ahead was finished while the clock was wrong.
        foreach (var number in inCall.Db.Query<string>("SELECT number FROM payments WHERE pupilId = @id AND number BETWEEN @name AND @name || @soon ORDER BY number",
            new { inCall.Pupil.id, name = NameOf(inExercise), soon = Clock.Text(inCall.Time + Leeway) }))
            if (Clock.Time(number[NameOf(inExercise).Length..]) is var end && (closings.Count == 0 || end >= closings[^1] + ClosedFor))
                closings.Add(end);
        return closings;
    }

    /// <summary>They stand among the payments, each under a number made of the exercise and the time.</summary>
    static string NameOf(int inExercise) => $"exercise {inExercise} ";
}
