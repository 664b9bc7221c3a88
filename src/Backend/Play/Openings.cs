namespace Norvel.Backend.Play;

/// <summary>
/// A finished exercise is closed for a day, then it is open again, as when its chapter begins anew, and each time that it is open it
/// pays once. This goes by the times at which that was, and all of them are kept: in which order the back-end hears of results makes
/// no difference.
/// </summary>
static class Openings
{
    /// <summary>They stand among the payments, each under a number made of the exercise and the time.</summary>
    const string Mark = "exercise ";
    static readonly TimeSpan ClosedFor = TimeSpan.FromHours(24), Leeway = TimeSpan.FromMinutes(1);

    /// <returns>
    /// Whether it pays: the exercise was open once more than was known. Which of the results of one opening has paid, nobody asks
    /// later: it is the first that was heard of, and a child was told so.
    /// </returns>
    public static bool Finish(Call inCall, int inExercise, DateTime inEnd)
    {
        var values = new { inCall.Pupil.id, inExercise, name = NameOf(inExercise), number = NameOf(inExercise) + Text(inEnd) };
        // Earlier versions noted only when it opens again, and of a deleted one only that it has paid.
        inCall.Db.Execute("""
            INSERT INTO payments (pupilId, number, isVoid) SELECT pupilId, @name || strftime('%Y-%m-%dT%H:%M:%SZ', nextTimeResetAt, '-1 day'), 0 FROM scores
                WHERE pupilId = @id AND exerciseId = @inExercise AND nextTimeResetAt <> ''
                AND NOT EXISTS (SELECT 1 FROM payments WHERE pupilId = @id AND number BETWEEN @name AND @name || 'Z');
            UPDATE OR IGNORE payments SET number = @number WHERE pupilId = @id AND number = trim(@name)
            """, values);
        var known = Closings(inCall, inExercise).Count;
        inCall.Db.Execute("INSERT OR IGNORE INTO payments (pupilId, number, isVoid) VALUES (@id, @number, 0)", values);
        return Closings(inCall, inExercise).Count > known;
    }

    /// <summary>When the exercise opens again, or has opened, that was finished.</summary>
    public static DateTime Next(Call inCall, int inExercise) => Closings(inCall, inExercise)[^1] + ClosedFor;

    public static void BeginAnew(Call inCall, int inChapter) => inCall.Db.Execute(
        $"INSERT INTO payments (pupilId, number, isVoid) SELECT @pupil, '{Mark}' || id || ' ' || @now, 1 FROM exercises WHERE chapterId = @inChapter",
        new { pupil = inCall.Pupil.id, inChapter, now = Text(inCall.Time) });

    /// <summary>Which time its chapter is taken, from 1.</summary>
    public static int RoundOf(Call inCall, int inExercise) => Beginnings(inCall, inExercise).Count + 1;

    /// <returns>When the exercise began anew after a result; the last of all days while it hasn't.</returns>
    public static DateTime EndOfRound(Call inCall, Score inResult, DateTime inEnd)
    {
        var beginnings = Beginnings(inCall, inResult.exerciseId);
        // A device that was left lying plays on in its old round. Earlier ones don't say in which they are.
        var next = inResult.round > 0 ? inResult.round - 1 : beginnings.FindIndex(time => time > inEnd && time <= inCall.Time);
        return beginnings.Count > next && next >= 0 ? beginnings[next] : DateTime.MaxValue;
    }

    static List<DateTime> Beginnings(Call inCall, int inExercise) => Notes(inCall, inExercise).FindAll(note => note.isVoid).ConvertAll(note => note.Time);

    /// <summary>What lies ahead was done while the clock was wrong. It closes nothing, nor does it when its day comes.</summary>
    public static void ForgetAhead(Call inCall) => inCall.Db.Execute($"""
        DELETE FROM payments WHERE pupilId = @id AND NOT isVoid AND number GLOB '{Mark}* *' AND substr(number, {Mark.Length + 1} + instr(substr(number, {Mark.Length + 1}), ' ')) > @soon;
        UPDATE scores SET canUpdate = 1, totalMistakes = 0, nextTimeResetAt = '' WHERE pupilId = @id AND nextTimeResetAt > @next
        """, new { inCall.Pupil.id, soon = Text(inCall.Time + Leeway), next = Clock.Text(inCall.Time + Leeway + ClosedFor) });

    /// <summary>The times that closed it. On another device it may have been open still: whatever was finished there within the day closed nothing.</summary>
    static List<DateTime> Closings(Call inCall, int inExercise)
    {
        List<DateTime> closings = [];
        var next = DateTime.MinValue;
        foreach (var note in Notes(inCall, inExercise))
            if (note.isVoid)
                next = note.Time;
            else if (note.Time >= next)
            {
                closings.Add(note.Time);
                next = note.Time + ClosedFor;
            }
        return closings;
    }

    static List<Note> Notes(Call inCall, int inExercise) => inCall.Db.Query<Note>(
        "SELECT number, isVoid FROM payments WHERE pupilId = @id AND number BETWEEN @name AND @name || 'Z' ORDER BY number", new { inCall.Pupil.id, name = NameOf(inExercise) });

    static string NameOf(int inExercise) => $"{Mark}{inExercise} ";

    /// <summary>Exactly: an exam may begin anew in the second in which it ended.</summary>
    static string Text(DateTime inTime) => inTime.ToString("O", CultureInfo.InvariantCulture);

    sealed class Note
    {
        public string number = "";
        /// <summary>It wasn't finished then, but began anew.</summary>
        public bool isVoid = false;

        public DateTime Time => Clock.Time(number[(number.LastIndexOf(' ') + 1)..]);
    }
}
