namespace Norvel.Backend.Play;

/// <summary>
/// A pupil's cakes, coins, donuts and times. Gains arrive as differences, spending only as a lower count in a pet upload;
/// booking both as they come would count gains twice. So each treat has a count and what the device has shown "ahead" of it.
/// </summary>
static class Counters
{
    static readonly string[] Treats = ["donuts", "cakes", "coins"];

    public static Achievements Read(Db inDb, int inPupil)
    {
        var achievements = inDb.First<Achievements>("""
            SELECT counters.*, pupilId AS id, ifnull((SELECT level FROM pets WHERE pets.pupilId = counters.pupilId), 1) AS tumboLevel,
                (SELECT total(stars) FROM scores WHERE scores.pupilId = counters.pupilId) AS stars,
                (SELECT count(*) FROM scores WHERE scores.pupilId = counters.pupilId AND isDone) AS totalExercises,
                (SELECT count(*) FROM scores JOIN questions USING (exerciseId) WHERE scores.pupilId = counters.pupilId AND isDone) AS totalQuestions
            FROM counters WHERE pupilId = @inPupil
            """, new { inPupil });
        return achievements ?? throw new InvalidOperationException($"Pupil {inPupil} has no counters");
    }

    /// <summary>An answer that takes the place of the device's own record: both sides start their running sums again.</summary>
    public static Achievements Replace(Call inCall, int inPupil, string inReport = "")
    {
        inCall.Db.Execute("""
            UPDATE counters SET donutsAhead = 0, cakesAhead = 0, coinsAhead = 0, reportedTime = 0, lastReport = @inReport WHERE pupilId = @inPupil
            """, new { inPupil, inReport });
        return Read(inCall.Db, inPupil);
    }

    /// <summary>The frequent report: gains since the last one, and the time as a running sum.</summary>
    public static Achievements Report(Call inCall, int inPupil)
    {
        var (form, gains) = (inCall.Form, NewGains(inCall, inPupil));
        inCall.Db.Execute("""
            UPDATE counters SET donuts = donuts + @donuts, donutsAhead = max(0, donutsAhead - @donuts), cakes = cakes + @cakes,
                cakesAhead = max(0, cakesAhead - @cakes), coins = coins + @coins, coinsAhead = max(0, coinsAhead - @coins)
            WHERE pupilId = @inPupil
            """, new { inPupil, gains.donuts, gains.cakes, gains.coins });
        inCall.Db.Execute("""
            UPDATE counters SET totalTime = totalTime + max(0, ifnull(@sum, reportedTime) - reportedTime),
                reportedTime = ifnull(@sum, reportedTime), lastReport = ''
            WHERE pupilId = @inPupil
            """, new { inPupil, sum = form.Has("timeIncrement") ? Amount(form, "timeIncrement") : (int?)null });
        KeepBest(inCall, inPupil, "bestExerciseCombo", "bestQuestionCombo");
        return Read(inCall.Db, inPupil);
    }

    /// <summary>What a device gathered while it could not report. The same form twice in a row counts once.</summary>
    public static Achievements ReportPending(Call inCall, int inPupil)
    {
        var form = inCall.Form;
        if (inCall.Db.First<string>("SELECT lastReport FROM counters WHERE pupilId = @inPupil", new { inPupil }) != form.Raw)
        {
            var gains = NewGains(inCall, inPupil);
            Gain(inCall, inPupil, gains.donuts, gains.cakes, gains.coins);
            inCall.Db.Execute("UPDATE counters SET totalTime = totalTime + @addedTime WHERE pupilId = @inPupil", new { inPupil, gains.addedTime });
            KeepBest(inCall, inPupil, "exercisesCombo", "questionsCombo");
        }
        return Replace(inCall, inPupil, form.Raw);
    }

    /// <summary>
    /// What the form brings for the first time. A device that got no answer repeats its report under the same number, perhaps
    /// with more in it: what came under that number before doesn't count again.
    /// </summary>
    static Gains NewGains(Call inCall, int inPupil)
    {
        var form = inCall.Form;
        var sent = new Gains(Amount(form, "donuts"), Amount(form, "cakes"), Amount(form, "coins"), Amount(form, "addedTime"));
        var number = form.Text("report", "");
        if (number == "" || sent == new Gains())
            return sent;
        var known = inCall.Db.First<Gains>("SELECT donuts, cakes, coins, addedTime FROM reports WHERE pupilId = @inPupil AND number = @number", new { inPupil, number }) ?? new();
        var news = new Gains(Math.Max(0, sent.donuts - known.donuts), Math.Max(0, sent.cakes - known.cakes),
            Math.Max(0, sent.coins - known.coins), Math.Max(0, sent.addedTime - known.addedTime));
        inCall.Db.Execute("""
            INSERT INTO reports (pupilId, number, donuts, cakes, coins, addedTime) VALUES (@inPupil, @number, @donuts, @cakes, @coins, @addedTime)
            ON CONFLICT DO UPDATE SET donuts = donuts + excluded.donuts, cakes = cakes + excluded.cakes, coins = coins + excluded.coins,
                addedTime = addedTime + excluded.addedTime
            """, new { inPupil, number, news.donuts, news.cakes, news.coins, news.addedTime });
        return news;
    }

    sealed record Gains(int donuts, int cakes, int coins, int addedTime)
    {
        public Gains() : this(0, 0, 0, 0) { }
    }

    public static void Gain(Call inCall, int inPupil, int inDonuts, int inCakes, int inCoins) => inCall.Db.Execute(
        "UPDATE counters SET donuts = donuts + @inDonuts, cakes = cakes + @inCakes, coins = coins + @inCoins WHERE pupilId = @inPupil",
        new { inPupil, inDonuts, inCakes, inCoins });

    /// <summary>Takes over what the pet's screen shows: less than known was spent, more is ahead of the reports.</summary>
    public static void Show(Call inCall, int inPupil)
    {
        foreach (var treat in Treats.Where(inCall.Form.Has))
            inCall.Db.Execute($"""
                UPDATE counters SET
                    {treat} = iif(@shown < {treat} + {treat}Ahead, max(0, {treat} - ({treat} + {treat}Ahead - @shown)), {treat}),
                    {treat}Ahead = iif(@shown < {treat} + {treat}Ahead, {treat}Ahead, @shown - {treat})
                WHERE pupilId = @inPupil
                """, new { inPupil, shown = Amount(inCall.Form, treat) });
    }

    static void KeepBest(Call inCall, int inPupil, string inExerciseCombo, string inQuestionCombo) => inCall.Db.Execute("""
        UPDATE counters SET longestSessionTime = max(longestSessionTime, @session), finishedChapters = max(finishedChapters, @chapters),
            bestExerciseCombo = max(bestExerciseCombo, @exercises), bestQuestionCombo = max(bestQuestionCombo, @questions)
        WHERE pupilId = @inPupil
        """, new
    {
        inPupil, session = Amount(inCall.Form, "longestSessionTime"), chapters = Amount(inCall.Form, "finishedChapters"),
        exercises = Amount(inCall.Form, inExerciseCombo), questions = Amount(inCall.Form, inQuestionCombo),
    });

    public static int Amount(Form inForm, string inKey) => Math.Clamp(inForm.Number(inKey, 0), 0, 1_000_000);
}
