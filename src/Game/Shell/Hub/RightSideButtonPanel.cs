using Norvel.App;
using Norvel.Messages;
using Norvel.Messages.Chat;
using Norvel.Messages.Notifications;
using Norvel.Shell.Settings;
using Norvel.Ui;

namespace Norvel.Shell.Hub;

/// <summary>The tools at the far corner of the pupil's screens.</summary>
public sealed class RightSideButtonPanel : AppPanel, IChatEntry, INewsBell
{
    const float Step = 104;

    public const float Edge = 48;
    /// <summary>What <see cref="BuildAll"/> takes, from the side of the screen.</summary>
    public const float WidthOfAll = Edge + 3 * Step + 12;

    NotificationsButtonAnimation? notificationsButton, contactUs;

    /// <summary>The settings alone, where the other tools have places of their own.</summary>
    public static RightSideButtonPanel Build(Builder inScene)
    {
        var panel = inScene.Add<RightSideButtonPanel>("Tools").Fill();
        panel.Add("Settings", "gear", 0).OnClick += OpenParameters;
        return panel;
    }

    /// <summary>With the pupil's messages and the way to help.</summary>
    public static RightSideButtonPanel BuildAll(Builder inScene)
    {
        var panel = Build(inScene);
        panel.notificationsButton = NotificationsButtonAnimation.Of(panel.Add("Messages", "bell", 1), InAppNotificationPanel.Open);
        panel.contactUs = NotificationsButtonAnimation.Of(panel.Add("Chat", "chat", 2), ContactusChatSupportPanel.Open);
        return panel;
    }

    /// <summary>With the way to the contests, too.</summary>
    public static RightSideButtonPanel BuildWithContests(Builder inScene)
    {
        var panel = BuildAll(inScene);
        var contests = Place(panel.Inside().Push("Contest", "", Look.White, Look.Medium, "sports-medal").Width(88), 3);
        contests.Dress().Picture!.At(Anchor.Center);
        contests.OnClick += HomePanel.OpenContests;
        return panel;
    }

    Button Add(string inName, string inGlyph, int inPlace) => Place(this.Inside().Tool(inName, inGlyph), inPlace);
    static Button Place(Button inButton, int inPlace) => inButton.At(Reading.Program, Anchor.UpperRight, -Edge - inPlace * Step, -46);

    public void UpdateNotifications(int inCount) => notificationsButton?.SetNotifications(inCount);
    public void UpdateNotificationsChatSupport(int inCount) => contactUs?.SetNotifications(inCount);

    static void OpenParameters() =>
        AddressableScenesSystem.OpenScene(AddressableScenesList.SettingsControls, static () => Need<SettingsControlsPanel>().OpenView());
}
