using System.Text.Json;
using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Server;

namespace Norvel.Pet;

// How the pet is, on this device and at the back-end. A stored state is one that the back-end doesn't know yet.
partial class TumboManager
{
    string pendingKey = "";

    /// <summary>What the time since the last call has done to the pet.</summary>
    public void UpdateTumboStatsByTime()
    {
        if (timer is not { } clock || Tumbo.Model is not { } record) return;
        record.DecreaseStatsByTime(clock.NonTreatedTime);
        OnStatsUpdate?.Invoke();
        UpdateTumboLocalData();
        if (updateState) Pet?.SetTumboState();
        clock.ResetCounter();
    }

    public void UpdateTumboLocalData()
    {
        if (isEditor || pendingKey.Length == 0 || Application.GetPlayerModel() is not { tumbo: { } record } models) return;
        if (models.achievements is { } counts) record.SetConsumables(counts);
        Host.Settings.Set(pendingKey, record.ToJson());
    }

    public void UpdateTumboServerData()
    {
        if (isEditor || pendingKey.Length == 0 || Application.GetPlayerModel() is not { currentStudent: { } pupil } models) return;
        var (key, stored) = (pendingKey, Host.Settings.Get(pendingKey));
        if (Stored(key) is not { } pending) return;
        Adopt(models, pending);
        void Send()
        {
            // Another pupil may play by now, with another pet. This one's counters may have been replaced.
            if (models.currentStudent?.id == pupil.id && models.achievements is { } counts) pending.SetConsumables(counts);
            var request = DataBaseManager.CreatePostRequest(ApiList.UpdateTumbo(pupil.id));
            request.form = pending.ToUpdateForm();
            request.form.Add("edition", pending.edition);
            request.isSilent = true;
            DataBaseManager.SendRequest(request, reply =>
            {
                // What changed meanwhile still has to be sent.
                if (Host.Settings.Get(key) == stored) Host.Settings.Delete(key);
                if (models.currentStudent?.id != pupil.id) return;
                Adopt(models, Json.Read<TumboModel>(reply));
                OnStatsUpdate?.Invoke();
            }, null);
        }
        // The back-end sees what was spent only as a lower count: of what was earned it must have heard before.
        if ((models.report.IsOpen || models.achievements is { HasGains: true }) && GetSystem<UserProgressTracker>() is { } tracker) tracker.ReportGains(Send);
        else Send();
    }

    /// <summary>How a pet was left on this device; null when nothing is stored that can be read.</summary>
    public static TumboModel? Stored(string inKey)
    {
        var host = GameHost.Current;
        if (inKey.Length == 0 || host.Settings.Get(inKey) is not { Length: > 0 } stored) return null;
        try { return Json.Read<TumboModel>(stored); }
        catch (JsonException error)
        {
            host.Log.Error("The pet's stored state can't be read: " + error.Message);
            host.Settings.Delete(inKey);
            return null;
        }
    }

    /// <summary>What is worn, and how fast the pet grows hungry, only the older record knows.</summary>
    static void Adopt(PlayerModels inModels, TumboModel inRecord)
    {
        if (inModels.tumbo is { } old)
        {
            inRecord.TumboItemMap = old.TumboItemMap;
            if (inRecord.pointPerMinute == 0) inRecord.pointPerMinute = old.pointPerMinute;
        }
        inModels.tumbo = inRecord;
    }
}
