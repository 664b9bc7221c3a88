namespace Norvel.Backend.Play;

/// <summary>
/// A pupil's cakes, coins, donuts and playing times. Devices report what was earned and spent under unique numbers, so that a repeated
/// request doesn't count twice.
/// </summary>
static class Counters
{
    const int MostAtOnce = 1_000_000, MostOwned = 1_000_000_000;

    public static Achievements Read(Db inDb, int inPupil)
    {
        var achievements = inDb.First<Achievements>("""
            WITH best AS (SELECT exerciseId, max(stars) AS stars, max(questions) AS questions FROM finishes WHERE pupilId = @inPupil GROUP BY exerciseId),
                done AS (SELECT exerciseId, stars FROM scores WHERE pupilId = @inPupil AND isDone)
            SELECT counters.*, pupilId AS id, (SELECT total(stars) FROM best) AS tumboLevel,
                -- What is only read never closes.
                (SELECT total(questions) FROM best) + (SELECT count(*) FROM done JOIN questions USING (exerciseId) WHERE exerciseId NOT IN (SELECT exerciseId FROM best)) AS mostQuestions,
                (SELECT count(*) FROM finishedChapters WHERE finishedChapters.pupilId = @inPupil) AS finishedChapters,
                (SELECT total(stars) FROM scores WHERE scores.pupilId = @inPupil) AS stars,
                (SELECT count(*) FROM done) AS totalExercises, (SELECT count(*) FROM done JOIN questions USING (exerciseId)) AS totalQuestions
            FROM counters WHERE pupilId = @inPupil
            """, new { inPupil }) ?? throw new InvalidOperationException($"Pupil {inPupil} has no counters");
        achievements.tumboLevel = Pets.LevelOf(achievements.tumboLevel);
        return achievements;
    }

    /// <summary>
    /// The pupil's counters, and how much of the calling device's spending is already subtracted from them. The device subtracts the rest itself.
    /// </summary>
    public static Achievements ForDevice(Call inCall, int inPupil)
    {
        var counts = Read(inCall.Db, inPupil);
        return inCall.Db.First<Spent>("SELECT number, donuts, cakes FROM spendings WHERE pupilId = @inPupil AND token = @token ORDER BY id DESC LIMIT 1",
            new { inPupil, token = Tokens.HashOf(inCall) }) is { } spent
            ? counts with { spending = spent.number, spentDonuts = spent.donuts, spentCakes = spent.cakes }
            : counts;
    }

    /// <summary>Stores what a device has earned. A gain with a known number was stored before, and only the response got lost.</summary>
    public static Achievements Report(Call inCall, int inPupil, Gain[] inGains)
    {
        foreach (var gain in inGains)
            Finishes.Pay(inCall, gain.number, () => Book(inCall, inPupil, gain));
        inCall.Db.Execute("""
            UPDATE counters SET longestSessionTime = max(longestSessionTime, @session),
                bestExerciseCombo = max(bestExerciseCombo, @exercises), bestQuestionCombo = max(bestQuestionCombo, @questions)
            WHERE pupilId = @inPupil
            """, new
        {
            inPupil, session = Amount(inCall.Form, "longestSessionTime"), exercises = Amount(inCall.Form, "exercisesCombo"), questions = Amount(inCall.Form, "questionsCombo"),
        });
        return ForDevice(inCall, inPupil);
    }

    static void Book(Call inCall, int inPupil, Gain inGain)
    {
        var gain = new { inPupil, inGain.number, donuts = Sane(inGain.donuts), cakes = Sane(inGain.cakes), coins = Sane(inGain.coins), time = Sane(inGain.addedTime) };
        if (inCall.Db.Execute("INSERT OR IGNORE INTO reports (pupilId, number, donuts, cakes, coins) VALUES (@inPupil, @number, @donuts, @cakes, @coins)", gain) > 0)
            inCall.Db.Execute($"""
                UPDATE counters SET totalTime = min({MostOwned}, totalTime + @time), donuts = min({MostOwned}, donuts + @donuts),
                    cakes = min({MostOwned}, cakes + @cakes), coins = min({MostOwned}, coins + @coins) WHERE pupilId = @inPupil
                """, gain);
    }

    /// <param name="inType">1 donuts, 2 cakes, 3 coins.</param>
    public static void Gain(Call inCall, int inPupil, int inType, int inAmount) =>
        Gain(inCall, inPupil, inType == 1 ? inAmount : 0, inType == 2 ? inAmount : 0, inType == 3 ? inAmount : 0);

    public static void Gain(Call inCall, int inPupil, int inDonuts, int inCakes, int inCoins) => inCall.Db.Execute($"""
        UPDATE counters SET donuts = max(0, min({MostOwned}, donuts + @inDonuts)), cakes = max(0, min({MostOwned}, cakes + @inCakes)),
            coins = max(0, min({MostOwned}, coins + @inCoins)) WHERE pupilId = @inPupil
        """, new { inPupil, inDonuts, inCakes, inCoins });

    /// <summary>
    /// Subtracts what the device has spent since its last report. The device sends running totals, which have a unique number, so that late, lost
    /// or repeated requests never count twice.
    /// </summary>
    /// <returns>The donuts and cakes that weren't subtracted before.</returns>
    public static Meals Spend(Call inCall, int inPupil)
    {
        var (token, number) = (Tokens.HashOf(inCall), inCall.Form.Text("spending"));
        if (number == "")
            return new();
        inCall.Db.Execute("INSERT OR IGNORE INTO spendings (pupilId, number, token, donuts, cakes) VALUES (@inPupil, @number, @token, 0, 0)", new { inPupil, number, token });
        var known = inCall.Db.First<Spent>("SELECT number, donuts, cakes FROM spendings WHERE pupilId = @inPupil AND number = @number", new { inPupil, number })!;
        var spent = new { inPupil, number, token, donuts = Math.Max(0, Amount(inCall.Form, "spentDonuts") - known.donuts), cakes = Math.Max(0, Amount(inCall.Form, "spentCakes") - known.cakes) };
        inCall.Db.Execute("""
            UPDATE counters SET donuts = max(0, donuts - @donuts), cakes = max(0, cakes - @cakes) WHERE pupilId = @inPupil;
            UPDATE spendings SET token = @token, donuts = donuts + @donuts, cakes = cakes + @cakes WHERE pupilId = @inPupil AND number = @number
            """, spent);
        return new(spent.donuts, spent.cakes);
    }

    public readonly record struct Meals(int Donuts, int Cakes);

    public static int Amount(Form inForm, string inKey) => Sane(inForm.Number(inKey, 0));

    static int Sane(int inAmount) => Math.Clamp(inAmount, 0, MostAtOnce);

    sealed class Spent
    {
        public string number = "";
        public int donuts = 0, cakes = 0;
    }
}
