using System.Collections;
using Norvel.App;
using Norvel.App.Loading;
using Norvel.Pupil;
using Norvel.Pupil.Counters;
using Norvel.Pupil.Unsent;
using Norvel.Server;
using Norvel.Shell.Hub;
using Norvel.Shell.Transition;
using Norvel.Ui;

namespace Norvel.Messages.Notifications;

/// <summary>The pupil's messages. Some appear by themselves when the pupil enters the hub, and all can be read later.</summary>
public sealed class InAppNotificationSystem : AppSystem, IAssignable, IShowsCounts
{
    /// <summary>Seconds between two checks whether a message can be shown.</summary>
    const float Glance = 0.25f;

    readonly Queue<NotificationModel> _autoNotifications = [];
    Action? _callback;

    /// <summary>Updates the bells and the open list when a scene opens, and again when the messages were loaded in the background.</summary>
    public void Assign()
    {
        // These messages were seen here before the program ended or lost its connection. They are reported again, and the response says whether
        // this device gets their presents.
        var seen = SeenMessages.Of(Models.currentStudent!.id);
        foreach (var message in Models.notifications) message.isSeen |= seen.Exists(other => other.id == message.id);
        if (seen.Count > 0) Need<UserProgressTracker>().SendKeptSoon();
        SetUnseenNotifications();
        GetPanel<InAppNotificationPanel>()?.UpdateMessages();
    }

    /// <summary>Shows the messages that appear by themselves, one after the other.</summary>
    /// <param name="inCallbackAction">Runs after the pupil has closed the last one.</param>
    public void Execute(Action? inCallbackAction = null)
    {
        _callback = inCallbackAction;
        ShowSoon();
    }

    /// <summary>Shows the next message once the messages are loaded and the hub is visible. A pupil who is doing something else isn't interrupted.</summary>
    public void ShowSoon() => StartRoutine(ShowInFreeHub());

    IEnumerator ShowInFreeHub()
    {
        // Two successful checks in a row let the pupil see the complete hub before a message covers it.
        for (var successes = 0; successes < 2; successes = CanShow() ? successes + 1 : 0) yield return Wait.Seconds(Glance);
        GetAutoNotifications();
        // A scripted run has no user who could close the messages.
        if (Host.Service<ProgramSettings>().Script != null) _autoNotifications.Clear();
        ShowNotification();
    }

    static bool CanShow() => !Need<AsyncBackgroundLoader>().IsBusy(AddressableScenesList.InAppNotification) && Need<HomePanel>().IsUncovered;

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
            // A present belongs to the pupil as soon as its card appears: the program may end before the button is pressed.
            MarkSeen(next, isFirst => panel.popUp.ShowOwner(next, isFirst));
        });
    }

    void PassToNextTask()
    {
        var done = _callback;
        _callback = null;
        done?.Invoke();
    }

    /// <summary>Reports that the pupil has seen a message or taken the present in it.</summary>
    /// <param name="inDone">Gets true if this device reported it first, and null if there was no response.</param>
    public void MarkSeen(NotificationModel inMessage, Action<bool?>? inDone = null)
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
            // The message may be missing because the pupil was deleted on another device. Then the parent returns to the list of children.
            if (DataBaseManager.GetStatusCode(error) == GoneVerbs.NotFound && IsStillHere()) this.LeaveWhenGone(() => inDone?.Invoke(null));
            else inDone?.Invoke(null);
        });
    }

    /// <summary>Takes a present from a message in the list.</summary>
    /// <param name="inDone">Gets true if the present was taken, here or on another device, and false if the pupil has to try again.</param>
    public void Collect(NotificationModel inGift, Action<bool> inDone)
    {
        this.LeaveTrace("Collect Gift");
        // After the first try the device has retried by itself, and the present was taken.
        if (inGift.isSeen)
        {
            inDone(true);
            return;
        }
        MarkSeen(inGift, isFirst =>
        {
            IShowsCounts.Update();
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

    /// <summary>Opens what a message leads to: one of the pupil's screens or a web page.</summary>
    public bool OpenTarget(NotificationModel inMessage)
    {
        if (inMessage.ActionType == NotificationAction.Extern) return ExternalAddress.Open(inMessage.redirectTo) || Refuse("The address of a message was refused, or nothing opens it");
        if (PupilScenes.Find(inMessage.redirectTo) is not { } scene) return Refuse($"A message leads to the screen \"{inMessage.redirectTo}\", which can't be opened");
        if (scene == Application.CurrentScene) return false;
        // The data for that screen may still be loading in the background.
        var transition = Need<MainAppTransitionSystem>();
        transition.LeadTo(scene, () =>
        {
            // The pupil may stop waiting for the other screen. Then no change of the scene removes the message, so it is closed behind the curtain.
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

    /// <summary>Shows the number of unread messages on every bell.</summary>
    public void SetUnseenNotifications()
    {
        var count = Models.notifications.Count(static message => !message.isSeen);
        foreach (var bell in Application.Panels.OfType<INewsBell>()) bell.UpdateNotifications(count);
    }

    void IShowsCounts.ShowCounts() => SetUnseenNotifications();

    public override void ReleaseReferences()
    {
        _autoNotifications.Clear();
        _callback = null;
    }
}

/// <summary>A panel with a bell that opens the messages.</summary>
interface INewsBell
{
    void UpdateNotifications(int inCount);
}
