using Norvel.Data.Cache;

namespace Norvel.Data;

public enum RewardTypes { None = 0, Donuts = 1, Cakes = 2, Coins = 3 }

/// <summary>What a reward or an avatar requires of the pupil.</summary>
public enum RequirementTypes
{
    None = 0, Time = 1, ContinuousTime = 2, CorrectQuestion = 3, ComboCorrectQuestion = 4, TumboLevel = 5, FinishedChapter = 6,
}

/// <summary>A goal for pupils, and the reward for reaching it.</summary>
public sealed class RewardModel : AppModel
{
    /// <summary>The stars with which the pet reaches its next level, as in the back-end.</summary>
    const int StarsPerLevel = 60;

    public int id;
    public string title = "";
    public string description = "";
    public int iconId;
    public string rewardTypeName = "";
    public int rewardType;
    public int rewardValue;
    public int category;
    public int requirementType;
    public int requiredAmount;
    public bool isUnlocked;
    public bool isCollected;
    public int index;
    /// <summary>How much of the requirement is reached, as a fraction; 0 or -1 while it was never calculated.</summary>
    public float progress;
    public string secondDescription = "";

    /// <summary>Raised when the progress of a time requirement was calculated.</summary>
    public event Action? OnUpdateReward;

    public RewardModel() { }

    public RewardModel(int inAchievementId)
    {
        progress = -1;
        id = inAchievementId;
    }

    public RewardTypes RewardType { get => (RewardTypes)rewardType; set => rewardType = (int)value; }
    public RequirementTypes RequirementType { get => (RequirementTypes)requirementType; set => requirementType = (int)value; }

    /// <summary>The sort order: rewards to collect first, then locked ones, then collected ones.</summary>
    public int Order => (isUnlocked, isCollected) switch
    {
        (true, false) => -1,
        (false, false) => 0,
        (true, true) => 1,
        (false, true) => 2,
    };

    /// <summary>Calculates the progress, and returns true if that has just unlocked the reward.</summary>
    public bool TryUnlock(AchievementsModel inAchievements)
    {
        if (isUnlocked) return false;
        int? reached = RequirementType switch
        {
            RequirementTypes.None => null,
            RequirementTypes.Time => inAchievements.totalTime,
            RequirementTypes.ContinuousTime => inAchievements.longestSessionTime,
            RequirementTypes.CorrectQuestion => Math.Max(inAchievements.totalQuestions, inAchievements.mostQuestions),
            RequirementTypes.ComboCorrectQuestion => inAchievements.bestQuestionCombo,
            // The stars fall when an exam is taken again, but the level stays.
            RequirementTypes.TumboLevel => Math.Max(inAchievements.stars, (inAchievements.tumboLevel - 1) * StarsPerLevel),
            RequirementTypes.FinishedChapter => inAchievements.finishedChapters,
            _ => -1,
        };
        if (reached is not { } amount) return isUnlocked = true;
        if (amount < 0) return false;

        // The pet starts at level 1, so that level doesn't count.
        var needed = RequirementType == RequirementTypes.TumboLevel ? (requiredAmount - 1) * StarsPerLevel : requiredAmount;
        // A requirement of 0 is always met.
        progress = needed > 0 ? (float)amount / needed : 1;
        if (RequirementType is RequirementTypes.Time or RequirementTypes.ContinuousTime) OnUpdateReward?.Invoke();
        return isUnlocked = progress >= 1;
    }

    public float GetProgress(AchievementsModel inAchievements) => isUnlocked || TryUnlock(inAchievements) ? 1 : progress;

    public override string ToJson() => Json.Write(this);
    public override Form ToForm() => new()
    {
        { "id", id }, { "index", index }, { "rewardType", rewardType }, { "amount", rewardValue }, { "title", title },
        { "description", description }, { "category", category }, { "iconId", iconId },
        { "requirementType", requirementType }, { "requiredAmount", requiredAmount },
    };
    public override int GetId() => id;
    public override string GetUri(bool includeBase) => ApiList.UserReward(includeBase);
}

public sealed class RewardCategoryModel : AppModel
{
    public int id;
    public string title = "";
    public string description = "";
    public int index;
    public int iconId;
    public int finishedAchievements;
    public int allAchievements;
    public List<RewardModel> rewards = [];

    public RewardCategoryModel() { }
    public RewardCategoryModel(int inChapterId)
    {
        id = inChapterId;
        RowCaches.AchievementCategoryModelCache.LoadFromCache(this);
    }

    public RewardCategoryModel(string inTitle, string inDescription, int inIndex, int inIconId)
    {
        title = inTitle;
        description = inDescription;
        index = inIndex;
        iconId = inIconId;
    }

    /// <summary>The fraction of the category's rewards that are unlocked.</summary>
    public float Progress => allAchievements > 0 ? (float)rewards.Count(reward => reward.isUnlocked) / allAchievements : 0;

    public override string ToJson() => Json.Write(this);
    public override Form ToForm() => new()
    {
        { "id", id }, { "title", title }, { "description", description }, { "index", index }, { "iconId", iconId },
    };
    public override int GetId() => id;
    public override string GetUri(bool includeBase) => ApiList.UserReward(includeBase);
}
