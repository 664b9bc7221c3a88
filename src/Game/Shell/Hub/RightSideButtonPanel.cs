using Norvel.App;
using Norvel.Messages;
using Norvel.Messages.Chat;
using Norvel.Messages.Notifications;
using Norvel.Ui;

namespace Norvel.Shell.Hub;

/// <summary>The buttons in the upper corner of the pupil's screens, for settings, messages and help.</summary>
public sealed class RightSideButtonPanel : AppPanel, IChatEntry, INewsBell
{
    const float Step = 104, SlideSeconds = 0.2f;

    public const float Edge = 48;
    /// <summary>The width that a screen must leave free for the buttons of <see cref="BuildAll"/>, measured from its side.</summary>
    public const float WidthOfAll = Edge + 3 * Step + 12;

    NotificationsButtonAnimation? notificationsButton, contactUs;

    /// <summary>Builds only the button for the settings, for screens that show the other tools elsewhere.</summary>
    public static RightSideButtonPanel Build(Builder inScene)
    {
        var panel = inScene.Add<RightSideButtonPanel>("Tools").Fill();
        panel.Add("Settings", "gear", 0).OnClick += ChatSupportButton.OpenAppSettings;
        return panel;
    }

    /// <summary>Builds the buttons for the settings, the pupil's messages and help.</summary>
    public static RightSideButtonPanel BuildAll(Builder inScene)
    {
        var panel = Build(inScene);
        panel.notificationsButton = NotificationsButtonAnimation.Of(panel.Add("Messages", "bell", 1), InAppNotificationPanel.Open);
        panel.contactUs = NotificationsButtonAnimation.Of(panel.Add("Chat", "chat", 2), ContactusChatSupportPanel.Open);
        return panel;
    }

    /// <summary>Builds the same buttons as <see cref="BuildAll"/>, and one for the contests.</summary>
    public static RightSideButtonPanel BuildWithContests(Builder inScene)
    {
        var panel = BuildAll(inScene);
        var contests = Place(panel.Inside().Push("Contest", "", Look.White, Look.Medium, "sports-medal").Width(88), 3);
        contests.Dress().Picture!.At(Anchor.Center);
        contests.OnClick += HomePanel.OpenContests;
        return panel;
    }

    Button Add(string inName, string inGlyph, int inPlace) => Place(this.Inside().Tool(inName, inGlyph), inPlace);
    static Button Place(Button inButton, int inPlace) => inButton.At(Reading.Program, Anchor.UpperRight, -Edge - inPlace * Step, -40);

    public void UpdateNotifications(int inCount) => notificationsButton?.SetNotifications(inCount);
    public void UpdateNotificationsChatSupport(int inCount) => contactUs?.SetNotifications(inCount);

    /// <summary>Opens the panel. Its buttons slide in from the side of the screen, one after the other.</summary>
    public void AnimateButtons()
    {
        OpenPanelImmediately();
        var delay = 0f;
        foreach (var button in Object.Children.Select(static child => child.Rect))
        {
            var (place, outside) = (button.AnchoredPosition, button.Width + 15);
            button.AnchoredPosition = place with { X = Reading.Program.FromRight ? -outside : outside };
            button.MoveToX(place.X, SlideSeconds).Delay(delay).Ease(EaseType.BackEaseOut);
            delay += SlideSeconds;
        }
    }
}
