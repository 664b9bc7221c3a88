using System.Text.Json;
using Norvel.App;
using Norvel.Data;
using Norvel.Server;

namespace Norvel.Pet;

/// <summary>
/// Counts the pupil's time and keeps what was earned on the device until the back-end has it, from the moment a pupil enters
/// the program.
/// </summary>
public sealed partial class UserProgressTracker : AppSystem, ITick
{
    PlayerModels? playerModels;
    // Gains of an earlier start that are on their way, or did not arrive: no record in memory holds them.
    AchievementsData unsent;
    AchievementsData localData;
    (RewardTypes type, int amount) held;
    float elapsedTime;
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
        elapsedTime = 0;
        var now = playerModels?.currentStudent?.id ?? 0;
        // The counters of another pupil must not be saved under this one's name.
        if (now != pupil && playerModels != null) playerModels.achievements = null;
        pupil = now;
        held = default;
    }

    /// <summary>Reports what the device has kept. Call it when a pupil enters, before the pupil's own record is fetched.</summary>
    public void CheckForLocalData()
    {
        if (playerModels is not { currentStudent: { } student } models) return;
        var key = models.playerPrefKeys.achievementsKey;
        localData = Read(key);
        unsent = default;
        if (!localData.toUpdate) return;
        if (models.achievements is { } known)
        {
            known.sessionTime += localData.timeCounter;
            known.gainedCakes = known.gainedCoins = known.gainedDonuts = 0;
        }
        unsent = localData;
        localData.timeCounter = 0;
        var request = DataBaseManager.CreatePostRequest(ApiList.Achievements(student.id));
        request.form = unsent.ToForm();
        DataBaseManager.LogRequestBody(request);
        DataBaseManager.SendRequest(request, reply =>
        {
            // Another pupil may play by now.
            if (models.currentStudent?.id != student.id) Host.Settings.Delete(key);
            else Replace(models, reply);
        }, error =>
        {
            Host.Log.Error("//. Update Achievements Failed: " + error);
            if (models.currentStudent?.id == student.id) localData.timeCounter += unsent.timeCounter;
        });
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

    void Replace(PlayerModels inModels, string inReply)
    {
        var now = Json.Read<AchievementsModel>(inReply);
        if (inModels.achievements is { } before)
        {
            // What was earned while the request was out, and what only this start knows.
            now.AddCollectables(RewardTypes.Cakes, before.gainedCakes);
            now.AddCollectables(RewardTypes.Coins, before.gainedCoins);
            now.AddCollectables(RewardTypes.Donuts, before.gainedDonuts);
            (now.sessionTime, now.currentExercisesCombo, now.currentQuestionsCombo) = (before.sessionTime, before.currentExercisesCombo, before.currentQuestionsCombo);
        }
        inModels.achievements = now;
        unsent = default;
        if (now.HasGains) SaveLocalData();
        else Host.Settings.Delete(inModels.playerPrefKeys.achievementsKey);
    }

    public void Tick()
    {
        if (!IsRun) return;
        elapsedTime += Host.Clock.Delta;
        if (elapsedTime >= timeMark) CheckProgress();
    }

    /// <param name="inCallback">What comes after the check.</param>
    public void CheckProgress(Action? inCallback = null)
    {
        if (playerModels?.achievements is { } achievements)
        {
            // Before its exercises are here, nothing can be said of a chapter.
            if (playerModels.selectedChapter is { isDone: false, exercises.Count: > 0 } chapter && chapter.exercises.TrueForAll(static e => e.IsDone))
            {
                chapter.isDone = true;
                achievements.finishedChapters++;
            }
            UpdateTime();
            elapsedTime = 0;
            SaveLocalData();
        }
        inCallback?.Invoke();
    }

    /// <summary>Moves the time into the pupil's counters.</summary>
    public void UpdateTime()
    {
        if (playerModels?.achievements is not { } achievements) return;
        var seconds = (int)MathF.Ceiling(elapsedTime);
        achievements.timeIncrement += seconds;
        achievements.sessionTime += seconds;
        achievements.totalTime += seconds;
        achievements.SetLongestSession();
    }

    public void UpdateAchievements()
    {
        UpdateTime();
        elapsedTime = 0;
        ReportGains();
    }

    /// <summary>Once they have arrived, the copy on the device must not report them again.</summary>
    /// <param name="inThen">What may only follow once they have.</param>
    public void ReportGains(Action? inThen = null) => playerModels?.UpdateAchievements(_ =>
    {
        SaveLocalData();
        inThen?.Invoke();
    }, inSkipLock: true);

    /// <summary>What was earned survives the end of the program.</summary>
    public void SaveLocalData()
    {
        if (playerModels is not { achievements: { } achievements } models || models.playerPrefKeys.achievementsKey.Length == 0) return;
        localData = new AchievementsData
        {
            toUpdate = true,
            timeCounter = localData.timeCounter + (int)MathF.Ceiling(elapsedTime),
            collectedCoins = achievements.gainedCoins + unsent.collectedCoins + Held(RewardTypes.Coins),
            collectedCandy = achievements.gainedCakes + unsent.collectedCandy + Held(RewardTypes.Cakes),
            collectedDonuts = achievements.gainedDonuts + unsent.collectedDonuts + Held(RewardTypes.Donuts),
            bestQuestionsCombo = achievements.bestQuestionCombo,
            bestExercisesCombo = achievements.bestExerciseCombo,
            longestSessionTime = achievements.longestSessionTime,
            finishedChapters = achievements.finishedChapters
        };
        elapsedTime = 0;
        Host.Settings.Set(models.playerPrefKeys.achievementsKey, Json.Write(localData));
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

    public override void ReleaseReferences() => playerModels = null;
}
