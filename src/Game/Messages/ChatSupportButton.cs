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

    Button chat = null!;
    Button? appSettingsButton;
    float edge;
    bool isBelow;

    public NotificationsButtonAnimation chatSupportNotification = null!;

    /// <summary>Builds both buttons in the upper corner, beside the other buttons there.</summary>
    /// <param name="inEdge">The width that the other buttons take, from the edge of the screen.</param>
    public static ChatSupportButton Build(Builder inScene, float inEdge)
    {
        var panel = Build(inScene);
        panel.edge = inEdge;
        panel.appSettingsButton = panel.Inside().Tool("Settings", "gear");
        panel.appSettingsButton.OnClick += OpenAppSettings;
        return panel;
    }

    /// <summary>Builds only the chat button, in the lower corner.</summary>
    public static ChatSupportButton BuildBelow(Builder inScene)
    {
        var panel = Build(inScene);
        panel.isBelow = true;
        return panel;
    }

    static ChatSupportButton Build(Builder inScene)
    {
        var panel = inScene.Add<ChatSupportButton>("Help").Fill();
        panel.Canvas.Order = 1;
        panel.chat = panel.Inside().Tool("Chat", "chat");
        panel.chatSupportNotification = NotificationsButtonAnimation.Of(panel.chat, ContactusChatSupportPanel.Open);
        return panel;
    }

    public override void UpdateLanguageLayout()
    {
        base.UpdateLanguageLayout();
        var reading = Application.CurrentScene == PlayerSceneName.InGame ? Reading.Chapter : Reading.Program;
        if (isBelow) chat.At(reading, Anchor.LowerRight, -48, 42);
        else chat.At(reading, Anchor.UpperRight, -edge - Step, -40);
        chatSupportNotification.Arrange();
        appSettingsButton?.At(reading, Anchor.UpperRight, -edge, -40);
    }

    static void OpenAppSettings() =>
        AddressableScenesSystem.OpenScene(AddressableScenesList.SettingsControls, static () => Need<SettingsControlsPanel>().OpenView());

    public void UpdateNotificationsChatSupport(int inCount) => chatSupportNotification.SetNotifications(inCount);

    /// <summary>Hides the buttons while a question is open, because the question has its own buttons in this corner.</summary>
    public void GoToPlayable() => ClosePanelImmediately();
    public void GoToList() => OpenPanelImmediately();
}
