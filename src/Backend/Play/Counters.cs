namespace Norvel.Backend.Play;

/// <summary>
/// A pupil's cakes, coins, donuts and times. What devices earn and spend comes under numbers, so that nothing counts twice.
/// Earlier ones showed what they had spent only by a lower count. What one device earned must not look as if another had spent
/// it, so the server remembers what it has told each of them.
/// </summary>
static class Counters
{
    const int MostAtOnce = 1_000_000;
    static readonly string[] Treats = ["donuts", "cakes", "coins"];
    // Nothing is on its way for longer: the device's clock, which its numbers follow, was set back.
    static readonly TimeSpan LongestWay = TimeSpan.FromHours(1);

    public static Achievements Read(Db inDb, int inPupil)
    {
        var achievements = inDb.First<Achievements>("""
            SELECT counters.*, pupilId AS id, reached.questions AS mostQuestions, reached.stars AS tumboLevel,
                (SELECT total(stars) FROM scores WHERE scores.pupilId = counters.pupilId) AS stars,
                (SELECT count(*) FROM scores WHERE scores.pupilId = counters.pupilId AND isDone) AS totalExercises,
                (SELECT count(*) FROM scores JOIN questions USING (exerciseId) WHERE scores.pupilId = counters.pupilId AND isDone) AS totalQuestions
            FROM counters LEFT JOIN reached USING (pupilId) WHERE pupilId = @inPupil
            """, new { inPupil }) ?? throw new InvalidOperationException($"Pupil {inPupil} has no counters");
        achievements.tumboLevel = Pets.LevelOf(achievements.tumboLevel);
        return achievements;
    }

    /// <summary>The pupil's record for a device that asks. One that has asked again since goes by the later answer.</summary>
    public static Achievements Tell(Call inCall, int inPupil) =>
        IsLate(inCall, Held(inCall, inPupil)) ? WithSpending(inCall, Read(inCall.Db, inPupil)) : Replace(inCall, inPupil);

    /// <summary>An answer that takes the place of the device's own record: both sides start their running sums again.</summary>
    public static Achievements Replace(Call inCall, int inPupil, string inReport = "")
    {
        var (held, told) = (Held(inCall, inPupil), WithSpending(inCall, Read(inCall.Db, inPupil)));
        inCall.Db.Execute("""
            INSERT OR REPLACE INTO holdings (token, pupilId, donutsTold, cakesTold, coinsTold, lastReport, edition, latest)
            VALUES (@token, @inPupil, @donuts, @cakes, @coins, @inReport, 1, @latest)
            """, new { held.token, inPupil, told.donuts, told.cakes, told.coins, inReport, latest = Latest(inCall, held) });
        return told;
    }

    /// <summary>What the calling device has spent, so that it sees which of it the counts lack.</summary>
    static Achievements WithSpending(Call inCall, Achievements inCounts) =>
        inCall.Db.First<Spent>("SELECT number, donuts, cakes FROM spendings WHERE pupilId = @id AND token = @token ORDER BY spendings.id DESC LIMIT 1",
            new { inCounts.id, token = Tokens.Device(inCall) }) is { } spent
            ? inCounts with { spending = spent.number, spentDonuts = spent.donuts, spentCakes = spent.cakes }
            : inCounts;

    /// <summary>What the calling device holds. What one that is new here was told before, under another token, nobody knows.</summary>
    public static Holding Held(Call inCall, int inPupil)
    {
        var key = new { inPupil, token = Tokens.Device(inCall) };
        inCall.Db.Execute("""
            INSERT OR IGNORE INTO holdings (token, pupilId, donutsTold, cakesTold, coinsTold, edition)
            SELECT @token, pupilId, donuts, cakes, coins, 0 FROM counters WHERE pupilId = @inPupil
            """, key);
        return inCall.Db.First<Holding>("SELECT * FROM holdings WHERE token = @token AND pupilId = @inPupil", key)!;
    }

    /// <summary>A later request of the same device has overtaken this one.</summary>
    static bool IsLate(Call inCall, Holding inHeld) =>
        inCall.Order > 0 && inCall.Order < inHeld.latest && inHeld.latest - inCall.Order < LongestWay.TotalMilliseconds;

    static long Latest(Call inCall, Holding inHeld) => inCall.Order == 0 || IsLate(inCall, inHeld) ? inHeld.latest : inCall.Order;

