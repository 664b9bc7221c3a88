using Norvel.App;
using Norvel.Ui;

namespace Norvel.Messages.Notifications;

/// <summary>Contains the pop-up for a message that appears by itself, and the list of all messages.</summary>
public sealed class InAppNotificationPanel : AppPanel
{
    public NotificationPopup popUp = null!;
    public NotificationCenter notificationCenter = null!;

    public static InAppNotificationPanel Build(Builder inScene)
    {
        var ground = inScene.Box("Messages", Look.Scrim).Fill();
        var panel = ground.Object.Add<InAppNotificationPanel>();
        panel.Canvas.Order = 14;
        panel.notificationCenter = NotificationCenter.Build(panel.Inside());
        panel.popUp = NotificationPopup.Build(panel.Inside());
        panel.popUp.BuildFlight(panel.Inside());
        return panel;
    }

    /// <summary>Opens the list of messages from any scene that has a bell.</summary>
    public static void Open() => AddressableScenesSystem.OpenScene(AddressableScenesList.InAppNotification, static () => Need<InAppNotificationPanel>().OpenNotificationsCenter());

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        popUp.Initialize(this);
        notificationCenter.Initialize(this);
    }

    public void ShowPopUp(NotificationModel inNotification)
    {
        notificationCenter.Object.Active = false;
        OpenPanelImmediately();
        popUp.BindData(inNotification);
    }

    public void OpenNotificationsCenter()
    {
        // The pop-up is still active if the pupil pressed its button to open another screen, and then stopped waiting for that screen.
        popUp.Object.Active = false;
        notificationCenter.Object.Active = true;
        OpenPanelImmediately();
        notificationCenter.OpenCenter();
    }

    /// <summary>Called when the messages were loaded, or loaded in another language. The list may have been opened before.</summary>
    public void UpdateMessages()
    {
        if (IsOpen && notificationCenter.Object.Active) notificationCenter.Renew();
    }
}
