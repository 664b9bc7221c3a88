using Norvel.Accounts;
using Norvel.Accounts.Care;
using Norvel.App;
using Norvel.Messages.Notifications;
using Norvel.Pet;
using Norvel.Pet.Home;
using Norvel.Play;
using Norvel.Server;
using Norvel.Shell.Hub;
using Norvel.Ui;

namespace Norvel.Rewards;

/// <summary>Has the back-end pay for rewards, for all screens on which a pupil collects them. It pays each once, however often it is asked.</summary>
public sealed class UserAchievementsSystem : AppSystem
{
    /// <summary>With this status in its body an answer brings no counters that the device should take over.</summary>
    const int KeepCounters = 201;

    public struct AchievementRequestResult
    {
        public string message;
        public int status;
        public AchievementsModel? achievement;
    }

    // One after the other: every answer replaces the pupil's counters.
    readonly Queue<(IReadOnlyList<RewardModel> rewards, Action<bool> done)> waiting = [];
    readonly HashSet<RewardModel> pending = [];
    bool isCollecting;

    /// <summary>Asked for, and not answered yet.</summary>
    public bool IsPending(RewardModel inReward) => pending.Contains(inReward);

    /// <summary>The pupil goes on meanwhile.</summary>
    /// <param name="inDone">Whether the rewards are the pupil's now. If not, the pupil has been told.</param>
    public void Collect(IReadOnlyList<RewardModel> inRewards, Action<bool> inDone)
    {
        this.LeaveTrace("Collect Reward");
        pending.UnionWith(inRewards);
        waiting.Enqueue((inRewards, inDone));
        if (!isCollecting) CollectNext();
    }

    void CollectNext()
    {
        isCollecting = waiting.TryDequeue(out var next);
        if (!isCollecting || Application.GetPlayerModel() is not { currentStudent: { } pupil } models) return;
        void End(bool inIsPaid)
        {
            if (IsDestroyed) return;
            Answer(next, inIsPaid);
            // What would fail as well needs no second message.
            while (!inIsPaid && waiting.TryDequeue(out var other)) Answer(other, false);
            CollectNext();
        }
        // What was earned and eaten before comes first: the counters that come back must know of it.
        Need<TumboManager>().UpdateTumboServerData(isKnown =>
        {
            if (isKnown) Ask(models, pupil, next.rewards, End, inMayRepeat: true);
            else Fail("", End);
        });
    }

    void Answer((IReadOnlyList<RewardModel> rewards, Action<bool> done) inCollection, bool inIsPaid)
    {
        pending.ExceptWith(inCollection.rewards);
        inCollection.done(inIsPaid);
    }

    void Ask(PlayerModels inModels, UserModel inPupil, IReadOnlyList<RewardModel> inRewards, Action<bool> inEnd, bool inMayRepeat)
    {
        var request = DataBaseManager.CreatePostRequest(inRewards.Count == 1 ? ApiList.CollectReward(inPupil.id, inRewards[0].id) : ApiList.CollectRewards(inPupil.id));
        if (inRewards.Count > 1) request.form.AddList("rewardsId", inRewards.Select(static reward => reward.id));
        DataBaseManager.LogRequestBody(request);
        DataBaseManager.SendRequest(request, reply =>
        {
            if (inModels.currentStudent?.id != inPupil.id) return;
            var result = Json.Read<AchievementRequestResult>(reply);
            foreach (var reward in inRewards) reward.isUnlocked = reward.isCollected = true;
            if (result.status != KeepCounters && result.achievement != null) Need<UserProgressTracker>().Replace(inModels, result.achievement);
            // The screen from which rewards would fly to their counter is gone.
            if (IsDestroyed) ShowCounts();
            inEnd(true);
        }, error =>
        {
            Host.Log.Error("Request failed: " + error);
            if (inModels.currentStudent?.id != inPupil.id) return;
            var status = DataBaseManager.GetStatusCode(error);
            // No answer says nothing about the payment.
            if (inMayRepeat && status.Length == 0) Ask(inModels, inPupil, inRewards, inEnd, inMayRepeat: false);
            else Fail(status, inEnd);
        }, skipLock: true);
    }

    /// <summary>Shows the new counts on whichever screen is open.</summary>
    public static void ShowCounts()
    {
        var scenes = GameHost.Current.Scenes;
        foreach (var counters in scenes.Additive.Prepend(scenes.Active).SelectMany(static scene => scene.GetAll<PupilCounters>(inInactive: true))) counters.Refresh();
        Application.GetPanel<TumboMainPanel>()?.UpdateVisuals();
        Application.GetPanel<HomePanel>()?.CheckRewards();
        Application.GetSystem<InAppNotificationSystem>()?.SetUnseenNotifications();
    }

    /// <summary>Says what went wrong, unless the back-end was busy: then the pupil has been told.</summary>
    void Fail(string inStatus, Action<bool> inEnd)
    {
        if (inStatus == CareVerbs.NotFound) this.LeaveWhenGone(static () => SayFailed("TapOnceMore"));
        else if (inStatus != DataBaseManager.BusyStatus && !IsDestroyed) SayFailed("TapOnceMore");
        inEnd(false);
    }

    /// <summary>Wherever the pupil is by now. Parents have asked for nothing.</summary>
    public static void SayFailed(string inTextId)
    {
        if (Application.CurrentScene.IsOfParents()) return;
        if (Application.CurrentScene == PlayerSceneName.InGame) PlayMessages.Say(inTextId, PopUpIconType.Error);
        else Need<PlayerPopUpsSystem>().QuickError(UiTexts.Get(inTextId));
    }

    public override void ReleaseReferences() => waiting.Clear();
}
