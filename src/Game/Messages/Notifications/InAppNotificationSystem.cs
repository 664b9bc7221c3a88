using System.Collections;
using Norvel.Accounts.Care;
using Norvel.App;
using Norvel.App.Loading;
using Norvel.Rewards;
using Norvel.Server;
using Norvel.Shell.Hub;
using Norvel.Shell.Transition;
using Norvel.Ui;

namespace Norvel.Messages.Notifications;

/// <summary>The pupil's messages: some come by themselves when the pupil arrives, all of them can be read later.</summary>
public sealed class InAppNotificationSystem : AppSystem, IAssignable
{
    /// <summary>Seconds between two looks at whether a message can be shown.</summary>
    const float Glance = 0.25f;

    readonly Queue<NotificationModel> _autoNotifications = [];
    Action? _callback;

    static PlayerModels Models => Application.GetPlayerModel()!;

    /// <summary>Shows what there is: when a screen opens, and when the messages come behind it.</summary>
    public void Assign()
    {
        // What was seen here before the program ended or lost its connection: the back-end hears of it again, and says whose the presents are.
        var seen = SeenMessages.Of(Models.currentStudent!.id);
        foreach (var message in Models.notifications) message.isSeen |= seen.Exists(other => other.id == message.id);
        if (seen.Count > 0) Need<UserProgressTracker>().SendKeptSoon();
        SetUnseenNotifications();
        GetPanel<InAppNotificationPanel>()?.Renew();
    }

    /// <summary>Shows what comes by itself, one after the other.</summary>
    /// <param name="inCallbackAction">The pupil has answered the last one.</param>
    public void Execute(Action? inCallbackAction = null)
    {
        _callback = inCallbackAction;
        ShowSoon();
    }

    /// <summary>Once the messages are here. Whoever does something else by then isn't interrupted.</summary>
    public void ShowSoon() => StartRoutine(ShowInFreeHub());

    IEnumerator ShowInFreeHub()
    {
        while (Need<AsyncBackgroundLoader>().IsBusy(AddressableScenesList.InAppNotification) || !Need<HomePanel>().IsUncovered) yield return Wait.Seconds(Glance);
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
            // A present is the pupil's with the card: the program may end before anybody presses its button.
            See(next, isFirst => panel.popUp.Settle(next, isFirst));
        });
    }

    void PassToNextTask()
    {
        var done = _callback;
        _callback = null;
        done?.Invoke();
    }

    /// <summary>The pupil has seen a message, or takes a present out of it.</summary>
    /// <param name="inDone">Whether this device was the first; nothing when no answer came.</param>
    public void See(NotificationModel inMessage, Action<bool?>? inDone = null)
    {
        if (Models.currentStudent is not { } pupil) return;
        SetUnseenNotifications();
        SeenMessages.Add(pupil.id, inMessage);
        bool IsStillHere() => !IsDestroyed && Models.currentStudent?.id == pupil.id;
        SeenMessages.Send(pupil.id, inMessage.id, isFirst =>
        {
            if (IsStillHere()) inDone?.Invoke(isFirst);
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
        // The device has gone on asking since the first try.
        if (inGift.isSeen)
        {
            inDone(true);
            return;
        }
        See(inGift, isFirst =>
        {
            UserAchievementsSystem.ShowCounts();
            var popups = Need<PlayerPopUpsSystem>();
            if (isFirst == null)
            {
                popups.QuickError(UiTexts.Get("TapOnceMore"));
                inDone(false);
                return;
            }
            if (!isFirst.Value) popups.Toast(UiTexts.Get("MessagesGiftTaken"));
            inDone(true);
        });
    }

    /// <summary>Follows a message to one of the pupil's screens or to a page outside.</summary>
    public bool Follow(NotificationModel inMessage)
    {
        if (inMessage.ActionType == NotificationAction.Extern) return ExternalAddress.Open(inMessage.redirectTo) || Refuse("The address of a message was refused, or nothing opens it");
        if (PupilScenes.Find(inMessage.redirectTo) is not { } scene) return Refuse($"A message leads to the screen \"{inMessage.redirectTo}\", which can't be opened");
        if (scene == Application.CurrentScene) return false;
        // What that screen shows may still be on its way behind the hub.
        var transition = Need<MainAppTransitionSystem>();
        transition.LeadTo(scene, () =>
        {
            // The change of scenes takes the message along. Behind the curtain somebody may stop waiting for it, and is here then.
            if (transition.IsWaiting) transition.transitionPanel.UnderCover(Need<InAppNotificationPanel>().ClosePanelImmediately);
        });
        return true;
    }

    bool Refuse(string inReason)
    {
        Host.Log.Error(inReason);
        Need<PlayerPopUpsSystem>().QuickError(UiTexts.Get("AddressFailed"));
        return false;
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
