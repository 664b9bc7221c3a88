namespace Norvel.Backend.Play;

/// <summary>
/// A pupil's cakes, coins, donuts and times. Gains arrive as differences, spending only as a lower count in a pet upload. What
/// one device earned must not look as if another had spent it, so the server remembers what it has told each of them.
/// </summary>
static class Counters
{
    static readonly string[] Treats = ["donuts", "cakes", "coins"];
    // Nothing is on its way for longer: the device's clock, which its numbers follow, was set back.
    static readonly TimeSpan LongestWay = TimeSpan.FromHours(1);

    public static Achievements Read(Db inDb, int inPupil)
    {
        var achievements = inDb.First<Achievements>("""
            SELECT counters.*, pupilId AS id,
                (SELECT total(stars) FROM scores WHERE scores.pupilId = counters.pupilId) AS stars,
                (SELECT count(*) FROM scores WHERE scores.pupilId = counters.pupilId AND isDone) AS totalExercises,
                (SELECT count(*) FROM scores JOIN questions USING (exerciseId) WHERE scores.pupilId = counters.pupilId AND isDone) AS totalQuestions
            FROM counters WHERE pupilId = @inPupil
            """, new { inPupil }) ?? throw new InvalidOperationException($"Pupil {inPupil} has no counters");
        achievements.tumboLevel = Pets.LevelOf(achievements.stars);
        // Below zero is what was taken back before the report that brings it.
        (achievements.donuts, achievements.cakes, achievements.coins) =
            (Math.Max(0, achievements.donuts), Math.Max(0, achievements.cakes), Math.Max(0, achievements.coins));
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
            SELECT @token, pupilId, max(0, donuts), max(0, cakes), max(0, coins), 0 FROM counters WHERE pupilId = @inPupil
            """, key);
        return inCall.Db.First<Holding>("SELECT * FROM holdings WHERE token = @token AND pupilId = @inPupil", key)!;
    }

    /// <summary>A later request of the same device has overtaken this one.</summary>
    static bool IsLate(Call inCall, Holding inHeld) =>
        inCall.Order > 0 && inCall.Order < inHeld.latest && inHeld.latest - inCall.Order < LongestWay.TotalMilliseconds;

    static long Latest(Call inCall, Holding inHeld) => inCall.Order == 0 || IsLate(inCall, inHeld) ? inHeld.latest : inCall.Order;

    /// <summary>
    /// The frequent report: gains since the last one, and the time as a running sum. Devices that say how much of it is new can't
    /// be misunderstood, whatever became of their token or record meanwhile.
    /// </summary>
    public static Achievements Report(Call inCall, int inPupil)
    {
        var (form, held) = (inCall.Form, Held(inCall, inPupil));
        var sum = form.Has("timeIncrement") ? Amount(form, "timeIncrement") : held.reportedTime;
        var gains = NewGains(inCall, inPupil, "newTime");
        // A sum that fell has begun anew.
        if (!form.Has("newTime"))
            gains = gains with { addedTime = sum < held.reportedTime ? sum : sum - held.reportedTime };
        Book(inCall, inPupil, gains);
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

    /// <summary>What a device gathered while it could not report. The same form twice in a row counts once.</summary>
    public static Achievements ReportPending(Call inCall, int inPupil)
    {
        var report = Tokens.Hash(inCall.Form.Raw);
        if (Held(inCall, inPupil).lastReport != report)
        {
            Book(inCall, inPupil, NewGains(inCall, inPupil, "addedTime"));
            KeepBest(inCall, inPupil, "exercisesCombo", "questionsCombo");
        }
        return Replace(inCall, inPupil, report);
    }

    /// <summary>
    /// What the form brings for the first time. A device that got no answer repeats its report under the same number, perhaps
    /// with more in it: what came under that number before doesn't count again.
    /// </summary>
    static Gains NewGains(Call inCall, int inPupil, string inTime)
    {
        var form = inCall.Form;
        var known = inCall.Db.First<Gains>("SELECT donuts, cakes, coins, addedTime FROM reports WHERE pupilId = @inPupil AND number = @number",
            new { inPupil, number = form.Text("report", "") }) ?? new();
        return new(Math.Max(0, Amount(form, "donuts") - known.donuts), Math.Max(0, Amount(form, "cakes") - known.cakes),
            Math.Max(0, Amount(form, "coins") - known.coins), Math.Max(0, Amount(form, inTime) - known.addedTime));
    }

    /// <summary>Adds the gains to the pupil's counts, and to what has come under the number of the report.</summary>
    static void Book(Call inCall, int inPupil, Gains inGains)
    {
        if (inGains == new Gains())
            return;
        Gain(inCall, inPupil, inGains.donuts, inGains.cakes, inGains.coins);
        inCall.Db.Execute("UPDATE counters SET totalTime = totalTime + @addedTime WHERE pupilId = @inPupil", new { inPupil, inGains.addedTime });
        if (inCall.Form.Text("report", "") is not { Length: > 0 } number)
            return;
        inCall.Db.Execute("""
            INSERT INTO reports (pupilId, number, donuts, cakes, coins, addedTime) VALUES (@inPupil, @number, @donuts, @cakes, @coins, @addedTime)
            ON CONFLICT DO UPDATE SET donuts = donuts + excluded.donuts, cakes = cakes + excluded.cakes, coins = coins + excluded.coins,
                addedTime = addedTime + excluded.addedTime
            """, new { inPupil, number, inGains.donuts, inGains.cakes, inGains.coins, inGains.addedTime });
    }

    /// <summary>Whether nothing has come under this number yet. From now on something has.</summary>
    public static bool IsNew(Call inCall, int inPupil, string inNumber) => inCall.Db.Execute(
        "INSERT OR IGNORE INTO reports (pupilId, number, donuts, cakes, coins, addedTime) VALUES (@inPupil, @inNumber, 0, 0, 0, 0)", new { inPupil, inNumber }) > 0;

    sealed record Gains(int donuts, int cakes, int coins, int addedTime)
    {
        public Gains() : this(0, 0, 0, 0) { }
    }

    /// <param name="inType">1 donuts, 2 cakes, 3 coins.</param>
    public static void Gain(Call inCall, int inPupil, int inType, int inAmount) =>
        Gain(inCall, inPupil, inType == 1 ? inAmount : 0, inType == 2 ? inAmount : 0, inType == 3 ? inAmount : 0);

    public static void Gain(Call inCall, int inPupil, int inDonuts, int inCakes, int inCoins) => inCall.Db.Execute(
        "UPDATE counters SET donuts = donuts + @inDonuts, cakes = cakes + @inCakes, coins = coins + @inCoins WHERE pupilId = @inPupil",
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
                UPDATE counters SET {treat} = max(min(0, {treat}), {treat} - max(0, {treat}Told - @shown))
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
    public static void Spend(Call inCall, int inPupil)
    {
        var (held, number) = (Held(inCall, inPupil), inCall.Form.Text("spending"));
        if (number == "")
            return;
        inCall.Db.Execute("INSERT OR IGNORE INTO spendings (pupilId, number, token, donuts, cakes) VALUES (@inPupil, @number, @token, 0, 0)", new { inPupil, number, held.token });
        var known = inCall.Db.First<Spent>("SELECT number, donuts, cakes FROM spendings WHERE pupilId = @inPupil AND number = @number", new { inPupil, number })!;
        var spent = new { inPupil, number, held.token, donuts = Math.Max(0, Amount(inCall.Form, "spentDonuts") - known.donuts), cakes = Math.Max(0, Amount(inCall.Form, "spentCakes") - known.cakes) };
        inCall.Db.Execute("""
            UPDATE counters SET donuts = max(min(0, donuts), donuts - @donuts), cakes = max(min(0, cakes), cakes - @cakes) WHERE pupilId = @inPupil;
            UPDATE holdings SET donutsTold = max(0, donutsTold - @donuts), cakesTold = max(0, cakesTold - @cakes) WHERE token = @token AND pupilId = @inPupil;
            UPDATE spendings SET token = @token, donuts = donuts + @donuts, cakes = cakes + @cakes WHERE pupilId = @inPupil AND number = @number
            """, spent);
    }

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

    public static int Amount(Form inForm, string inKey) => Math.Clamp(inForm.Number(inKey, 0), 0, 1_000_000);

    public sealed class Holding
    {
        public string token = "", lastReport = "";
        public int donutsTold = 0, cakesTold = 0, coinsTold = 0, reportedTime = 0;
        public int donutsAhead = 0, cakesAhead = 0, coinsAhead = 0;
        public long latest = 0;
    }
}
