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
    public int finishedChapters;
    public int tumboLevel;
    public int bestExerciseCombo, bestQuestionCombo;
    public int currentExercisesCombo, currentQuestionsCombo;
    public int gainedCakes, gainedCoins, gainedDonuts;
    /// <summary>Seconds of use since the record was last replaced; the back-end adds what it grew by.</summary>
    public int timeIncrement;

    public AchievementsModel() { }
    public AchievementsModel(int inAccomplishmentsId) => id = inAccomplishmentsId;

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
    public override string GetUri(bool includeBase) => Server.ApiList.UserAccomplishments(true);
}