    /// <summary>
    /// The frequent report of earlier devices: gains since the last one, and the time as a running sum. Those that say how much of
    /// it is new can't be misunderstood, whatever became of their token or record meanwhile.
    /// </summary>
    public static Achievements Report(Call inCall, int inPupil)
    {
        var (form, held) = (inCall.Form, Held(inCall, inPupil));
        var sum = form.Has("timeIncrement") ? Amount(form, "timeIncrement") : held.reportedTime;
        // A sum that fell has begun anew.
        var gains = Book(inCall, inPupil, Reported(form, form.Has("newTime") ? Amount(form, "newTime") : sum < held.reportedTime ? sum : sum - held.reportedTime));
        inCall.Db.Execute("""
            UPDATE holdings SET reportedTime = @sum, lastReport = '', latest = @latest,
                donutsTold = donutsTold + max(0, @donuts - donutsAhead), donutsAhead = max(0, donutsAhead - @donuts),
                cakesTold = cakesTold + max(0, @cakes - cakesAhead), cakesAhead = max(0, cakesAhead - @cakes),
                coinsTold = coinsTold + max(0, @coins - coinsAhead), coinsAhead = max(0, coinsAhead - @coins)
            WHERE token = @token AND pupilId = @inPupil
            """, new { held.token, inPupil, sum, latest = Latest(inCall, held), gains.donuts, gains.cakes, gains.coins });
        KeepBest(inCall, inPupil, "bestExerciseCombo", "bestQuestionCombo");
        return Read(inCall.Db, inPupil);
    }

    /// <summary>
    /// What a device has earned, each gain under its own number. Earlier devices send the sum alone; the same form of theirs twice
    /// in a row counts once.
    /// </summary>
    public static Achievements ReportPending(Call inCall, int inPupil)
    {
        var (form, report) = (inCall.Form, Tokens.Hash(inCall.Form.Raw));
        if (form.Records("gains", Json.Shared.Gain) is { Count: > 0 } gains)
            gains.ForEach(gain => Book(inCall, inPupil, gain));
        else if (Held(inCall, inPupil).lastReport != report)
            Book(inCall, inPupil, Reported(form, Amount(form, "addedTime")));
        KeepBest(inCall, inPupil, "exercisesCombo", "questionsCombo");
        return Replace(inCall, inPupil, report);
    }

    static Gain Reported(Form inForm, int inTime) => new()
    {
        number = inForm.Text("report", ""), donuts = Amount(inForm, "donuts"), cakes = Amount(inForm, "cakes"), coins = Amount(inForm, "coins"), addedTime = inTime,
    };

    /// <summary>
    /// Adds a gain to the pupil's counts. A device that got no answer sends it again under the same number, perhaps with more in it:
    /// what came under that number before doesn't count again.
    /// </summary>
    /// <returns>What was new.</returns>
    static Gain Book(Call inCall, int inPupil, Gain inGain)
    {
        var known = Booked(inCall, inPupil, inGain.number);
        var gain = new Gain
        {
            number = inGain.number, donuts = New(inGain.donuts, known.donuts), cakes = New(inGain.cakes, known.cakes),
            coins = New(inGain.coins, known.coins), addedTime = New(inGain.addedTime, known.addedTime),
        };
        inCall.Db.Execute("UPDATE counters SET totalTime = totalTime + @addedTime WHERE pupilId = @inPupil", new { inPupil, gain.addedTime });
        Gain(inCall, inPupil, gain.donuts, gain.cakes, gain.coins);
        if (gain.number != "")
            Finishes.PayOnce(inCall, Finishes.ExerciseOf(inCall, gain.number), gain.number, () => inCall.Db.Execute("""
                INSERT INTO reports (pupilId, number, donuts, cakes, coins, addedTime) VALUES (@inPupil, @number, @donuts, @cakes, @coins, @addedTime)
                ON CONFLICT DO UPDATE SET donuts = donuts + excluded.donuts, cakes = cakes + excluded.cakes, coins = coins + excluded.coins,
                    addedTime = addedTime + excluded.addedTime
                """, new { inPupil, gain.number, gain.donuts, gain.cakes, gain.coins, gain.addedTime }));
        return gain;

        static int New(int inSent, int inKnown) => Math.Max(0, Math.Min(inSent, MostAtOnce) - inKnown);
    }

    static Gain Booked(Call inCall, int inPupil, string inNumber) =>
        inCall.Db.First<Gain>("SELECT * FROM reports WHERE pupilId = @inPupil AND number = @inNumber", new { inPupil, inNumber }) ?? new();

