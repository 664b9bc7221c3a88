using Norvel.App;
using Norvel.Pupil.Counters;

namespace Norvel.Pupil.Pet;

// The pet's state on this device and at the back-end. It is stored on this device only until the back-end has it.
partial class TumboManager
{
    string pendingKey = "";
    // The pet's own record, while a lesson uses a copy in its place.
    TumboModel? own;

    /// <summary>Makes the pet hungrier and sadder for the time since the last call.</summary>
    public void UpdateTumboStatsByTime()
    {
        if (timer is not { } clock || (own ?? Tumbo.Model) is not { } record) return;
        record.DecreaseStatsByTime(clock.NonTreatedTime);
        OnStatsUpdate?.Invoke();
        UpdateTumboLocalData();
        if (updateState) Pet?.SetTumboState();
        clock.ResetCounter();
    }

    /// <summary>
    /// Gives the pet another record for a lesson. It is neither stored nor sent, and <see cref="EndShow"/> brings back the pet's own.
    /// </summary>
    public void BeginShow(TumboModel inRecord)
    {
        var models = Application.GetPlayerModel()!;
        own ??= models.tumbo;
        models.tumbo = inRecord;
    }

    public void EndShow()
    {
        if (own == null) return;
        (PermanentController.GetModels() as PlayerModels)?.tumbo = own;
        own = null;
    }

    public void UpdateTumboLocalData()
    {
        if (isEditor || pendingKey.Length == 0 || Application.GetPlayerModel() is not { } models || (own ?? models.tumbo) is not { } record) return;
        if (models.achievements is { } counts) record.SetConsumables(counts, models.spending);
        Host.Settings.Set(pendingKey, record.ToJson());
    }

    /// <summary>Sends the pet's state and what the pupil has earned and spent, unless the back-end already has it.</summary>
    /// <param name="inDone">Called at the end: with true if the back-end now has everything.</param>
    public void UpdateTumboServerData(Action<bool>? inDone = null)
    {
        if (isEditor || Application.GetPlayerModel()?.currentStudent == null) return;
        if (Host.Settings.Get(pendingKey).Length > 0) UpdateTumboLocalData();
        Need<UserProgressTracker>().UpdateAchievements(inDone);
    }

    /// <summary>Reads a pet's state that is stored on this device; null if there is none or it can't be read.</summary>
    public static TumboModel? Stored(string inKey) => GameHost.Current.Settings.Read<TumboModel>(inKey);

    /// <summary>
    /// Called when the pupil has chosen another pet on another device. If the pet's home is open, the old pet stays until the pupil leaves it.
    /// </summary>
    void Exchange(PlayerModels inModels, TumboModel inPet)
    {
        inModels.currentStudent!.tumboId = inPet.id;
        inModels.loadedModules.isTumboShopLoaded = false;
        if (IsLoaded && !updateState) WakePet();
    }

    /// <summary>
    /// Takes over the back-end's record of the pupil's pet. Mood and clothes stay, because this device has the latest ones. If the record is of
    /// another pet, its clothes are taken over, too.
    /// </summary>
    /// <param name="inSent">The state that was sent. If the record's mood differs from it, another device has changed it, and the difference is added.</param>
    public void Adopt(int inPupil, TumboModel inRecord, TumboModel? inSent = null)
    {
        if (PermanentController.GetModels() is not PlayerModels models || models.currentStudent?.id != inPupil || (own ?? models.tumbo) is not { } old) return;
        if (inSent != null) old.MergeChanges(inSent, inRecord);
        (inRecord.happiness, inRecord.energy, inRecord.toldMood) = (old.happiness, old.energy, old.toldMood);
        if (inRecord.pointPerMinute == 0) inRecord.pointPerMinute = old.pointPerMinute;
        var isOther = inRecord.id > 0 && inRecord.id != old.id;
        if (!isOther) (inRecord.id, inRecord.equippedItems, inRecord.TumboItemMap) = (old.id, old.equippedItems, old.TumboItemMap);
        if (own != null) own = inRecord;
        else models.tumbo = inRecord;
        if (isOther) Exchange(models, inRecord);
        OnStatsUpdate?.Invoke();
    }
}
