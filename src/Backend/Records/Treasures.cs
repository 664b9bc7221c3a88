using System.Text.Json.Serialization;

namespace Norvel.Backend.Records;

// Rewards, the pet's shop, competitions and notifications. The course file and the responses to devices use the same records.

sealed partial class RewardCategory
{
    public int id;
    public string title = "", description = "";
    public int index, iconId, finishedAchievements, allAchievements;
    public List<Reward> rewards = [];
}

sealed partial class Reward
{
    public int id;
    public string title = "", description = "", secondDescription = "";
    public int iconId, rewardType;
    public string rewardTypeName = "";
    public int rewardValue, category, requirementType, requiredAmount;
    public bool isUnlocked, isCollected;
    public int index;
    public double progress;
}

sealed partial class PetItemCategory
{
    public int id, categoryType;
    public string title = "";
    public int index, iconId;
    public List<PetItem> items = [];
}

sealed partial class PetItem
{
    public int id;
    public string name = "";
    public int index, categoryItem, iconId, price;
    public bool isUnlocked, isEquipped;
    public double tumboCharactersPositionY, tumboScale = 1;
    public string atlasReference = "";
    public List<Equipment> equipments = [];
}

sealed partial class Equipment
{
    public int id;
    /// <summary>The kind of pet that this piece fits; 0 fits every pet. It is stored but not sent: a pupil gets only the pieces for their own pet.</summary>
    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingDefault)]
    public int tumboId;
    public int iconId;
    public string name = "";
    public int section, orderLayer;
    public double axisX, axisY, scaleX = 1, scaleY = 1, rotation;
    public int iconIndex;
    /// <summary>Set only in responses to a pupil.</summary>
    public Icon? icon;
}

sealed class Competition
{
    public int id;
    public string startDate = "", endDate = "", displayedTitle = "", description = "";
    public List<Result> winners = [];
    public List<Gift> gifts = [];
    public bool isOngoing;
    public string eventDuration = "";
    public string url = "";
    /// <summary>The address of the certificate that participants get after the last day. As in <see cref="url"/>, "{res}/" stands for the documents of the course.</summary>
    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingDefault)]
    public string? certificate;
}

sealed class Result
{
    public int id, studentId;
    public string displayedTitle = "", level = "";
    public int score;
    public Gift gift = new();
    public string endDate = "";
    public int studentRank;
    public string studentName = "";
    public int avatarId;
    public int avatarAtlasRef;
    public string certificateUrl = "";
    /// <summary>The day on which places and prizes will be known; "" once they are.</summary>
    public string decidedOn = "";
}

sealed partial class Gift
{
    public int giftIconId;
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

sealed class Sighting
{
    public bool first;
}
