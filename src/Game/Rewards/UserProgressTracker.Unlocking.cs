using Norvel.App;
using Norvel.Rewards.AfterPlay;
using Norvel.Server;
using Norvel.Shell.Hub;

namespace Norvel.Rewards;

// What the pupil has reached: the back-end hears of it, and after an exercise the pupil sees it.
partial class UserProgressTracker
{
    /// <summary>Reached, but not confirmed by the back-end.</summary>
    readonly List<RewardModel> newlyUnlockedRewards = [];
    /// <summary>Reached in play, but not shown to the pupil. What is reached elsewhere waits among the trophies.</summary>
    readonly List<RewardModel> unseenRewards = [];
    bool isReporting;

    /// <summary>Whether a look at the progress may speak of what was reached. It may not while a question is being answered.</summary>
    public bool canStartUnlockingReward;

    public void UnlockRewards()
    {
        if (playerModels is not { achievements: { } counters } models) return;
        foreach (var reward in models.lockedRewards.ToArray())
        {
            reward.TryUnlock(counters);
            // A screen that shows how far it is may have unlocked it in passing.
            if (!reward.isUnlocked) continue;
            models.lockedRewards.Remove(reward);
            newlyUnlockedRewards.Add(reward);
            if (Application.CurrentScene == PlayerSceneName.InGame) unseenRewards.Add(reward);
        }
        foreach (var category in models.rewardCategories) category.finishedAchievements = category.rewards.Count(static reward => reward.isUnlocked);
        GetPanel<HomePanel>()?.CheckRewards();
    }

    /// <summary>One after the other. What finds no answer waits for the next look; collecting unlocks, too.</summary>
    void RequestUnlockingRewards()
    {
        if (isReporting || newlyUnlockedRewards.Count == 0 || playerModels?.currentStudent is not { } student) return;
        isReporting = true;
        var reward = newlyUnlockedRewards[0];
        var request = DataBaseManager.CreatePostRequest(ApiList.UnlockReward(student.id, reward.id));
        request.sort = RequestSort.Silent;
        DataBaseManager.LogRequestBody(request);
        DataBaseManager.SendRequest(request, _ =>
        {
            isReporting = false;
            newlyUnlockedRewards.Remove(reward);
            RequestUnlockingRewards();
        }, _ =>
        {
            isReporting = false;
            // What is refused for ever holds up no other.
            if (newlyUnlockedRewards.Remove(reward)) newlyUnlockedRewards.Add(reward);
        }, skipLock: true);
    }

    /// <summary>What the pupil has reached in play comes before what follows.</summary>
    public void ShowReached(Action inThen)
    {
        canStartUnlockingReward = true;
        CheckProgress(() =>
        {
            inThen();
            canStartUnlockingReward = false;
        });
    }

    /// <summary>After an exercise the pupil collects what was reached, and goes on from there.</summary>
    void CallSceneRewardsManager(Action inCallbackAction)
    {
        if (Application.CurrentScene != PlayerSceneName.InGame) unseenRewards.Clear();
        // A question that was left half-way showed none; they may have been found among the trophies since.
        unseenRewards.RemoveAll(static reward => reward.isCollected);
        if (unseenRewards.Count == 0)
        {
            inCallbackAction();
            return;
        }
        AddressableScenesSystem.OpenScene(AddressableScenesList.UnlockReward, () =>
        {
            canStartUnlockingReward = false;
            var panel = Need<UnlockedRewardsPanel>();
            panel.AssignRewards([.. unseenRewards]);
            unseenRewards.Clear();
            panel.ShowRewards(inCallbackAction);
        });
    }
}
