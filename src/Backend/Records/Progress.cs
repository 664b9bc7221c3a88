namespace Norvel.Backend.Records;

sealed record Achievements
{
    public int id, totalTime, longestSessionTime;
    public int donuts, cakes, coins, stars;
    public int totalExercises, totalQuestions, finishedChapters, tumboLevel;
    /// <summary>The number of questions in all exercises that were ever finished, also in restarted chapters. Avatars and trophies depend on it.</summary>
    public int mostQuestions;
    public int bestExerciseCombo, bestQuestionCombo;
    /// <summary>Identifies the device's spending totals. The two fields below are the part that is already subtracted from the counters.</summary>
    public string spending = "";
    public int spentDonuts, spentCakes;
    // Values that only the device counts: always 0 in responses.
    public int sessionTime, timeIncrement, gainedCakes, gainedCoins, gainedDonuts;
    public int currentExercisesCombo, currentQuestionsCombo;
}

/// <summary>What a pupil has earned on a device, under a unique number.</summary>
sealed record Gain
{
    public string number = "";
    public int donuts, cakes, coins, addedTime;
}

sealed class Collection
{
    public string message = "";
    public int status = 200;
    public Achievements? achievement;
}
