using Norvel.App;
using Norvel.Server;

namespace Norvel.Pupil.Counters;

// Reports the trophies that the pupil has reached to the back-end, and shows them to the pupil after an exercise.
partial class UserProgressTracker
{
    /// <summary>Trophies that the pupil has reached, but the back-end hasn't confirmed.</summary>
    readonly List<RewardModel> newlyUnlockedRewards = [];
    /// <summary>Trophies that the pupil has reached in play and hasn't seen yet. Those reached elsewhere can be found among the trophies.</summary>
    readonly List<RewardModel> unseenRewards = [];
    bool isReporting;

    /// <summary>Whether a progress check may report reached trophies. After the first exercise, only the end of an exercise or a chapter allows it.</summary>
    public bool canStartUnlockingReward;

    /// <summary>Raised when the trophies that the pupil can collect may have changed.</summary>
    public event Action? OnTrophiesChecked;

    public void UnlockRewards()
    {
        if (playerModels is not { achievements: { } counters } models) return;
        foreach (var reward in models.lockedRewards.ToArray())
        {
            reward.TryUnlock(counters);
            // A screen that shows the trophy's progress may have unlocked it already.
            if (!reward.isUnlocked) continue;
            models.lockedRewards.Remove(reward);
            newlyUnlockedRewards.Add(reward);
            if (Application.CurrentScene == PlayerSceneName.InGame) unseenRewards.Add(reward);
        }
        foreach (var category in models.rewardCategories) category.finishedAchievements = category.rewards.Count(static reward => reward.isUnlocked);
        OnTrophiesChecked?.Invoke();
    }

    /// <summary>
    /// Reports reached trophies to the back-end, one after the other. If a request fails, the rest is reported after the next check of the
    /// progress. When a pupil collects a trophy before that, the back-end unlocks it as well.
    /// </summary>
    void RequestUnlockingRewards()
    {
        if (isReporting || newlyUnlockedRewards.Count == 0 || playerModels?.currentStudent is not { } student) return;
        isReporting = true;
        var reward = newlyUnlockedRewards[0];
        var request = DataBaseManager.CreatePostRequest(ApiList.UnlockReward(student.id, reward.id));
        request.sort = RequestSort.Silent;
        DataBaseManager.SendRequest(request, _ =>
        {
            isReporting = false;
            newlyUnlockedRewards.Remove(reward);
            RequestUnlockingRewards();
        }, _ =>
        {
            isReporting = false;
            // The trophy moves to the end of the list, so that one that is always refused doesn't hold up the others.
            if (newlyUnlockedRewards.Remove(reward)) newlyUnlockedRewards.Add(reward);
        });
    }

    /// <summary>Shows the trophies that the pupil has reached in play, and then calls back.</summary>
    public void ShowReached(Action inThen)
    {
        canStartUnlockingReward = true;
        CheckProgress(() =>
        {
            inThen();
            canStartUnlockingReward = false;
        });
    }

    /// <summary>After an exercise, lets the pupil collect the trophies that were reached, and then calls back.</summary>
    void CallSceneRewardsManager(Action inCallbackAction)
    {
        if (Application.CurrentScene != PlayerSceneName.InGame) unseenRewards.Clear();
        // A pupil who has left an exercise early wasn't shown these trophies, but may have collected them elsewhere since.
        unseenRewards.RemoveAll(static reward => reward.isCollected);
        if (unseenRewards.Count == 0)
        {
            inCallbackAction();
            return;
        }
        AddressableScenesSystem.OpenScene(AddressableScenesList.UnlockReward, () =>
        {
            canStartUnlockingReward = false;
            var panel = Application.Panels.OfType<IShowsTrophies>().First();
            panel.AssignRewards([.. unseenRewards]);
            unseenRewards.Clear();
            panel.ShowRewards(inCallbackAction);
        });
    }
}
