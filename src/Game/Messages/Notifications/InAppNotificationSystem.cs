using Norvel.Accounts.Care;
using Norvel.App;
using Norvel.Rewards;
using Norvel.Server;
using Norvel.Shell.Hub;
using Norvel.Shell.Transition;
using Norvel.Ui;

namespace Norvel.Messages.Notifications;

/// <summary>The pupil's messages: some come by themselves when the pupil arrives, all of them can be read later.</summary>
public sealed class InAppNotificationSystem : AppSystem, IAssignable
{
    readonly Queue<NotificationModel> _autoNotifications = [];
    Action? _callback;

    static PlayerModels Models => Application.GetPlayerModel()!;

    public void Assign()
    {
        // Presents that were taken here before the program ended or lost its connection: whose they are is asked again.
        foreach (var gift in TakenPresents.Of(Models.currentStudent!.id))
        {
            Models.notifications.Find(message => message.id == gift.id)?.isSeen = true;
            Need<UserProgressTracker>().SendKeptSoon();
        }
        SetUnseenNotifications();
    }

    /// <summary>Shows what comes by itself, one after the other.</summary>
    /// <param name="inCallbackAction">The pupil has answered the last one.</param>
    public void Execute(Action? inCallbackAction = null)
    {
        _callback = inCallbackAction;
        GetAutoNotifications();
        // A scripted run has nobody to answer.
        if (Host.Service<ProgramSettings>().Script != null) _autoNotifications.Clear();
        ShowNotification();
    }

    public void GetAutoNotifications()
    {
        _autoNotifications.Clear();
        foreach (var message in Models.notifications)
            if (message is { isAuto: true, isSeen: false }) _autoNotifications.Enqueue(message);
    }

    public void ShowNotification()
    {
        if (!_autoNotifications.TryDequeue(out var next))
        {
            SetUnseenNotifications();
            PassToNextTask();
            return;
        }
        AddressableScenesSystem.OpenScene(AddressableScenesList.InAppNotification, () =>
        {
            var panel = Need<InAppNotificationPanel>();
            panel.ShowPopUp(next);
            next.isSeen = true;
            // It is the pupil's with the card: the program may end before anybody presses its button.
            if (next.ActionType == NotificationAction.CollectReward) Take(next, isFirst => panel.popUp.Settle(next, isFirst));
            else UpdateDatabase(next.id);
        });
    }

    void PassToNextTask()
    {
        var done = _callback;
        _callback = null;
        done?.Invoke();
    }

    /// <summary>Marks a message as seen.</summary>
    /// <param name="inDone">Whether this device was the first; nothing when no answer came.</param>
    public void UpdateDatabase(int inNotificationId, Action<bool?>? inDone = null)
    {
        if (Models.currentStudent is not { } pupil) return;
        bool IsStillHere() => !IsDestroyed && Models.currentStudent?.id == pupil.id;
        TakenPresents.MarkSeen(pupil.id, inNotificationId, isFirst =>
        {
            if (!IsStillHere()) return;
            SetUnseenNotifications();
            inDone?.Invoke(isFirst);
        }, error =>
        {
            if (IsDestroyed) return;
            // The card of a present has no other way out.
            if (DataBaseManager.GetStatusCode(error) == CareVerbs.NotFound && IsStillHere()) this.LeaveWhenGone(() => inDone?.Invoke(null));
            else inDone?.Invoke(null);
        });
    }

    /// <summary>Takes a present out of the list of messages.</summary>
    /// <param name="inDone">Whether the matter is settled; else the pupil can try again.</param>
    public void Collect(NotificationModel inGift, Action<bool> inDone)
    {
        this.LeaveTrace("Collect Gift");
        Take(inGift, isFirst =>
        {
            ShowCounts();
            var popups = Need<PlayerPopUpsSystem>();
            if (isFirst == null)
            {
                popups.QuickError(UiTexts.Get("SomethingWrongText"));
                inDone(false);
                return;
            }
            if (!isFirst.Value) popups.Toast(UiTexts.Get("MessagesGiftTaken"));
            inGift.isSeen = true;
            SetUnseenNotifications();
            inDone(true);
        });
    }

    static void ShowCounts() => GetPanel<LobbyHUDPanel>()?.UpdateVisuals();

    void Take(NotificationModel inGift, Action<bool?> inDone)
    {
        TakenPresents.Add(Models.currentStudent!.id, inGift);
        UpdateDatabase(inGift.id, inDone);
    }

    /// <summary>Follows a message to one of the pupil's screens or to a page outside.</summary>
    public bool Follow(NotificationModel inMessage)
    {
        if (inMessage.ActionType == NotificationAction.Extern)
        {
            if (ExternalAddress.Open(inMessage.redirectTo)) return true;
            Host.Log.Error("The address of a message was refused, or nothing opens it");
            Need<PlayerPopUpsSystem>().QuickError(UiTexts.Get("AddressFailed"));
            return false;
        }
        if (PupilScenes.Find(inMessage.redirectTo) is not { } scene)
        {
            Host.Log.Error($"A message leads to the screen \"{inMessage.redirectTo}\", which can't be opened");
            return false;
        }
        if (scene == Application.CurrentScene) return false;
        // What that screen shows may still be on its way behind the hub.
        Need<MainAppTransitionSystem>().LeadTo(scene);
        return true;
    }

    /// <summary>The bell says how many messages nobody has read.</summary>
    public void SetUnseenNotifications()
    {
        var count = Models.notifications.Count(static message => !message.isSeen);
        foreach (var bell in Application.Panels.OfType<INewsBell>()) bell.UpdateNotifications(count);
    }

    public override void ReleaseReferences()
    {
        _autoNotifications.Clear();
        _callback = null;
    }
}

/// <summary>A panel with a way to the messages.</summary>
interface INewsBell
{
    void UpdateNotifications(int inCount);
}
