/*
 * Builds the pupil's card in the hub, the bell beside it, and the dark layer with the larger side
 * card that opens over them. Build creates the parts and fills the fields; Initialize then hides
 * the dark layer and connects the buttons, so it needs a finished Build. Buttons that lead to a
 * scene missing from the assets are not built, and their fields stay null.
 */
using Norvel.App;
using Norvel.Messages;
using Norvel.Messages.Notifications;
using Norvel.Pages;
using Norvel.Pupil;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Shell.Hub;

partial class MyProfilePanel
{
    /// <summary>
    /// Inner is what the side card, 576 wide, leaves between two edges of 32.
    /// </summary>
    const float Edge = 32, Inner = 512;
    static readonly SKColor plateColour = new(0xFFFFE7AE);

    /// <summary>
    /// Holds the portraits of the small card and the side card, so that SetAvatar changes both
    /// together.
    /// </summary>
    readonly List<Image> avatars = [];
    Button myProfileSettingsBtn = null!, closeSettingsBtn = null!, outside = null!;
    /// <summary>
    /// Null when the scene behind them is not among the assets, so each use has to check.
    /// </summary>
    Button? profileBtn, parentHomeButton, parentSectionBtn;
    ParentWebView parentWebView = null!;
    Box blur = null!, settingProfileHolder = null!;
    CanvasGroup opened = null!;
    Badge? profileNotification;
    NotificationsButtonAnimation notificationsButton = null!;
    ColumnGroup childHolder = null!;
    Text othersTitle = null!;

    public static MyProfilePanel Build(Builder inScene)
    {
        var panel = inScene.Add<MyProfilePanel>("Pupil").Fill();
        // When the card is open, it lies above all other parts of the hub.
        panel.Canvas.Order = 5;
        panel.BuildCard();
        // Everything that belongs to the open card lies inside this box, so switching it on or off
        // shows or hides all of it.
        panel.blur = panel.Inside().Box("Dark", Look.Scrim).Fill();
        panel.opened = panel.blur.Inside().Group("Opened").Fill();
        // Fills the whole layer around the side card. Its press calls the same toggle as the other
        // two buttons, so pressing beside the open card closes it.
        panel.outside = panel.opened.Inside().Button("Outside", SKColors.Transparent).Fill();
        panel.outside.TakesFocus = false;
        panel.settingProfileHolder = panel.opened.Inside().Card("Side", 48).Size(576, 1024).At(Reading.Program, Anchor.UpperLeft, 40, -28);
        panel.settingProfileHolder.Shadow = Look.Lifted;
        panel.BuildSide(panel.settingProfileHolder.Inside());
        panel.parentWebView = ParentWebView.Build(panel.Inside());
        return panel;
    }

    void BuildCard()
    {
        var reading = Reading.Program;
        myProfileSettingsBtn = this.Inside().Button("My card", Look.Paper, 36).Size(344, 111);
        var inside = LookVerbs.Dress(myProfileSettingsBtn, Look.White, 7).Content.Inside();
        Avatar(inside, 84).At(reading, Anchor.UpperLeft, 14, -10);
        var name = inside.Text("Name", "", 36, 800, Look.Ink, reading.Start);
        // The name must be set before its width is measured below.
        name.ShowName(Models.currentStudent, "HubNoName");
        var year = inside.Text("Year", Models.currentStudent.Year(), 26, 600, Look.InkSoft, reading.Start);
        // The wider text decides, within 140 to 400, and longer texts shrink. With a name of 250
        // and a year of 120, the width is 252: the card is 456 wide and ends at 504, and the bell
        // starts at 524, which leaves 20 between them.
        var width = Math.Clamp(Math.Max(name.PreferredWidth, year.PreferredWidth) + 2, 140, 400);
        name.Size(width, 52).At(reading, Anchor.UpperLeft, 116, -8);
        year.Size(width, 38).At(reading, Anchor.UpperLeft, 116, -54);
        name.Overflow = year.Overflow = TextOverflow.Shrink;
        inside.Image("Open", Host.Pictures.Glyph("down", Look.InkSoft)).Size(36, 36).At(reading, Anchor.Right, -34).Untouchable();
        myProfileSettingsBtn.Width(width + 204).At(reading, Anchor.UpperLeft, 48, -28);
        var bell = this.Inside().Tool("Messages", "bell").At(reading, Anchor.UpperLeft, width + 272, -40);
        notificationsButton = NotificationsButtonAnimation.Of(bell, InAppNotificationPanel.Open);
    }

