namespace Norvel.Data;

/// <summary>What a pupil has done and earned. Gains are what nobody has kept yet: see <see cref="MoveGains"/>.</summary>
public sealed class AchievementsModel : AppModel
{
    public int id;
    /// <summary>Seconds since the program was started, the longest such time, and all of it.</summary>
    public int sessionTime, longestSessionTime, totalTime;
    public int donuts, cakes, coins;
    public int stars;
    public int totalExercises;
    public int totalQuestions;
    /// <summary>The most that <see cref="totalQuestions"/> ever was, as far as the back-end knows: an exam may have been begun anew since.</summary>
    public int mostQuestions;
    public int finishedChapters;
    public int tumboLevel;
    public int bestExerciseCombo, bestQuestionCombo;
    public int currentExercisesCombo, currentQuestionsCombo;
    public int gainedCakes, gainedCoins, gainedDonuts;
    /// <summary>Seconds that belong to the gains, too.</summary>
    public int timeIncrement;
    /// <summary>What this device has spent, as far as the back-end has taken it off already: see <see cref="Spending"/>.</summary>
    public string spending = "";
    public int spentDonuts, spentCakes;

    public AchievementsModel() { }
    public AchievementsModel(int inAccomplishmentsId) => id = inAccomplishmentsId;

    /// <summary>None for what is no reward.</summary>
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

    /// <summary>Keeps what only this start of the program knows, when the back-end's record takes the place of the old one.</summary>
    /// <param name="inLacksResults">The back-end doesn't know all results yet: what was reached with them stays.</param>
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

    /// <summary>Whether something was earned that nobody has kept yet.</summary>
    public bool HasGains => gainedCakes + gainedCoins + gainedDonuts + timeIncrement > 0;

    /// <summary>Hands over what was gained, to be kept and sent as this gain. The counts stay.</summary>
    public void MoveGains(Gain inTo)
    {
        inTo.donuts += gainedDonuts;
        inTo.cakes += gainedCakes;
        inTo.coins += gainedCoins;
        inTo.addedTime += timeIncrement;
        gainedDonuts = gainedCakes = gainedCoins = timeIncrement = 0;
    }

    /// <summary>Adds a gain to the counts of a back-end that doesn't know it.</summary>
    public void Add(Gain inGain)
    {
        donuts += inGain.donuts;
        cakes += inGain.cakes;
        coins += inGain.coins;
        totalTime += inGain.addedTime;
    }

    public override string ToJson() => Json.WriteIndented(this);

    /// <summary>Reports the gains and forgets them.</summary>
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
