using Norvel.Accounts;
using Norvel.App;
using Norvel.Play;
using Norvel.Shell.Hub;

namespace Norvel.Rewards;

/// <summary>
/// Counts the pupil's time and keeps what was earned on the device until the back-end has it, from the moment a pupil enters
/// the program.
/// </summary>
public sealed partial class UserProgressTracker : AppSystem, ITick
{
    PlayerModels? playerModels;
    // Time is counted in whole seconds: what the last one was too long is left out of the next.
    float elapsedTime, surplus;
    int pupil;

    /// <summary>Seconds between two looks at the progress.</summary>
    public float timeMark = 30;

    /// <summary>Only <see cref="StartChecker"/> starts it.</summary>
    public override void StartSystem() { }

    public void StartChecker() => IsRun = true;
    public void StopChecker() => IsRun = false;
    public void ResetElapsedTime() => elapsedTime = 0;

    public void InitializeSystem()
    {
        playerModels = Application.GetPlayerModel();
        var now = playerModels?.currentStudent?.id ?? 0;
        if (now == pupil) SaveLocalData();
        elapsedTime = 0;
        // The counters of another pupil must not be saved under this one's name.
        if (now != pupil && playerModels != null) playerModels.achievements = null;
        pupil = now;
        newlyUnlockedRewards.Clear();
        unseenRewards.Clear();
    }

    /// <summary>Reports what the device has kept. Call it when a pupil enters, before the pupil's own records are fetched.</summary>
    public void CheckForLocalData(Action inThen)
    {
        canStartUnlockingReward = true;
        if (IsKept(pupil)) UpdateAchievements(_ => inThen());
        else inThen();
    }

    /// <summary>The back-end's counters take the place of the device's own, with what it hasn't heard of yet.</summary>
    /// <param name="inLacksResults">Some were still on the device when the back-end was asked.</param>
    public void Replace(PlayerModels inModels, AchievementsModel inNow, bool inLacksResults = false)
    {
        SaveLocalData();
        PendingGains.Read(inModels.playerPrefKeys.achievementsKey).gains.ForEach(inNow.Add);
        inModels.spending.TakeOff(inNow);
        inNow.Continue(inModels.achievements, inLacksResults || HasResults(inModels));
        inModels.achievements = inNow;
    }

    static bool HasResults(PlayerModels inModels) => PendingScores.Read(inModels.playerPrefKeys.scoreKey).Count > 0;

    bool IsLearning => IsRun && !Application.CurrentScene.IsOfParents();

    public void Tick()
    {
        if (IsLearning)
        {
            elapsedTime += PlayClock.Awake;
            if (elapsedTime >= timeMark) CheckProgress();
        }
        // Afterwards: a report begins the time until the next look anew.
        LetKeptGo();
    }

    /// <param name="inCallback">What comes after the check.</param>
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

    /// <summary>Marks the chapter that is played once all of it is done, and counts it in the same moment: both happen once.</summary>
    public void CountChapter()
    {
        if (playerModels is not { achievements: { } achievements, selectedChapter: { isDone: false, IsComplete: true } chapter }) return;
        chapter.isDone = true;
        if (chapter.wasFinished) return;
        achievements.finishedChapters++;
        canStartUnlockingReward = true;
    }

    /// <summary>Moves the time into the pupil's counters.</summary>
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

    /// <summary>Tells the back-end what the pupil has done, and takes over its counters: another device may have changed them.</summary>
    /// <param name="inDone">Whether it knows all that was earned and eaten. Another pupil may play by then.</param>
    public void UpdateAchievements(Action<bool>? inDone = null)
    {
        isOwing = false;
        SaveLocalData();
        if (playerModels?.currentStudent is { } reporting) Outbox.Send(reporting.id, inDone);
        else inDone?.Invoke(true);
    }

    /// <summary>The back-end has told how much a pupil has.</summary>
    internal void Hear(int inPupil, AchievementsModel inNow, bool inLacksResults)
    {
        if (inPupil != pupil || playerModels is not { } models || models.currentStudent?.id != pupil) return;
        Replace(models, inNow, inLacksResults);
        // What found no answer the last time was counted here and there.
        GetPanel<LobbyHUDPanel>()?.ShowLower();
    }

    /// <summary>The pupil's from now on, whatever becomes of the program.</summary>
    /// <param name="inNumber">Under it nothing is paid twice.</param>
    public void Earn(RewardTypes inType, int inAmount, string inNumber)
    {
        SaveLocalData();
        playerModels?.achievements?.AddCollectables(inType, inAmount);
        SaveLocalData(inNumber);
        isOwing = true;
    }

    /// <summary>What was earned survives the end of the program.</summary>
    public void SaveLocalData(string inNumber = "")
    {
        if (playerModels is not { achievements: { } achievements } models || models.playerPrefKeys.achievementsKey.Length == 0) return;
        UpdateTime();
        PendingGains.Current.Keep(models.playerPrefKeys.achievementsKey, achievements, inNumber);
    }

    /// <summary>The program ends.</summary>
    protected override void OnDestroyed()
    {
        SaveLocalData();
        base.OnDestroyed();
    }

    public override void ReleaseReferences() => playerModels = null;
}