    /// <summary>Earlier devices report what a result has paid in a sum with other gains, and say with the result what it was.</summary>
    public static void NoteReward(Call inCall, Score inResult) => inCall.Db.Execute("""
        INSERT OR IGNORE INTO reports (pupilId, number, donuts, cakes, coins, addedTime)
        SELECT @id, @payment, @reward * (@rewardType = 1), @reward * (@rewardType = 2), @reward * (@rewardType = 3), 0 WHERE @reward > 0
        """, new { inCall.Pupil.id, inResult.payment, inResult.rewardType, reward = Math.Min(inResult.reward, Chapters.StarsPerExercise) });

    /// <param name="inType">1 donuts, 2 cakes, 3 coins.</param>
    public static void Gain(Call inCall, int inPupil, int inType, int inAmount) =>
        Gain(inCall, inPupil, inType == 1 ? inAmount : 0, inType == 2 ? inAmount : 0, inType == 3 ? inAmount : 0);

    public static void Gain(Call inCall, int inPupil, int inDonuts, int inCakes, int inCoins) => inCall.Db.Execute(
        "UPDATE counters SET donuts = max(0, donuts + @inDonuts), cakes = max(0, cakes + @inCakes), coins = max(0, coins + @inCoins) WHERE pupilId = @inPupil",
        new { inPupil, inDonuts, inCakes, inCoins });

    /// <summary>
    /// Takes over what the pet's screen of a device shows that doesn't say what it spent: less than it knew was spent, more is ahead
    /// of its reports. Counts that were long on their way say nothing any more. The first ones of a device that was told nothing yet
    /// only say what it holds.
    /// </summary>
    public static void Show(Call inCall, int inPupil)
    {
        var held = Held(inCall, inPupil);
        if (IsLate(inCall, held))
            return;
        foreach (var treat in Treats.Where(inCall.Form.Has))
            inCall.Db.Execute($"""
                UPDATE counters SET {treat} = max(0, {treat} - max(0, {treat}Told - @shown))
                FROM holdings WHERE edition <> 0 AND token = @token AND holdings.pupilId = @inPupil AND counters.pupilId = @inPupil;
                UPDATE holdings SET {treat}Ahead = {treat}Ahead + max(0, @shown - {treat}Told), {treat}Told = @shown
                WHERE token = @token AND pupilId = @inPupil
                """, new { held.token, inPupil, shown = Amount(inCall.Form, treat) });
        inCall.Db.Execute("UPDATE holdings SET edition = 1, latest = @latest WHERE token = @token AND pupilId = @inPupil",
            new { held.token, inPupil, latest = Latest(inCall, held) });
    }

    /// <summary>
    /// Takes off what the device has spent since it last said so. It says all that it spent under one number, so nothing counts
    /// twice, whichever of its requests are late, lost or repeated.
    /// </summary>
    /// <returns>What was new.</returns>
    public static Meals Spend(Call inCall, int inPupil)
    {
        var (held, number) = (Held(inCall, inPupil), inCall.Form.Text("spending"));
        if (number == "")
            return new();
        inCall.Db.Execute("INSERT OR IGNORE INTO spendings (pupilId, number, token, donuts, cakes) VALUES (@inPupil, @number, @token, 0, 0)", new { inPupil, number, held.token });
        var known = inCall.Db.First<Spent>("SELECT number, donuts, cakes FROM spendings WHERE pupilId = @inPupil AND number = @number", new { inPupil, number })!;
        var spent = new { inPupil, number, held.token, donuts = Math.Max(0, Amount(inCall.Form, "spentDonuts") - known.donuts), cakes = Math.Max(0, Amount(inCall.Form, "spentCakes") - known.cakes) };
        inCall.Db.Execute("""
            UPDATE counters SET donuts = max(0, donuts - @donuts), cakes = max(0, cakes - @cakes) WHERE pupilId = @inPupil;
            UPDATE holdings SET donutsTold = max(0, donutsTold - @donuts), cakesTold = max(0, cakesTold - @cakes) WHERE token = @token AND pupilId = @inPupil;
            UPDATE spendings SET token = @token, donuts = donuts + @donuts, cakes = cakes + @cakes WHERE pupilId = @inPupil AND number = @number
            """, spent);
        return new(spent.donuts, spent.cakes);
    }

    public readonly record struct Meals(int Donuts, int Cakes);

    sealed class Spent
    {
        public string number = "";
        public int donuts = 0, cakes = 0;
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

    public static int Amount(Form inForm, string inKey) => Math.Clamp(inForm.Number(inKey, 0), 0, MostAtOnce);

    public sealed class Holding
    {
        public string token = "", lastReport = "";
        public int donutsTold = 0, cakesTold = 0, coinsTold = 0, reportedTime = 0;
        public int donutsAhead = 0, cakesAhead = 0, coinsAhead = 0;
        public long latest = 0;
    }
}
