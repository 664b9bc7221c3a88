namespace Norvel.Data;

/// <summary>
/// A pupil's counters: what they have done and earned. What was added since the last <see cref="MoveGains"/> is also counted separately, as gains.
/// </summary>
public sealed class AchievementsModel : AppModel
{
    public int id;
    /// <summary>Seconds in the program: in this session, in the longest one, and in total.</summary>
    public int sessionTime, longestSessionTime, totalTime;
    public int donuts, cakes, coins;
    public int stars;
    public int totalExercises;
    public int totalQuestions;
    /// <summary>
    /// The highest value that <see cref="totalQuestions"/> ever had, as far as the back-end
    /// knows. When a pupil takes an exam again, <c>totalQuestions</c> falls, but this value stays.
    /// </summary>
    public int mostQuestions;
    public int finishedChapters;
    public int tumboLevel;
    public int bestExerciseCombo, bestQuestionCombo;
    public int currentExercisesCombo, currentQuestionsCombo;
    public int gainedCakes, gainedCoins, gainedDonuts;
    /// <summary>The part of <see cref="totalTime"/> that belongs to the gains.</summary>
    public int timeIncrement;
    /// <summary>The number of the <see cref="Spending"/> that the back-end has already subtracted from these counters, and how much of it.</summary>
    public string spending = "";
    public int spentDonuts, spentCakes;

    public AchievementsModel() { }
    public AchievementsModel(int inAccomplishmentsId) => id = inAccomplishmentsId;

    /// <summary>Returns null for a type that isn't counted.</summary>
    public int? CountOf(RewardTypes inType) => inType switch
    {
        RewardTypes.Donuts => donuts,
        RewardTypes.Cakes => cakes,
        RewardTypes.Coins => coins,
        _ => null
    };

    public void AddCollectables(RewardTypes inType, int inAmount)
    {
        switch (inType)
        {
            case RewardTypes.Donuts: (donuts, gainedDonuts) = (donuts + inAmount, gainedDonuts + inAmount); break;
            case RewardTypes.Cakes: (cakes, gainedCakes) = (cakes + inAmount, gainedCakes + inAmount); break;
            case RewardTypes.Coins: (coins, gainedCoins) = (coins + inAmount, gainedCoins + inAmount); break;
        }
    }

    public void SetBestCombo()
    {
        bestExerciseCombo = Math.Max(bestExerciseCombo, currentExercisesCombo);
        bestQuestionCombo = Math.Max(bestQuestionCombo, currentQuestionsCombo);
    }

    /// <summary>Takes over the values that only this run of the program knows, when a record from the back-end replaces the old one.</summary>
    /// <param name="inLacksResults">True when the back-end doesn't know all results yet: then the higher counts are used.</param>
    internal void Continue(AchievementsModel? inBefore, bool inLacksResults)
    {
        if (inBefore == null) return;
        (sessionTime, currentExercisesCombo, currentQuestionsCombo) = (inBefore.sessionTime, inBefore.currentExercisesCombo, inBefore.currentQuestionsCombo);
        longestSessionTime = Math.Max(longestSessionTime, inBefore.longestSessionTime);
        bestExerciseCombo = Math.Max(bestExerciseCombo, inBefore.bestExerciseCombo);
        bestQuestionCombo = Math.Max(bestQuestionCombo, inBefore.bestQuestionCombo);
        if (!inLacksResults) return;
        stars = Math.Max(stars, inBefore.stars);
        totalExercises = Math.Max(totalExercises, inBefore.totalExercises);
        totalQuestions = Math.Max(totalQuestions, inBefore.totalQuestions);
        finishedChapters = Math.Max(finishedChapters, inBefore.finishedChapters);
    }

    public void SetLongestSession() => longestSessionTime = Math.Max(longestSessionTime, sessionTime);

    /// <summary>Whether there are gains that aren't stored for sending yet.</summary>
    public bool HasGains => gainedCakes + gainedCoins + gainedDonuts + timeIncrement > 0;

    /// <summary>Moves the gains to a record that is then stored and sent. The counts stay.</summary>
    public void MoveGains(Gain inTo)
    {
        inTo.donuts += gainedDonuts;
        inTo.cakes += gainedCakes;
        inTo.coins += gainedCoins;
        inTo.addedTime += timeIncrement;
        gainedDonuts = gainedCakes = gainedCoins = timeIncrement = 0;
    }

    /// <summary>Adds a gain that the back-end hasn't included in its counts yet.</summary>
    public void Add(Gain inGain)
    {
        donuts += inGain.donuts;
        cakes += inGain.cakes;
        coins += inGain.coins;
        totalTime += inGain.addedTime;
    }

    public override string ToJson() => Json.WriteIndented(this);

    /// <summary>Returns the best combos, the longest session and the gains, and resets the gained donuts, cakes and coins to 0.</summary>
    public override Form ToForm()
    {
        var form = new Form
        {
            { "bestExerciseCombo", bestExerciseCombo }, { "bestQuestionCombo", bestQuestionCombo },
            { "longestSessionTime", longestSessionTime }, { "timeIncrement", timeIncrement }, { "cakes", gainedCakes },
        };
        if (gainedCoins > 0) form.Add("coins", gainedCoins);
        if (gainedDonuts > 0) form.Add("donuts", gainedDonuts);
        gainedCakes = gainedCoins = gainedDonuts = 0;
        return form;
    }

    public override int GetId() => id;
    public override string GetUri(bool includeBase) => ApiList.UserAccomplishments(true);
}
