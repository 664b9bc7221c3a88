namespace Norvel.Backend.Records;

sealed record Achievements
{
    public int id, totalTime, longestSessionTime;
    public int donuts, cakes, coins, stars;
    public int totalExercises, totalQuestions, finishedChapters, tumboLevel;
    public int bestExerciseCombo, bestQuestionCombo;
    /// <summary>The number under which the device spends, and how much of it is taken off the counts.</summary>
    public string spending = "";
    public int spentDonuts, spentCakes;
    // Running figures of the device: always 0 from here.
    public int sessionTime, timeIncrement, gainedCakes, gainedCoins, gainedDonuts;
    public int currentExercisesCombo, currentQuestionsCombo;
}

sealed class Collection
{
    public string message = "";
    public int status = 200;
    public Achievements? achievement;
}