    Box Avatar(Builder inInside, float inSide)
    {
        var plate = inInside.Box("Plate", plateColour, inSide * 0.25f).Size(inSide, inSide).Untouchable();
        // The portrait takes four fifths of its plate: 67.2 on the small card's plate of 84.
        avatars.Add(plate.Inside().Image("Avatar").Size(inSide * 0.8f, inSide * 0.8f).Untouchable());
        return plate;
    }

    void BuildSide(Builder inSide)
    {
        var reading = Reading.Program;
        Avatar(inSide, 112).At(reading, Anchor.UpperLeft, Edge, -Edge);
        var name = inSide.Text("Name", "", 44, 800, Look.Ink, reading.Start).Size(290, 64).At(reading, Anchor.UpperLeft, 166, -34);
        name.ShowName(Models.currentStudent, "HubNoName");
        var year = inSide.Text("Year", Models.currentStudent.Year(), 28, 600, Look.InkSoft, reading.Start).Size(290, 44).At(reading, Anchor.UpperLeft, 166, -88);
        name.Overflow = year.Overflow = TextOverflow.Shrink;
        closeSettingsBtn = inSide.Tool("Close card", "up", inSide: 64).LeadsOut().Framed().At(reading, Anchor.UpperRight, -Edge, -56);
        if (Host.Assets.Has(nameof(PlayerSceneName.PlayerProfile)))
        {
            profileBtn = inSide.Push("My profile", UiTexts.Get("HubProfile"), Look.White, Look.Medium).Framed().Width(Inner).At(reading, Anchor.UpperLeft, Edge, -168);
            profileBtn.Dress().ShowGlyph("user");
            profileNotification = profileBtn.Badge();
        }
        // Without the profile button, the other children move up by 116 into its place.
        var others = profileBtn == null ? -168 : -284;
        othersTitle = inSide.Text("Others", UiTexts.Get("HubOthersTitle"), 32, 700, Look.Ink, reading.Start).Size(Inner, 56).At(reading, Anchor.UpperLeft, Edge, others);
        // With the profile button, the column runs from 348 to 748 below the card's top. The foot
        // starts at 1024 - 248 = 776, so 28 stay free.
        childHolder = inSide.Column("Children", 16, Anchor.Top).Size(Inner, 400).At(reading, Anchor.UpperLeft, Edge, others - 64);
        // Without the parents' scene, the card has no foot, and both parent buttons stay null.
        if (!Host.Assets.Has(nameof(PlayerSceneName.ParentHome))) return;
        var foot = inSide.Image("Foot").Edge(Anchor.Bottom, 248).Untouchable();
        foot.Ground = Look.LagoonPale;
        foot.SetCorners(0, 0, 48, 48);
        parentSectionBtn = inSide.Push("For parents", UiTexts.Get("HubForParents"), Look.Adult, Look.Medium).Width(Inner).At(reading, Anchor.LowerLeft, Edge, 132);
        parentSectionBtn.Dress().ShowGlyph("chart");
        parentHomeButton = inSide.Push("All children", UiTexts.Get("HubAllChildren"), Look.White, new ButtonSize(80, 28, 7, 34)).Width(Inner).At(reading, Anchor.LowerLeft, Edge, 36);
        parentHomeButton.Dress().ShowGlyph("exit");
        // The exit glyph points the other way when the program is read from the right.
        parentHomeButton.Dress().Picture!.Mirrored = reading.FromRight;
    }
}
