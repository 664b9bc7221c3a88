using Norvel.App;

namespace Norvel.Rewards.Trophies;

public enum AchievementSectionType
{
    /// <summary>The first trophy of each category that the pupil hasn't won yet.</summary>
    CurrentAchievements = 0,
    /// <summary>The trophies that follow after the current ones.</summary>
    NextAchievements = 1,
    CompletedAchievements = 2,
    /// <summary>Not used: a tab without trophies shows a note.</summary>
    EmptySection = 3
}

/// <summary>Finds the pupil's trophies by their current progress.</summary>
static class TrophyShelf
{
    /// <summary>
    /// Returns the trophies of a tab. Those with the most progress come first; among the ones that were won, those that can be collected.
    /// </summary>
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

    /// <summary>Returns the trophy with the most progress that isn't won yet; null when all are won.</summary>
    public static RewardModel? GetNearest(IReadOnlyList<RewardCategoryModel> inCategories) =>
        inCategories.SelectMany(static category => category.rewards).Where(static reward => ProgressOf(reward) < 1).MaxBy(ProgressOf);

    public static int CountUnclaimed(IEnumerable<RewardCategoryModel> inCategories) =>
        inCategories.Sum(static category => category.rewards.Count(static reward => reward is { isUnlocked: true, isCollected: false }));

    /// <summary>Returns the progress of a trophy from 0 to 1. Also unlocks the trophy if that is 1.</summary>
    public static float ProgressOf(RewardModel inReward) =>
        Application.GetPlayerModel()?.achievements is { } counters ? inReward.GetProgress(counters) : inReward.isUnlocked ? 1 : 0;
}
