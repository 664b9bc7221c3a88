/*
 * Holds rewards, pet items, contests and notifications in plain classes with public fields and no
 * logic. Categories contain their rewards or items, an item contains its equipments, and a contest
 * contains its winners and gifts. TreasureSource lists these same classes, so one type serves both
 * for what the source files say and for what the build completes.
 */
namespace Norvel.Content.Records;

// "picture" is how the source files name an icon; the build puts the icon's number in its place.

sealed class RewardCategory
{
    public int id;
    public string title = "", description = "";
    public int index, iconId, finishedAchievements, allAchievements;
    public string? picture;
    public List<Reward> rewards = [];
}

sealed class Reward
{
    public int id;
    public string title = "", description = "", secondDescription = "";
    public int iconId, rewardType;
    public string? picture;
    public string rewardTypeName = "";
    public int rewardValue, category, requirementType, requiredAmount;
    public bool isUnlocked, isCollected;
    public int index;
    public double progress;
}

sealed class PetItemCategory
{
    public int id, categoryType;
    public string title = "";
    public int index, iconId;
    public string? picture;
    public List<PetItem> items = [];
}

sealed class PetItem
{
    public int id;
    public string name = "";
    public int index, categoryItem, iconId, price;
    public string? picture;
    public bool isUnlocked, isEquipped;
    public double tumboCharactersPositionY, tumboScale = 1;
    public string atlasReference = "";
    public List<Equipment> equipments = [];
}

sealed class Equipment
{
    public int id, iconId;
    public string name = "";
    public int section, orderLayer;
    /// <summary>
    /// Scales start at 1 and the position and rotation at 0, so an equipment that gives none of
    /// them is neither resized nor moved.
    /// </summary>
    public double axisX, axisY, scaleX = 1, scaleY = 1, rotation;
    public int iconIndex;
}

sealed class Competition
{
    public int id;
    /// <summary>
    /// Dates are plain text here, so whoever compares them must first know or parse their format.
    /// </summary>
    public string startDate = "", endDate = "", displayedTitle = "", description = "";
    public List<Result> winners = [];
    public List<Gift> gifts = [];
    public bool isOngoing;
    public string eventDuration = "";
    public string url = "";
}

sealed class Result
{
    public int id, studentId;
    public string displayedTitle = "", level = "";
    public int score;
    /// <summary>
    /// Starts as an empty gift and not as null, so a result without a prize can still be read field
    /// by field.
    /// </summary>
    public Gift gift = new();
    public string endDate = "";
    public int studentRank;
    public string studentName = "";
    public int avatarId;
    public int avatarAtlasRef;
    public string certificateUrl = "";
}

sealed class Gift
{
    public int giftIconId;
    public string? picture;
    /// <summary>
    /// giftOrder is text, unlike index: sorted as it stands, "10" would come before "2".
    /// </summary>
    public string giftAtlasRef = "", giftName = "", giftOrder = "";
    public int index;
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
