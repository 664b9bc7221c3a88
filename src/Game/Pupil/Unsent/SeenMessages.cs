using Norvel.App;
using Norvel.Pupil.Counters;
using Norvel.Server;

namespace Norvel.Pupil.Unsent;

/// <summary>
/// The messages that pupils have seen on this device. They are stored until the back-end has responded. Its response also tells whether the pupil
/// gets the present in a message here, or has already got it on another device.
/// </summary>
static class SeenMessages
{
    /// <summary>The back-end's response when a message is marked as seen.</summary>
    sealed class Sight
    {
        /// <summary>
        /// True when no other device has marked the message before. A back-end that doesn't send
        /// this value still pays the present only once, because each present has a unique number.
        /// </summary>
        public bool first = true;
    }

    const string DeviceKey = "presentsDevice";

    static GameHost Host => GameHost.Current;

    public static List<NotificationModel> Of(int inPupil) => Host.Settings.ReadList<NotificationModel>(KeyOf(inPupil));

    static string KeyOf(int inPupil) => PlayerPrefKeys.SeenMessages + inPupil;

    static void Keep(int inPupil, List<NotificationModel> inMessages) => Host.Settings.StoreList(KeyOf(inPupil), inMessages);

    public static void Add(int inPupil, NotificationModel inMessage)
    {
        var open = Of(inPupil);
        if (!open.Exists(message => message.id == inMessage.id)) Keep(inPupil, [.. open, inMessage]);
    }

    /// <summary>Marks a message as seen at the back-end. If this device is the first to do so, the pupil gets the present in the message.</summary>
    /// <param name="inDone">Called with true if this device was the first.</param>
    public static void Send(int inPupil, int inMessage, Action<bool> inDone, Action<string> inFailed)
    {
        var request = DataBaseManager.CreatePostRequest(ApiList.UpdateNotification(inPupil, inMessage));
        // With this number, the back-end recognises a repeated request of this device, even after a new sign-in.
        request.form.Add("device", Host.Settings.GetOwnNumber(DeviceKey));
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
        });
    }

    static void Settle(int inPupil, int inMessage, bool inIsOurs)
    {
        // If an earlier response got lost, the list still offers the message as unseen.
        if (Application.GetPlayerModel() is { currentStudent: { } present } models && present.id == inPupil) models.notifications.Find(message => message.id == inMessage)?.isSeen = true;
        var open = Of(inPupil);
        // If the request was sent twice, the present was already paid after the first response.
        if (open.Find(message => message.id == inMessage) is not { } seen) return;
        open.Remove(seen);
        if (seen.ActionType != NotificationAction.CollectReward)
        {
            Keep(inPupil, open);
            return;
        }
        var tracker = Application.Need<UserProgressTracker>();
        Host.Settings.WriteAtomically(() =>
        {
            Keep(inPupil, open);
            if (inIsOurs) tracker.Earn(inPupil, seen.type, seen.amount, $"present{inMessage}");
        });
        Outbox.Send(inPupil);
    }
}
