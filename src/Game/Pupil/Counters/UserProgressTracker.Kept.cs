using Norvel.App;
using Norvel.Pupil.Pet;
using Norvel.Pupil.Unsent;
using Norvel.Server;

namespace Norvel.Pupil.Counters;

// Sends what children have done on this device, even if they aren't playing now, because they may continue on another device.
partial class UserProgressTracker
{
    /// <summary>Seconds between two checks whether stored data have to be sent.</summary>
    const float Pause = 30;

    float sinceSent;

    /// <summary>
    /// True when the current pupil has earned or eaten something that the back-end doesn't know. Playing time and the pet's mood always change,
    /// so they alone are no reason to send anything.
    /// </summary>
    public bool isOwing;

    /// <summary>Sends the stored data of all children as soon as the back-end can be reached.</summary>
    public void SendKeptSoon() => sinceSent = Pause;

    /// <summary>True when this device stores something of the family's children that the back-end doesn't have yet.</summary>
    public bool HasKept => Application.GetPlayerModel()!.KeptPupils().Any(static pupil => IsKept(pupil) || SeenMessages.Of(pupil).Count > 0);

    static bool IsKept(int inPupil) =>
        PlayerPrefKeys.For(inPupil) is var keys && ((string[])[keys.scoreKey, keys.achievementsKey, keys.tumboKey, keys.wornKey]).Any(GameHost.Current.Settings.Has);

    void LetKeptGo()
    {
        sinceSent += Host.Clock.Delta;
        if (sinceSent < Pause || DataBaseManager.GetToken() == null || DataBaseManager.HasSessionEnded || GetSystem<InternetCheckSystem>() is not { Status: ConnectionStatus.Connected }) return;
        sinceSent = 0;
        var models = Application.GetPlayerModel()!;
        foreach (var child in models.KeptPupils())
        {
            foreach (var message in SeenMessages.Of(child)) SeenMessages.Send(child, message.id, static _ => IShowsCounts.Update(), static _ => { });
            if (!IsLearning || child != models.currentStudent?.id)
            {
                if (IsKept(child)) Outbox.Send(child);
            }
            else if (isOwing || PendingScores.Has(child) || PendingClothes.Has(child)) Need<TumboManager>().UpdateTumboServerData();
        }
    }

    /// <summary>Gives a reward to a pupil, who may not be the current one.</summary>
    /// <param name="inNumber">The number of the reward. The back-end pays each number only once.</param>
    public void Earn(int inPupil, RewardTypes inType, int inAmount, string inNumber)
    {
        if (playerModels is { achievements: not null } models && models.currentStudent?.id == inPupil)
        {
            Earn(inType, inAmount, inNumber);
            return;
        }
        var gain = new AchievementsModel();
        gain.AddCollectables(inType, inAmount);
        PendingGains.Current.StoreNew(inPupil, gain, inNumber);
    }
}
