namespace Norvel.Data;

/// <summary>What a pupil has done and earned. Gains are what the back-end has not been told yet.</summary>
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
    /// <summary>Seconds of use since the record was last replaced; the back-end adds what it grew by.</summary>
    public int timeIncrement;
    /// <summary>What this device has spent, as far as the back-end has taken it off already: see <see cref="Spending"/>.</summary>
    public string spending = "";
    public int spentDonuts, spentCakes;
    int reportedTime;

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
            case RewardTypes.Donuts: donuts += inAmount; break;
            case RewardTypes.Cakes: cakes += inAmount; break;
            case RewardTypes.Coins: coins += inAmount; break;
        }
        AddGains(inType, inAmount);
    }

    public void SetBestCombo()
    {
        bestExerciseCombo = Math.Max(bestExerciseCombo, currentExercisesCombo);
        bestQuestionCombo = Math.Max(bestQuestionCombo, currentQuestionsCombo);
    }

    /// <summary>Seconds of <see cref="timeIncrement"/> that the back-end may not have yet.</summary>
    internal int UnreportedTime => timeIncrement - reportedTime;

    /// <summary>These seconds have arrived, or are kept elsewhere until they have.</summary>
    internal void ForgetTime(int inSeconds) => reportedTime += inSeconds;

    /// <summary>Keeps what only this start of the program knows, when the back-end's record takes the place of the old one.</summary>
    internal void Continue(AchievementsModel? inBefore)
    {
        if (inBefore == null) return;
        (sessionTime, currentExercisesCombo, currentQuestionsCombo) = (inBefore.sessionTime, inBefore.currentExercisesCombo, inBefore.currentQuestionsCombo);
        finishedChapters = Math.Max(finishedChapters, inBefore.finishedChapters);
        timeIncrement = inBefore.UnreportedTime;
        totalTime += timeIncrement;
    }

    public void SetLongestSession() => longestSessionTime = Math.Max(longestSessionTime, sessionTime);

    /// <summary>Whether something was earned that no report has taken along yet.</summary>
    public bool HasGains => gainedCakes + gainedCoins + gainedDonuts > 0;

    public override string ToJson() => Json.WriteIndented(this);

    /// <summary>Reports the gains and forgets them: who sends the form gives them back when it did not arrive.</summary>
    public override Form ToForm()
    {
        var form = new Form
        {
            { "bestExerciseCombo", bestExerciseCombo }, { "bestQuestionCombo", bestQuestionCombo },
            { "longestSessionTime", longestSessionTime }, { "timeIncrement", timeIncrement }, { "cakes", gainedCakes },
        };
        if (gainedCoins > 0) form.Add("coins", gainedCoins);
        if (gainedDonuts > 0) form.Add("donuts", gainedDonuts);
        ForgetGains();
        return form;
    }

    internal void ForgetGains() => gainedCakes = gainedCoins = gainedDonuts = 0;

    internal void AddGains(RewardTypes inType, int inAmount)
    {
        switch (inType)
        {
            case RewardTypes.Donuts: gainedDonuts += inAmount; break;
            case RewardTypes.Cakes: gainedCakes += inAmount; break;
            case RewardTypes.Coins: gainedCoins += inAmount; break;
        }
    }

    public override int GetId() => id;
    public override string GetUri(bool includeBase) => ApiList.UserAccomplishments(true);
}
