using System.Text.Json;
using Norvel.App;
using Norvel.Play;
using Norvel.Server;

namespace Norvel.Rewards;

/// <summary>
/// Counts the pupil's time and keeps what was earned on the device until the back-end has it, from the moment a pupil enters
/// the program.
/// </summary>
public sealed partial class UserProgressTracker : AppSystem, ITick
{
    PlayerModels? playerModels;
    AchievementsData localData;
    (RewardTypes type, int amount) held;
    // Time is counted in whole seconds: what the last one was too long is left out of the next.
    float elapsedTime, surplus;
    // Seconds of earlier starts, which no counter of this one holds.
    int olderTime;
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
        held = default;
        newlyUnlockedRewards.Clear();
        unseenRewards.Clear();
    }

    /// <summary>Reports what the device has kept. Call it when a pupil enters, before the pupil's own record is fetched.</summary>
    public void CheckForLocalData()
    {
        if (playerModels is not { currentStudent: not null } models) return;
        canStartUnlockingReward = true;
        localData = Read(models.playerPrefKeys.achievementsKey);
        olderTime = localData.timeCounter;
        // A report that is still out is part of what the device has kept: whatever becomes of it, this one includes it.
        models.report = new GainsReport(localData.report) { cakes = localData.collectedCandy, coins = localData.collectedCoins, donuts = localData.collectedDonuts };
        if (!localData.toUpdate) return;
        if (models.achievements is { } known)
        {
            known.ForgetTime(known.UnreportedTime);
            known.ForgetGains();
        }
        SendLocalData(models);
    }

    void SendLocalData(PlayerModels inModels, Action? inThen = null, bool inSkipLock = false, Action? inFailed = null)
    {
        var (sent, seconds) = (inModels.report, olderTime);
        localData.report = sent.number;
        Store(inModels.playerPrefKeys.achievementsKey);
        var request = DataBaseManager.CreatePostRequest(ApiList.Achievements(inModels.currentStudent!.id));
        request.form = (localData with { collectedCandy = sent.cakes, collectedCoins = sent.coins, collectedDonuts = sent.donuts }).ToForm();
        request.form.Add("report", sent.number);
        request.isSilent = true;
        DataBaseManager.LogRequestBody(request);
        sent.Leave();
        DataBaseManager.SendRequest(request, reply =>
        {
            // Another pupil may play by now. This one's next start asks again, which does no harm.
            if (inModels.report != sent) return;
            olderTime -= seconds;
            Replace(inModels, Json.Read<AchievementsModel>(reply));
            inThen?.Invoke();
            sent.End();
        }, error =>
        {
            Host.Log.Error("//. Update Achievements Failed: " + error);
            if (inModels.report != sent) return;
            inFailed?.Invoke();
            sent.End(inIsLeftOver: true);
        }, inSkipLock);
    }

    AchievementsData Read(string inKey)
    {
        if (Host.Settings.Get(inKey) is not { Length: > 0 } stored) return default;
        try
        {
            return Json.Read<AchievementsData>(stored);
        }
        catch (JsonException error)
        {
            Host.Log.Error($"Stored progress can't be read: {error.Message}");
            return default;
        }
    }

    /// <summary>The back-end's counters take the place of the device's own, which it has heard of.</summary>
    public void Replace(PlayerModels inModels, AchievementsModel inNow)
    {
        if (inModels.achievements is { } before)
        {
            // What was earned while the request was out.
            inNow.AddCollectables(RewardTypes.Cakes, before.gainedCakes);
            inNow.AddCollectables(RewardTypes.Coins, before.gainedCoins);
            inNow.AddCollectables(RewardTypes.Donuts, before.gainedDonuts);
            // The back-end doesn't know the results that wait on the device. They don't go up for this: an exam may be begun anew.
            if (PendingScores.Read(inModels.playerPrefKeys.scoreKey).Count > 0)
            {
                inNow.stars = Math.Max(inNow.stars, before.stars);
                inNow.totalExercises = Math.Max(inNow.totalExercises, before.totalExercises);
                inNow.totalQuestions = Math.Max(inNow.totalQuestions, before.totalQuestions);
            }
        }
        // Only who comes in tells the back-end of finished chapters.
        var known = inNow.finishedChapters;
        inModels.spending.TakeOff(inNow);
        inNow.Continue(inModels.achievements);
        inModels.achievements = inNow;
        inModels.report = new GainsReport();
        if (inNow.HasGains || inNow.finishedChapters > known || inNow.UnreportedTime + olderTime + held.amount > 0) SaveLocalData();
        else Host.Settings.Delete(inModels.playerPrefKeys.achievementsKey);
    }

    /// <summary>The back-end holds less than this device shows. What was earned here goes first.</summary>
    public void CorrectCounts() => ReportGains(() => AskForCounts(inSkipLock: true));

    /// <summary>Another device may have changed the counts, or an answer was lost: what the back-end says holds.</summary>
    /// <param name="inThen">Runs also when there is no answer, but not when another pupil plays by then.</param>
    public void AskForCounts(Action? inThen = null, bool inSkipLock = false)
    {
        if (playerModels is not { currentStudent: { } asked } models) return;
        var request = DataBaseManager.CreateGetRequest(ApiList.GetAchievements(asked.id));
        request.isSilent = true;
        DataBaseManager.SendRequestGeneric<AchievementsModel>(request, reply => End(reply.data), (_, _) => End(null), inSkipLock);

        void End(AchievementsModel? inCounts)
        {
            if (models.currentStudent?.id != asked.id) return;
            if (inCounts != null) Replace(models, inCounts);
            inThen?.Invoke();
        }
    }

    public void Tick()
    {
        // A parent who looks around is not learning.
        if (!IsRun || Application.CurrentScene is PlayerSceneName.ParentHome or PlayerSceneName.Authentication) return;
        elapsedTime += PlayClock.Awake;
        if (elapsedTime >= timeMark) CheckProgress();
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

    public void UpdateAchievements()
    {
        UpdateTime();
        ReportGains();
    }

    /// <summary>Once they have arrived, the copy on the device must not report them again.</summary>
    /// <param name="inThen">What may only follow once they have.</param>
    /// <param name="inFailed">Runs in place of it when they have not.</param>
    public void ReportGains(Action? inThen = null, Action? inFailed = null)
    {
        if (playerModels is not { currentStudent: not null, achievements: { } counters } models) return;
        if (models.report.IsOut)
        {
            models.report.Then(() => ReportGains(inThen, inFailed));
            return;
        }
        if (models.report.IsLeftOver)
        {
            // Only an answer that replaces the counters sets them right.
            UpdateTime();
            olderTime += counters.UnreportedTime;
            counters.ForgetTime(counters.UnreportedTime);
            SaveLocalData();
            models.report = models.report.Again();
            models.report.Take(counters);
            counters.ForgetGains();
            SendLocalData(models, inThen, inSkipLock: true, inFailed);
            return;
        }
        // The program may end before the answer: the next start must know what was sent, and under which number.
        SaveLocalData();
        models.UpdateAchievements(_ =>
        {
            SaveLocalData();
            inThen?.Invoke();
        }, inSkipLock: true, inFailed);
    }

    /// <summary>What was earned survives the end of the program.</summary>
    public void SaveLocalData()
    {
        if (playerModels is not { achievements: { } achievements } models || models.playerPrefKeys.achievementsKey.Length == 0) return;
        UpdateTime();
        localData = new AchievementsData
        {
            toUpdate = true,
            timeCounter = olderTime + achievements.UnreportedTime,
            collectedCoins = achievements.gainedCoins + models.report.coins + Held(RewardTypes.Coins),
            collectedCandy = achievements.gainedCakes + models.report.cakes + Held(RewardTypes.Cakes),
            collectedDonuts = achievements.gainedDonuts + models.report.donuts + Held(RewardTypes.Donuts),
            bestQuestionsCombo = achievements.bestQuestionCombo,
            bestExercisesCombo = achievements.bestExerciseCombo,
            longestSessionTime = achievements.longestSessionTime,
            finishedChapters = achievements.finishedChapters,
            report = models.report.number
        };
        Store(models.playerPrefKeys.achievementsKey);
    }

    void Store(string inKey)
    {
        Host.Settings.Set(inKey, Json.Write(localData));
        Host.Settings.Flush();
    }

    int Held(RewardTypes inType) => held.type == inType ? held.amount : 0;

    /// <summary>A reward that waits to be collected. It is the pupil's already, should the program end before that.</summary>
    public void HoldReward(RewardTypes inType, int inAmount)
    {
        GrantReward();
        held = (inType, inAmount);
        SaveLocalData();
    }

    /// <summary>Adds the reward to the pupil's counters, once, whether it was collected or left lying.</summary>
    public void GrantReward()
    {
        var (type, amount) = held;
        held = default;
        if (amount == 0) return;
        playerModels?.achievements?.AddCollectables(type, amount);
        SaveLocalData();
    }

    /// <summary>The program ends.</summary>
    protected override void OnDestroyed()
    {
        SaveLocalData();
        base.OnDestroyed();
    }

    public override void ReleaseReferences() => playerModels = null;
}
