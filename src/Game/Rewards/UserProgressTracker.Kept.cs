using Norvel.Accounts;
using Norvel.App;
using Norvel.Pet;
using Norvel.Play;
using Norvel.Server;
using Norvel.Shell.Hub;

namespace Norvel.Rewards;

// What children have done here and the back-end doesn't know: it goes up wherever people are by now, for they may go on on another device.
partial class UserProgressTracker
{
    /// <summary>Seconds until what didn't arrive is sent again.</summary>
    const float Pause = 30;

    float sinceSent;

    /// <summary>The back-end hasn't heard what the pupil who plays has earned or eaten. Time and mood are always new: for them alone nothing goes up.</summary>
    public bool isOwing;

    /// <summary>As soon as the back-end can be reached.</summary>
    public void SendKeptSoon() => sinceSent = Pause;

    /// <summary>Something that the family's children have done is known to this device only.</summary>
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
            foreach (var message in SeenMessages.Of(child)) SeenMessages.Send(child, message.id, static _ => UserAchievementsSystem.ShowCounts(), static _ => { });
            if (!IsLearning || child != models.currentStudent?.id)
            {
                if (IsKept(child)) Outbox.Send(child);
            }
            else if (isOwing || Host.Settings.Has(models.playerPrefKeys.scoreKey) || Host.Settings.Has(models.playerPrefKeys.wornKey)) Need<TumboManager>().UpdateTumboServerData();
        }
    }

    /// <summary>The pupil's from now on, whoever plays.</summary>
    /// <param name="inNumber">Under it nothing is paid twice.</param>
    public void Earn(int inPupil, RewardTypes inType, int inAmount, string inNumber)
    {
        if (playerModels is { achievements: not null } models && models.currentStudent?.id == inPupil)
        {
            Earn(inType, inAmount, inNumber);
            return;
        }
        var gain = new AchievementsModel();
        gain.AddCollectables(inType, inAmount);
        PendingGains.Current.Keep(PlayerPrefKeys.For(inPupil).achievementsKey, gain, inNumber);
    }
}
