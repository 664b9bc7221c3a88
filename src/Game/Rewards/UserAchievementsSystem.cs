using Norvel.App;
using Norvel.Play;
using Norvel.Pupil;
using Norvel.Pupil.Counters;
using Norvel.Pupil.Pet;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Rewards;

/// <summary>
/// Asks the back-end to pay the rewards that a pupil collects. The back-end pays each reward only once, even if the request is repeated.
/// </summary>
public sealed class UserAchievementsSystem : AppSystem
{
    /// <summary>A response with this status in its body contains no counters for the device.</summary>
    const int KeepCounters = 201;

    public struct AchievementRequestResult
    {
        public string message;
        public int status;
        public AchievementsModel? achievement;
    }

    // These requests are sent one after the other, because every response replaces the pupil's counters.
    readonly Queue<(IReadOnlyList<RewardModel> rewards, Action<bool> done)> waiting = [];
    readonly HashSet<RewardModel> pending = [];
    bool isCollecting;

    /// <summary>True while the request for this reward has no response yet.</summary>
    public bool IsPending(RewardModel inReward) => pending.Contains(inReward);

    /// <summary>Collects rewards. The pupil can go on meanwhile.</summary>
    /// <param name="inDone">Called with true if the pupil has got the rewards. If not, a message has already told the pupil.</param>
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
            // The waiting requests would fail, too. They end here, so that the pupil sees only one message.
            while (!inIsPaid && waiting.TryDequeue(out var other)) Answer(other, false);
            CollectNext();
        }
        // What was earned and eaten before is sent first, so that the counters in the response include it.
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
        DataBaseManager.SendRequest(request, reply =>
        {
            if (inModels.currentStudent?.id != inPupil.id) return;
            var result = Json.Read<AchievementRequestResult>(reply);
            foreach (var reward in inRewards) reward.isUnlocked = reward.isCollected = true;
            if (result.status != KeepCounters && result.achievement != null) Need<UserProgressTracker>().Replace(inModels, result.achievement);
            // If the screen was closed, no rewards fly to the counters. They are updated here instead.
            if (IsDestroyed) IShowsCounts.Update();
            inEnd(true);
        }, error =>
        {
            Host.Log.Error("Request failed: " + error);
            if (inModels.currentStudent?.id != inPupil.id) return;
            var status = DataBaseManager.GetStatusCode(error);
            // Without a response, the reward may have been paid or not. A second request does no harm.
            if (inMayRepeat && status.Length == 0) Ask(inModels, inPupil, inRewards, inEnd, inMayRepeat: false);
            else Fail(status, inEnd);
        }, skipLock: true);
    }

    /// <summary>Tells the pupil what went wrong, unless the back-end was busy: the pupil already knows that.</summary>
    void Fail(string inStatus, Action<bool> inEnd)
    {
        if (inStatus == GoneVerbs.NotFound) this.LeaveWhenGone(static () => SayFailed("TapOnceMore"));
        else if (inStatus != DataBaseManager.BusyStatus && !IsDestroyed) SayFailed("TapOnceMore");
        inEnd(false);
    }

    /// <summary>Shows an error on whichever screen the pupil is by now. If it is a parent's screen, nothing is shown.</summary>
    public static void SayFailed(string inTextId)
    {
        if (Application.CurrentScene.IsOfParents()) return;
        if (Application.CurrentScene == PlayerSceneName.InGame) PlayMessages.Show(inTextId, PopUpIconType.Error);
        else Need<PlayerPopUpsSystem>().QuickError(UiTexts.Get(inTextId));
    }

    public override void ReleaseReferences() => waiting.Clear();
}
