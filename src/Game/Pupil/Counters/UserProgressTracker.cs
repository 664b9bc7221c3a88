using Norvel.App;
using Norvel.Pupil.Unsent;

namespace Norvel.Pupil.Counters;

/// <summary>
/// Counts the pupil's time, and stores on this device what the pupil has earned until the back-end has it. Starts when a pupil enters the
/// program.
/// </summary>
public sealed partial class UserProgressTracker : AppSystem, ITick
{
    PlayerModels? playerModels;
    // Time is counted in whole seconds, rounded up. What was counted too much is subtracted the next time.
    float elapsedTime, surplus;
    int pupil;

    /// <summary>Seconds between two checks of the progress.</summary>
    public float timeMark = 30;

    /// <summary>Does nothing, because only <see cref="StartChecker"/> starts this system.</summary>
    public override void StartSystem() { }

    public void StartChecker() => IsRun = true;
    /// <summary>Called when the current pupil is deleted: nothing more is counted or stored for them.</summary>
    public void StopChecker() => (IsRun, playerModels) = (false, null);
    public void ResetElapsedTime() => elapsedTime = 0;

    public void InitializeSystem()
    {
        playerModels = Application.GetPlayerModel();
        var now = playerModels?.PupilId ?? 0;
        if (now == pupil) SaveLocalData();
        elapsedTime = 0;
        // The counters of another pupil must not be stored as those of this one.
        if (now != pupil && playerModels != null) playerModels.achievements = null;
        pupil = now;
        newlyUnlockedRewards.Clear();
        unseenRewards.Clear();
    }

    /// <summary>Sends what is stored on this device. Must be called when a pupil enters, before the pupil's records are loaded.</summary>
    public void CheckForLocalData(Action inThen)
    {
        canStartUnlockingReward = true;
        if (IsKept(pupil)) UpdateAchievements(_ => inThen());
        else inThen();
    }

    /// <summary>Replaces the device's counters with those of the back-end, and adds what the back-end doesn't have yet.</summary>
    /// <param name="inLacksResults">Whether some results were still stored on this device when the back-end was asked.</param>
    public void Replace(PlayerModels inModels, AchievementsModel inNow, bool inLacksResults = false)
    {
        SaveLocalData();
        PendingGains.Read(inModels.PupilId).gains.ForEach(inNow.Add);
        inModels.spending.TakeOff(inNow);
        inNow.Continue(inModels.achievements, inLacksResults || HasResults(inModels));
        inModels.achievements = inNow;
    }

    static bool HasResults(PlayerModels inModels) => PendingScores.Read(inModels.PupilId).Count > 0;

    bool IsLearning => IsRun && !Application.CurrentScene.IsOfParents();

    public void Tick()
    {
        if (IsLearning)
        {
            elapsedTime += SessionTimer.Attended;
            if (elapsedTime >= timeMark) CheckProgress();
        }
        // This must come after the check: sending sets the elapsed time to 0, and the check would be postponed.
        LetKeptGo();
    }

    /// <param name="inCallback">Called after the check, once the pupil has seen the reached trophies.</param>
    public void CheckProgress(Action? inCallback = null)
    {
        if (playerModels?.achievements != null)
        {
            CountChapter();
            SaveLocalData();
            UnlockRewards();
        }
        if (canStartUnlockingReward)
        {
            if (newlyUnlockedRewards.Count > 0) CallLater(nameof(RequestUnlockingRewards), RequestUnlockingRewards, 0.1f);
            if (inCallback != null)
            {
                CallSceneRewardsManager(inCallback);
                return;
            }
        }
        inCallback?.Invoke();
    }

    /// <summary>
    /// Marks the current chapter once all of it is done. The chapter is counted at the same moment, so that it is counted only once.
    /// </summary>
    public void CountChapter()
    {
        if (playerModels is not { achievements: { } achievements, selectedChapter: { isDone: false, IsComplete: true } chapter }) return;
        chapter.isDone = true;
        if (chapter.wasFinished) return;
        achievements.finishedChapters++;
        canStartUnlockingReward = true;
    }

    /// <summary>Adds the elapsed time to the pupil's counters.</summary>
    public void UpdateTime()
    {
        if (playerModels?.achievements is not { } achievements) return;
        var seconds = (int)MathF.Ceiling(elapsedTime - surplus);
        surplus += seconds - elapsedTime;
        elapsedTime = 0;
        achievements.timeIncrement += seconds;
        achievements.sessionTime += seconds;
        achievements.totalTime += seconds;
        achievements.SetLongestSession();
    }

    /// <summary>Sends what the pupil has done, and takes over the back-end's counters, which another device may have changed.</summary>
    /// <param name="inDone">Called with true if the back-end has everything that was earned and eaten. Another pupil may be playing by then.</param>
    public void UpdateAchievements(Action<bool>? inDone = null)
    {
        isOwing = false;
        SaveLocalData();
        if (playerModels?.currentStudent is { } reporting) Outbox.Send(reporting.id, inDone);
        else inDone?.Invoke(true);
    }

    /// <summary>Called when the back-end has sent the counters of a pupil.</summary>
    internal void ApplyCounters(int inPupil, AchievementsModel inNow, bool inLacksResults)
    {
        if (inPupil != pupil || playerModels is not { } models || models.currentStudent?.id != pupil) return;
        Replace(models, inNow, inLacksResults);
        // Gains whose response got lost were counted twice until now, on this device and at the back-end. So the counts can get lower.
        GetPanel<LobbyHUDPanel>()?.ShowLower();
    }

    /// <summary>Gives the current pupil a reward, and stores it at once so that it isn't lost if the program is killed.</summary>
    /// <param name="inNumber">The number of the reward. The back-end pays each number only once.</param>
    public void Earn(RewardTypes inType, int inAmount, string inNumber)
    {
        SaveLocalData();
        playerModels?.achievements?.AddCollectables(inType, inAmount);
        SaveLocalData(inNumber);
        isOwing = true;
    }

    /// <summary>Stores what was earned, so that it isn't lost when the program ends.</summary>
    public void SaveLocalData(string inNumber = "")
    {
        if (playerModels is not { achievements: { } achievements, currentStudent: { } student }) return;
        UpdateTime();
        PendingGains.Current.StoreNew(student.id, achievements, inNumber);
    }

    /// <summary>Stores the progress when the program ends.</summary>
    protected override void OnDestroyed()
    {
        SaveLocalData();
        base.OnDestroyed();
    }

    public override void ReleaseReferences() => playerModels = null;
}
