using Norvel.App;
using Norvel.Messages.Chat;
using Norvel.Shell.Settings;
using Norvel.Ui;

namespace Norvel.Messages;

/// <summary>The button that opens the support chat and, in some scenes, the one that opens the settings.</summary>
public sealed class ChatSupportButton : AppPanel, IChatEntry
{
    const float Step = 104;
    /// <summary>The width of both buttons together.</summary>
    public const float Width = 2 * Step;

    public NotificationsButtonAnimation chatSupportNotification = null!;

    /// <summary>Builds both buttons in the upper corner, beside the other buttons there.</summary>
    /// <param name="inEdge">The width that the other buttons take, from the edge of the screen.</param>
    /// <param name="inReading">The direction that decides about the corner: that of the program unless another one is given.</param>
    public static ChatSupportButton Build(Builder inScene, float inEdge, Reading? inReading = null)
    {
        var reading = inReading ?? Reading.Program;
        var panel = Build(inScene, reading, Anchor.UpperRight, -inEdge - Step, -40);
        panel.Inside().Tool("Settings", "gear").At(reading, Anchor.UpperRight, -inEdge, -40).OnClick += OpenAppSettings;
        return panel;
    }

    /// <summary>Builds only the chat button, in the lower corner.</summary>
    public static ChatSupportButton BuildBelow(Builder inScene) => Build(inScene, Reading.Program, Anchor.LowerRight, -48, 42);

    static ChatSupportButton Build(Builder inScene, Reading inReading, Anchor inCorner, float inX, float inY)
    {
        var panel = inScene.Add<ChatSupportButton>("Help").Fill();
        panel.Canvas.Order = 1;
        panel.chatSupportNotification = NotificationsButtonAnimation.Of(panel.Inside().Tool("Chat", "chat").At(inReading, inCorner, inX, inY), ContactusChatSupportPanel.Open);
        return panel;
    }

    public static void OpenAppSettings() =>
        AddressableScenesSystem.OpenScene(AddressableScenesList.SettingsControls, static () => Need<SettingsControlsPanel>().OpenView());

    public void UpdateNotificationsChatSupport(int inCount) => chatSupportNotification.SetNotifications(inCount);

    /// <summary>Hides the buttons while a question is open, because the question has its own buttons in this corner.</summary>
    public void GoToPlayable() => ClosePanelImmediately();
    public void GoToList() => OpenPanelImmediately();
}
