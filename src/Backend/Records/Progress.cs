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

sealed class RewardCategory
{
    public int id;
    public string title = "", description = "";
    public int index, iconId, finishedAchievements, allAchievements;
    public List<Reward> rewards = [];
}

sealed class Reward
{
    public int id;
    public string title = "", description = "", secondDescription = "";
    public int iconId, rewardType;
    public string rewardTypeName = "";
    public int rewardValue, category, requirementType;
    public int requiredAmount = 1;
    public bool isUnlocked, isCollected;
    public int index;
    public double progress;
}

sealed class Collection
{
    public string message = "";
    public int status = 200;
    public Achievements? achievement;
}

sealed class Notification
{
    public int id;
    public string title = "", body = "";
    public int action;
    public int actionParam;
    public string actionLabel = "";
    public bool isAuto, isSeen;
    public string redirectTo = "";
    public int type, amount;
}
