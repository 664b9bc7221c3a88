using Norvel.App;
using Norvel.Ui;

namespace Norvel.Messages.Notifications;

/// <summary>Holds the message that comes by itself, and the list of all.</summary>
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

    /// <summary>Opens the list, from wherever there is a bell.</summary>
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
        // Somebody may have followed it, and stopped waiting for where it leads.
        popUp.Object.Active = false;
        notificationCenter.Object.Active = true;
        OpenPanelImmediately();
        notificationCenter.OpenCenter();
    }

    /// <summary>The messages have come, or their words in another language. The list may be open without them.</summary>
    public void Renew()
    {
        if (IsOpen && notificationCenter.Object.Active) notificationCenter.Renew();
    }
}
