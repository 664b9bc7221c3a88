using Norvel.App;
using Norvel.Server;

namespace Norvel.Rewards;

/// <summary>Presents that pupils have taken here. Until it is certain whose they are, the device remembers them.</summary>
static class TakenPresents
{
    /// <summary>What the back-end says to whoever marks a message as seen.</summary>
    sealed class Sight
    {
        /// <summary>Nobody else has done so before. One that says nothing about it books no presents twice either.</summary>
        public bool first = true;
    }

    const string DeviceKey = "presentsDevice";

    static GameHost Host => GameHost.Current;

    public static List<NotificationModel> Of(int inPupil) => Host.Settings.ReadList<NotificationModel>(KeyOf(inPupil));

    static string KeyOf(int inPupil) => PlayerPrefKeys.TakenPresents + inPupil;

    static void Keep(int inPupil, List<NotificationModel> inGifts)
    {
        if (inGifts.Count == 0) Host.Settings.Delete(KeyOf(inPupil));
        else Host.Settings.Set(KeyOf(inPupil), Json.Write(inGifts));
    }

    public static void Add(int inPupil, NotificationModel inGift)
    {
        var open = Of(inPupil);
        if (!open.Exists(gift => gift.id == inGift.id)) Keep(inPupil, [.. open, inGift]);
    }

    /// <summary>Marks a message as seen. A present in it is paid when this device was the first.</summary>
    /// <param name="inDone">Whether it was.</param>
    public static void MarkSeen(int inPupil, int inMessage, Action<bool> inDone, Action<string> inFailed)
    {
        var request = DataBaseManager.CreatePostRequest(ApiList.UpdateNotification(inPupil, inMessage));
        // Whoever signs in anew is still on the same device.
        request.form.Add("device", Host.Settings.GetOwnNumber(DeviceKey));
        DataBaseManager.LogRequestBody(request);
        request.isSilent = true;
        DataBaseManager.SendRequest(request, reply =>
        {
            var isFirst = reply.Length == 0 || Json.Read<Sight>(reply).first;
            Pay(inPupil, inMessage, isFirst);
            inDone(isFirst);
        }, error =>
        {
            Host.Log.Warning("A message could not be marked as seen: " + error);
            inFailed(error);
        }, skipLock: true);
    }

    static void Pay(int inPupil, int inMessage, bool inIsOurs)
    {
        var open = Of(inPupil);
        // Asked for twice, it is paid once.
        if (open.Find(gift => gift.id == inMessage) is not { } taken) return;
        open.Remove(taken);
        var tracker = Application.GetSystem<UserProgressTracker>()!;
        Host.Settings.Together(() =>
        {
            Keep(inPupil, open);
            if (inIsOurs) tracker.Earn(inPupil, taken.type, taken.amount, $"present{inMessage}");
        });
        tracker.Owe();
        tracker.SendKeptSoon();
    }
}
