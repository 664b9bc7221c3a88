namespace Norvel.Backend.Records;

sealed record Achievements
{
    public int id, totalTime, longestSessionTime;
    public int donuts, cakes, coins, stars;
    public int totalExercises, totalQuestions, finishedChapters, tumboLevel;
    /// <summary>The highest that <see cref="totalQuestions"/> ever was. Avatars and trophies go by it.</summary>
    public int mostQuestions;
    public int bestExerciseCombo, bestQuestionCombo;
    /// <summary>The number under which the device spends, and how much of it is taken off the counts.</summary>
    public string spending = "";
    public int spentDonuts, spentCakes;
    // Running figures of the device: always 0 from here.
    public int sessionTime, timeIncrement, gainedCakes, gainedCoins, gainedDonuts;
    public int currentExercisesCombo, currentQuestionsCombo;
}

/// <summary>Something that a device has earned, under a number of its own.</summary>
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
