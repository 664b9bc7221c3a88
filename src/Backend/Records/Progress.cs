namespace Norvel.Backend.Records;

sealed class Achievements
{
    public int id, totalTime, longestSessionTime;
    public int donuts, cakes, coins, stars;
    public int totalExercises, totalQuestions, finishedChapters, tumboLevel;
    public int bestExerciseCombo, bestQuestionCombo;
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
