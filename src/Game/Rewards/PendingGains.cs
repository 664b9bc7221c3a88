using Norvel.Server;

namespace Norvel.Rewards;

/// <summary>
/// What pupils have earned and the back-end has not confirmed yet. It lies on the device from the moment it is earned until an
/// answer says that it arrived, however many starts of the program that takes.
/// </summary>
public sealed class PendingGains : RequestLine
{
    // The number of the gain that small ones are added to. One that was sent doesn't grow any more.
    string growing = "";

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

    /// <summary>Sends what is kept for a pupil.</summary>
    /// <param name="inDone">Gets the pupil's counters, in which all of it is booked; nothing when it has to be sent again.</param>
    public void Upload(int inPupil, string inKey, Action<AchievementsModel?> inDone, bool inSkipLock = true)
    {
        List<Gain> sent = [];
        Send(inPupil, () =>
        {
            var kept = Read(inKey);
            (sent, growing) = (kept.gains, "");
            var request = DataBaseManager.CreatePostRequest(ApiList.UpdateAchievements(inPupil));
            request.form = kept.ToForm();
            return request;
        }, reply =>
        {
            var counters = Json.Read<AchievementsModel>(reply);
            if (counters.id == 0)
            {
                Fail("an answer without the counters");
                return;
            }
            var kept = Read(inKey);
            kept.gains.RemoveAll(gain => sent.Exists(other => other.number == gain.number));
            Write(inKey, kept);
            inDone(counters);
        }, Fail, inSkipLock);

        void Fail(string inProblem)
        {
            Host.Log.Error("//. Update Achievements Failed: " + inProblem);
            inDone(null);
        }
    }
}

static class GainsUpload
{
    /// <summary>Sends what is kept for the pupil who plays.</summary>
    public static void UpdateAchievements(this PlayerModels inModels, Action<AchievementsModel?> callBack) =>
        PendingGains.Current.Upload(inModels.currentStudent!.id, inModels.playerPrefKeys.achievementsKey, callBack);
}
