using Norvel.App;
using Norvel.Pupil.Counters;
using Norvel.Server;

namespace Norvel.Pupil.Unsent;

/// <summary>
/// What pupils have earned and the back-end hasn't confirmed yet. It is stored on this device from the moment when it is earned until a
/// response confirms it, even if the program is restarted in between.
/// </summary>
public sealed class PendingGains
{
    // The number of the gain that collects everything earned without a number of its own. Once that gain was sent, a new one is begun.
    string growing = "";

    static GameHost Host => GameHost.Current;

    public static PendingGains Current => GameHost.Current.Service<PendingGains>();

    static string KeyOf(int inPupil) => PlayerPrefKeys.For(inPupil).achievementsKey;

    public static UserProgressTracker.AchievementsData Read(int inPupil) => Host.Settings.Read<UserProgressTracker.AchievementsData>(KeyOf(inPupil)) ?? new();

    static void Write(int inPupil, UserProgressTracker.AchievementsData inKept)
    {
        if (inKept.gains.Count == 0) Host.Settings.Delete(KeyOf(inPupil));
        else Host.Settings.Set(KeyOf(inPupil), Json.Write(inKept));
    }

    /// <summary>Moves new gains from the pupil's counters to the data that are stored for the back-end.</summary>
    /// <param name="inNumber">The number of a gain that must stay separate from others; empty for all others.</param>
    public void StoreNew(int inPupil, AchievementsModel inCounters, string inNumber = "")
    {
        if (!inCounters.HasGains) return;
        var kept = Read(inPupil);
        kept.SetBest(inCounters);
        var gain = inNumber.Length > 0 ? new Gain { number = inNumber } : kept.gains.Find(gain => gain.number == growing) ?? new Gain();
        if (inNumber.Length == 0) growing = gain.number;
        if (!kept.gains.Contains(gain)) kept.gains.Add(gain);
        inCounters.MoveGains(gain);
        Write(inPupil, kept);
        // Every reward has a number. Without one, only playing time is stored, which isn't worth a pause while a slow disk writes.
        if (inNumber.Length > 0) Host.Settings.Flush();
    }

    /// <summary>Returns a request even if there are no gains, because the response contains the pupil's counters.</summary>
    internal Parcel Pack(int inPupil)
    {
        var (sent, lacksResults) = (Read(inPupil), PendingScores.Read(inPupil).Count > 0);
        growing = "";
        var request = DataBaseManager.CreatePostRequest(ApiList.UpdateAchievements(inPupil));
        request.form = sent.ToForm();
        return new(request, reply =>
        {
            var counters = Json.Read<AchievementsModel>(reply);
            if (counters.id == 0) return false;
            var kept = Read(inPupil);
            kept.gains.RemoveAll(gain => sent.gains.Exists(other => other.number == gain.number));
            Write(inPupil, kept);
            Application.GetSystem<UserProgressTracker>()?.ApplyCounters(inPupil, counters, lacksResults);
            return true;
        });
    }
}

static class GainsUpload
{
    public static void UpdateAchievements(this PlayerModels inModels, Action<bool> callBack) => Outbox.Send(inModels.currentStudent!.id, callBack);
}
