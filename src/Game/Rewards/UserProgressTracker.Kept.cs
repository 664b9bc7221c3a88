using Norvel.Pet;
using Norvel.Play;
using Norvel.Server;

namespace Norvel.Rewards;

// What children have done here without a connection, or just before the program ended, goes up as soon as their parent is in:
// they may go on on another device.
partial class UserProgressTracker
{
    /// <summary>Reports under the numbers that the children's own next start will use, so nothing counts twice.</summary>
    public void SendKept(IEnumerable<UserModel> inChildren)
    {
        // Who has just played is looked after by the one who counts.
        foreach (var child in inChildren.Where(child => child.id != pupil))
        {
            var keys = new PlayerPrefKeys();
            keys.SetKeys(child.id);
            PendingScores.Current.Upload(child.id, keys.scoreKey);
            var kept = Read(keys.achievementsKey);
            if (kept.toUpdate) SendGains(child.id, keys, kept);
            else SendMeals(child.id, keys);
        }
    }

    void SendGains(int inPupil, PlayerPrefKeys inKeys, AchievementsData inKept)
    {
        inKept.report ??= new GainsReport().number;
        var stored = Json.Write(inKept);
        Host.Settings.Set(inKeys.achievementsKey, stored);
        Host.Settings.Flush();
        var request = DataBaseManager.CreatePostRequest(ApiList.Achievements(inPupil));
        request.form = inKept.ToForm();
        request.form.Add("report", inKept.report);
        request.isSilent = true;
        DataBaseManager.SendRequest(request, _ =>
        {
            if (Host.Settings.Get(inKeys.achievementsKey) == stored) Host.Settings.Delete(inKeys.achievementsKey);
            SendMeals(inPupil, inKeys);
        }, null, skipLock: true);
    }

    /// <summary>How the pet feels waits for its pupil: it may feel otherwise elsewhere by now.</summary>
    static void SendMeals(int inPupil, PlayerPrefKeys inKeys)
    {
        if (TumboManager.Stored(inKeys.tumboKey) is not { spending.Length: > 0 } pet) return;
        var request = DataBaseManager.CreatePostRequest(ApiList.UpdateTumbo(inPupil));
        request.form = pet.ToSpendingForm();
        request.isSilent = true;
        DataBaseManager.SendRequest(request, null, null, skipLock: true);
    }
}
