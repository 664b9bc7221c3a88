using Norvel.App;
using Norvel.Server;

namespace Norvel.Rewards;

/// <summary>Messages that pupils have seen here. The device remembers them until the back-end knows it, and has said whose a present in them is.</summary>
static class SeenMessages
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

    static string KeyOf(int inPupil) => PlayerPrefKeys.SeenMessages + inPupil;

    static void Keep(int inPupil, List<NotificationModel> inMessages)
    {
        if (inMessages.Count == 0) Host.Settings.Delete(KeyOf(inPupil));
        else Host.Settings.Set(KeyOf(inPupil), Json.Write(inMessages));
    }

    public static void Add(int inPupil, NotificationModel inMessage)
    {
        var open = Of(inPupil);
        if (!open.Exists(message => message.id == inMessage.id)) Keep(inPupil, [.. open, inMessage]);
    }

    /// <summary>Tells the back-end. A present in the message is paid when this device was the first.</summary>
    /// <param name="inDone">Whether it was.</param>
    public static void Send(int inPupil, int inMessage, Action<bool> inDone, Action<string> inFailed)
    {
        var request = DataBaseManager.CreatePostRequest(ApiList.UpdateNotification(inPupil, inMessage));
        // Whoever signs in anew is still on the same device.
        request.form.Add("device", Host.Settings.GetOwnNumber(DeviceKey));
        DataBaseManager.LogRequestBody(request);
        request.sort = RequestSort.Silent;
        DataBaseManager.SendRequest(request, reply =>
        {
            var isFirst = reply.Length == 0 || Json.Read<Sight>(reply).first;
            Settle(inPupil, inMessage, isFirst);
            inDone(isFirst);
        }, error =>
        {
            Host.Log.Warning("A message could not be marked as seen: " + error);
            inFailed(error);
        }, skipLock: true);
    }

    static void Settle(int inPupil, int inMessage, bool inIsOurs)
    {
        // After a try without an answer the list offers it again.
        if (Application.GetPlayerModel() is { currentStudent: { } present } models && present.id == inPupil) models.notifications.Find(message => message.id == inMessage)?.isSeen = true;
        var open = Of(inPupil);
        // Asked for twice, it is paid once.
        if (open.Find(message => message.id == inMessage) is not { } seen) return;
        open.Remove(seen);
        if (seen.ActionType != NotificationAction.CollectReward)
        {
            Keep(inPupil, open);
            return;
        }
        var tracker = Application.Need<UserProgressTracker>();
        Host.Settings.Together(() =>
        {
            Keep(inPupil, open);
            if (inIsOurs) tracker.Earn(inPupil, seen.type, seen.amount, $"present{inMessage}");
        });
        Outbox.Send(inPupil);
    }
}
