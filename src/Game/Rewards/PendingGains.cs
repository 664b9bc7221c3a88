using Norvel.App;
using Norvel.Play;
using Norvel.Server;

namespace Norvel.Rewards;

/// <summary>
/// What pupils have earned and the back-end has not confirmed yet. It lies on the device from the moment it is earned until an
/// answer says that it arrived, however many starts of the program that takes.
/// </summary>
public sealed class PendingGains
{
    // The number of the gain that small ones are added to. One that was sent doesn't grow any more.
    string growing = "";

    static GameHost Host => GameHost.Current;

    public static PendingGains Current => GameHost.Current.Service<PendingGains>();

    /// <param name="inKey">The pupil's own: see <see cref="PlayerPrefKeys.achievementsKey"/>.</param>
    public static UserProgressTracker.AchievementsData Read(string inKey) => Host.Settings.Read<UserProgressTracker.AchievementsData>(inKey) ?? new();

    static void Write(string inKey, UserProgressTracker.AchievementsData inKept)
    {
        if (inKept.gains.Count == 0) Host.Settings.Delete(inKey);
        else Host.Settings.Set(inKey, Json.Write(inKept));
    }

    /// <summary>Takes over what the counters have gained.</summary>
    /// <param name="inNumber">For a gain that stands by itself.</param>
    public void Keep(string inKey, AchievementsModel inCounters, string inNumber = "")
    {
        if (!inCounters.HasGains) return;
        var kept = Read(inKey);
        kept.SetBest(inCounters);
        var gain = inNumber.Length > 0 ? new Gain { number = inNumber } : kept.gains.Find(gain => gain.number == growing) ?? new Gain();
        if (inNumber.Length == 0) growing = gain.number;
        if (!kept.gains.Contains(gain)) kept.gains.Add(gain);
        inCounters.MoveGains(gain);
        Write(inKey, kept);
        Host.Settings.Flush();
    }

    /// <summary>There is always one to send: its answer brings the pupil's counters.</summary>
    internal Parcel Pack(int inPupil)
    {
        var keys = PlayerPrefKeys.For(inPupil);
        var (sent, lacksResults) = (Read(keys.achievementsKey), PendingScores.Read(keys.scoreKey).Count > 0);
        growing = "";
        var request = DataBaseManager.CreatePostRequest(ApiList.UpdateAchievements(inPupil));
        request.form = sent.ToForm();
        return new(request, reply =>
        {
            var counters = Json.Read<AchievementsModel>(reply);
            if (counters.id == 0) return false;
            var kept = Read(keys.achievementsKey);
            kept.gains.RemoveAll(gain => sent.gains.Exists(other => other.number == gain.number));
            Write(keys.achievementsKey, kept);
            Application.GetSystem<UserProgressTracker>()?.Hear(inPupil, counters, lacksResults);
            return true;
        });
    }
}

static class GainsUpload
{
    public static void UpdateAchievements(this PlayerModels inModels, Action<bool> callBack) => Outbox.Send(inModels.currentStudent!.id, callBack);
}
