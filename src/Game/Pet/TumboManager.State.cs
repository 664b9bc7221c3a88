using Norvel.App;
using Norvel.Rewards;

namespace Norvel.Pet;

// How the pet is, on this device and at the back-end. A stored state is one that the back-end doesn't know yet.
partial class TumboManager
{
    string pendingKey = "";
    // The pet's own record, while one that is only for show lies in its place.
    TumboModel? own;

    /// <summary>What the time since the last call has done to the pet.</summary>
    public void UpdateTumboStatsByTime()
    {
        if (timer is not { } clock || (own ?? Tumbo.Model) is not { } record) return;
        record.DecreaseStatsByTime(clock.NonTreatedTime);
        OnStatsUpdate?.Invoke();
        UpdateTumboLocalData();
        if (updateState) Pet?.SetTumboState();
        clock.ResetCounter();
    }

    /// <summary>The pet plays with a record that nobody keeps, until <see cref="EndShow"/>.</summary>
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

    /// <summary>Tells the back-end what it doesn't know yet of the pet, and of what the pupil has earned and spent.</summary>
    /// <param name="inDone">For those who need it to know: whether it does now.</param>
    public void UpdateTumboServerData(Action<bool>? inDone = null)
    {
        if (isEditor || Application.GetPlayerModel()?.currentStudent == null) return;
        if (Host.Settings.Get(pendingKey).Length > 0) UpdateTumboLocalData();
        Need<UserProgressTracker>().UpdateAchievements(inDone);
    }

    /// <summary>How a pet was left on this device; null when nothing is stored that can be read.</summary>
    public static TumboModel? Stored(string inKey) => GameHost.Current.Settings.Read<TumboModel>(inKey);

    /// <summary>The pupil has chosen another pet on another device. At home the present one stays until it is left alone.</summary>
    void Exchange(PlayerModels inModels, TumboModel inPet)
    {
        inModels.currentStudent!.tumboId = inPet.id;
        inModels.loadedModules.isTumboShopLoaded = false;
        if (IsLoaded && !updateState) WakePet(null);
    }

    /// <summary>The back-end's word about the pupil's pet. How the pet feels and what it wears is known here first.</summary>
    /// <param name="inSent">How it was when the back-end heard of it.</param>
    public void Adopt(int inPupil, TumboModel inRecord, TumboModel? inSent = null)
    {
        if (PermanentController.GetModels() is not PlayerModels models || models.currentStudent?.id != inPupil || (own ?? models.tumbo) is not { } old) return;
        if (inSent != null) old.Follow(inSent, inRecord);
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
