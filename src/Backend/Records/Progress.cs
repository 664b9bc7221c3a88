namespace Norvel.Backend.Records;

sealed record Achievements
{
    public int id, totalTime, longestSessionTime;
    public int donuts, cakes, coins, stars;
    public int totalExercises, totalQuestions, finishedChapters, tumboLevel;
    public int bestExerciseCombo, bestQuestionCombo;
    /// <summary>Changes whenever the device is told other counts. What it shows later names it.</summary>
    public int edition;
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
