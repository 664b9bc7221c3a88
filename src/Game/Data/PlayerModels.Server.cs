using Norvel.Server;

namespace Norvel.Data;

partial class PlayerModels
{
    /// <summary>Reports the pupil's counters. Gains that didn't arrive are reported the next time.</summary>
    /// <param name="inSkipLock">The pupil goes on meanwhile.</param>
    public void UpdateAchievements(Action<string>? callBack = null, bool inSkipLock = false)
    {
        if (currentStudent is not { } pupil || achievements is not { } sent) return;
        var (donuts, cakes, coins) = (sent.gainedDonuts, sent.gainedCakes, sent.gainedCoins);
        var request = DataBaseManager.CreatePostRequest(ApiList.UpdateAchievements(pupil.id));
        request.form = sent.ToForm();
        DataBaseManager.LogRequestBody(request);
        DataBaseManager.SendRequest(request, callBack, error =>
        {
            // An overloaded server gets the same request again, gains included.
            if (DataBaseManager.GetStatusCode(error) == "503") return;
            GiveBack(pupil, sent, RewardTypes.Donuts, donuts);
            GiveBack(pupil, sent, RewardTypes.Cakes, cakes);
            GiveBack(pupil, sent, RewardTypes.Coins, coins);
        }, inSkipLock);
    }

    void GiveBack(UserModel inPupil, AchievementsModel inSent, RewardTypes inType, int inAmount)
    {
        // Counters that came from the server meanwhile don't hold the amount yet.
        if (achievements != null && achievements != inSent && currentStudent?.id == inPupil.id) achievements.AddCollectables(inType, inAmount);
        else inSent.AddGains(inType, inAmount);
    }
}
