using Norvel.App;
using Norvel.Figure;
using Norvel.Ui;

namespace Norvel.Messages.Notifications;

/// <summary>The list of the pupil's messages, and the details of a selected one.</summary>
public sealed partial class NotificationCenter : SceneBehaviour
{
    /// <summary>The message that is open, or was open last.</summary>
    NotificationModel? selected;

    public float animationDuration = 0.2f;

    public InAppNotificationPanel Panel { get; private set; } = null!;

    static InAppNotificationSystem Messages => Need<InAppNotificationSystem>();

    public void Initialize(InAppNotificationPanel inParent)
    {
        Panel = inParent;
        exitBtn.OnClick += ExitCenterPanel;
        outside.OnClick += ExitCenterPanel;
        returnToListBtn.OnClick += () => ShowDetails(false);
        actionBtn.OnClick += ApplyModelAction;
        group.Alpha = 0;
    }

    /// <summary>Shows the current messages. An open message stays open, and the list stays on its page.</summary>
    public void Renew()
    {
        var isReading = selected != null && notificationDetails.Object.Active;
        Arrange();
        pageNotificationViewer.Renew();
        if (isReading) SayMessage();
        ShowDetails(isReading);
    }

    public void OpenCenter()
    {
        Arrange();
        pageNotificationViewer.Initialize();
        ShowDetails(false);
        Host.Tweens.Kill(group);
        group.FadeTo(1, animationDuration);
        group.LetPressSoon();
    }

    public void ExitCenterPanel()
    {
        group.LetPress(false);
        Host.Tweens.Kill(group);
        group.FadeTo(0, animationDuration).OnComplete(Panel.ClosePanelImmediately);
    }

    public void SelectNotificationButton(NotificationButton inRow)
    {
        var message = selected = inRow.Model!;
        SayMessage();
        tumbo.LookLikePet();
        tumbo.Play(TumboState.Happy);
        // A message with a present stays unread until the present is taken.
        var isGift = message.ActionType == NotificationAction.CollectReward;
        SetAction(!(isGift && message.isSeen), isGift);
        if (!isGift) SetNotificationSeen();
        ShowDetails(true);
    }

    void SayMessage()
    {
        messageTitle.Value = selected!.title;
        ShowText(selected.body);
        buttonLabel.Value = selected.actionLabel.Length > 0 ? selected.actionLabel : UiTexts.Get("ButtonOk");
    }

    public void SetNotificationSeen()
    {
        if (selected is not { isSeen: false } message) return;
        message.isSeen = true;
        Messages.MarkSeen(message);
    }

    void ApplyModelAction()
    {
        if (selected is not { } message) return;
        var isGift = message.ActionType == NotificationAction.CollectReward;
        if (isGift)
        {
            SetAction(false, message.isSeen);
            Messages.Collect(message, isSettled =>
            {
                // The response was slow, and the pupil has opened another message.
                if (selected != message) return;
                SetAction(!isSettled, true);
                if (isSettled) ExitCenterPanel();
            });
        }
        else
        {
            var isFollowed = message.ActionType is NotificationAction.Navigation or NotificationAction.Extern && Messages.OpenTarget(message);
            // The program may ask about unsaved input first. A pupil who then stays here can press the button again, so the message stays open.
            if (!isFollowed || message.ActionType == NotificationAction.Extern) ShowDetails(false);
        }
    }

    public override void ReleaseReferences() => selected = null;
}
