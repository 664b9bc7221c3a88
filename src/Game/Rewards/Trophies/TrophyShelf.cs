using Norvel.App;

namespace Norvel.Rewards.Trophies;

public enum AchievementSectionType
{
    /// <summary>The one trophy of each category that the pupil is working on.</summary>
    CurrentAchievements = 0,
    /// <summary>What comes after it.</summary>
    NextAchievements = 1,
    CompletedAchievements = 2
}

/// <summary>How a pupil's trophies stand at this moment.</summary>
static class TrophyShelf
{
    /// <summary>The nearest first; of those that are won, first what waits to be collected.</summary>
    public static List<RewardModel> Get(AchievementSectionType inSection, IReadOnlyList<RewardCategoryModel> inCategories)
    {
        var current = inCategories.Select(static category => category.rewards.Find(static reward => ProgressOf(reward) < 1)).OfType<RewardModel>().ToList();
        var others = inCategories.SelectMany(static category => category.rewards).Except(current);
        return inSection switch
        {
            AchievementSectionType.CurrentAchievements => [.. current.OrderByDescending(ProgressOf)],
            AchievementSectionType.NextAchievements => [.. others.Where(static reward => !reward.isUnlocked).OrderByDescending(ProgressOf)],
            _ => [.. others.Where(static reward => reward.isUnlocked).OrderBy(static reward => reward.isCollected)]
        };
    }

    /// <summary>None when all of them are won.</summary>
    public static RewardModel? GetNearest(IReadOnlyList<RewardCategoryModel> inCategories) =>
        inCategories.SelectMany(static category => category.rewards).Where(static reward => ProgressOf(reward) < 1).MaxBy(ProgressOf);

    public static int CountUnclaimed(IEnumerable<RewardCategoryModel> inCategories) =>
        inCategories.Sum(static category => category.rewards.Count(static reward => reward is { isUnlocked: true, isCollected: false }));

    /// <summary>0 to 1. What is reached is unlocked by this.</summary>
    public static float ProgressOf(RewardModel inReward) =>
        Application.GetPlayerModel()?.achievements is { } counters ? inReward.GetProgress(counters) : inReward.isUnlocked ? 1 : 0;
}
