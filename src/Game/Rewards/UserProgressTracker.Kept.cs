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
    /// <summary>Seconds until what didn't arrive is sent again, or is looked after that was still on its way.</summary>
    const float Pause = 30, ShortPause = 5;

    float sinceSent;
    bool isOwing;

    /// <summary>The back-end hasn't heard what the pupil who plays has earned, or how the pet is: it is told, wherever the pupil stays.</summary>
    public void Owe() => isOwing = true;

    /// <summary>As soon as the back-end can be reached.</summary>
    public void SendKeptSoon() => sinceSent = Pause;

    /// <summary>Something that the family's children have earned or put on is known to this device only.</summary>
    public bool HasKept => Application.GetPlayerModel()!.KeptPupils().Any(pupil =>
        PlayerPrefKeys.For(pupil) is var keys && (Host.Settings.Has(keys.scoreKey) || Host.Settings.Has(keys.achievementsKey) || Host.Settings.Has(keys.wornKey)) || SeenMessages.Of(pupil).Count > 0);

    void LetKeptGo()
    {
        sinceSent += Host.Clock.Delta;
        if (sinceSent < Pause || !CanSend) return;
        var models = Application.GetPlayerModel()!;
        var children = models.KeptPupils().ToLookup(IsSending);
        sinceSent = children[true].Any() ? Pause - ShortPause : 0;
        foreach (var child in children[false]) SendKept(child, inIsLast: child == models.currentStudent?.id);
    }

    static bool CanSend => DataBaseManager.GetToken() != null && !DataBaseManager.HasSessionEnded && GetSystem<InternetCheckSystem>() is { Status: ConnectionStatus.Connected };

    static bool IsSending(int inPupil) => ((RequestLine[])[PendingScores.Current, PendingGains.Current, PendingPets.Current, PendingClothes.Current]).Any(line => line.IsSending(inPupil));

    /// <param name="inIsLast">Nobody else has played here since.</param>
    void SendKept(int inPupil, bool inIsLast)
    {
        var keys = PlayerPrefKeys.For(inPupil);
        PendingScores.Current.Upload(inPupil, keys.scoreKey);
        foreach (var message in SeenMessages.Of(inPupil)) SeenMessages.Send(inPupil, message.id, static _ => UserAchievementsSystem.ShowCounts(), static _ => { });
        PendingClothes.Current.Upload(inPupil);
        if (inIsLast && IsLearning)
        {
            // While somebody plays there is always something new. It is told now and then, and repeated only when it didn't arrive.
            if (!isOwing) return;
            isOwing = false;
            Need<TumboManager>().UpdateTumboServerData(static _ => { }, inSkipLock: true);
        }
        // What was eaten may have been won here.
        else if (Host.Settings.Has(keys.achievementsKey)) PendingGains.Current.Upload(inPupil, keys.achievementsKey, counters =>
        {
            if (counters != null) PendingPets.Current.Upload(inPupil, keys.tumboKey);
        });
        else PendingPets.Current.Upload(inPupil, keys.tumboKey);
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
