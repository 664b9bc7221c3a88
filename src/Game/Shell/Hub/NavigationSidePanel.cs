/*
 * Builds a vertical bar with one button per main screen and marks the one that is open. Build
 * creates the buttons and collects them in sideButtons; Initialize then walks that list, so it
 * must come later. A press goes through NavigateToMainAppScene to the transition system.
 */
using Norvel.App;
using Norvel.Pupil;
using Norvel.Shell.Transition;
using Norvel.Ui;
using Norvel.Ui.Scenery;
using SkiaSharp;

namespace Norvel.Shell.Hub;

/// <summary>The buttons at the side of the pupil's screens, each of which opens another screen.</summary>
public sealed class NavigationSidePanel : AppPanel
{
    public const float Width = 124;
    /// <summary>
    /// Side is the width of a button: 124 - 2 * 12 = 100.
    /// </summary>
    const float Edge = 24, Inset = 12, Gap = 14, Side = Width - 2 * Inset;

    static readonly ButtonLook here = new(Look.Ink, Look.Ink, Look.Paper);

    Image avatar = null!;

    public List<NavigationButton> sideButtons = [];

    /// <param name="inTop">The distance from the top of the screen.</param>
    public static NavigationSidePanel Build(Builder inScene, float inTop, float inHeight)
    {
        var panel = inScene.Add<NavigationSidePanel>("Ways").Fill();
        var ground = panel.Inside().Box("Ground", SKColors.White.WithAlpha(153), 40).Size(Width, inHeight).At(Reading.Program, Anchor.UpperLeft, Edge, -inTop);
        PlayerSceneName[] scenes = [PlayerSceneName.MainApp, PlayerSceneName.SubjectChapterSelection, PlayerSceneName.PlayerProfile, PlayerSceneName.Tumbo, PlayerSceneName.Achievements];
        // Five buttons have only four gaps between them, so one gap is added before dividing and
        // taken off each share. For a height of 710: (710 - 24 + 14) / 5 - 14 = 126, and 5 * 126 +
        // 4 * 14 fills the 686 inside the insets.
        var height = (inHeight - 2 * Inset + Gap) / scenes.Length - Gap;
        for (var i = 0; i < scenes.Length; i++)
        {
            var button = ground.Inside().Button("To " + scenes[i], Look.Paper, 28).Size(Side, height).At(Anchor.Top, 0, -Inset - i * (height + Gap));
            LookVerbs.Dress(button, Look.White, 6);
            panel.AddPicture(button.Dress().Content.Inside(), scenes[i]);
            panel.sideButtons.Add(NavigationButton.Of(button, scenes[i]));
        }
        // Has to follow the loop, because AddPicture sets the avatar field when it reaches the
        // profile button. Without that scene in the list, there would be no image to fill.
        panel.SetAvatar();
        return panel;
    }

    void AddPicture(Builder inInside, PlayerSceneName inScene)
    {
        if (inScene == PlayerSceneName.MainApp)
        {
            // The main screen's button shows a lamp instead of a picture.
            inInside.Add<Lamp>("Lamp").At(Anchor.Center, 0, -4).Size(52, 52).Style = LampLook.Waiting;
            return;
        }
        var image = inInside.Image("Picture").At(Anchor.Center).Size(64, 64).Untouchable();
        if (inScene == PlayerSceneName.PlayerProfile) avatar = image;
        else image.Picture = Host.Pictures.Get(inScene switch { PlayerSceneName.Tumbo => "house", PlayerSceneName.Achievements => "trophy", _ => "open-book" });
    }

    /// <summary>Shows the pupil's current picture.</summary>
    public void SetAvatar() => avatar.ShowPortrait(Application.GetPlayerModel()!.currentStudent?.avatarId ?? 0);

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        foreach (var way in sideButtons)
        {
            way.OnClick += NavigateToMainAppScene;
            // The open screen's button gets the handler too, but is then made inactive.
            if (way.scene != Application.CurrentScene) continue;
            // The button of the open screen can't be pressed: it only shows where the pupil is.
            var button = way.Get<Button>()!;
            button.Dress().Colours = here with { OffFace = Look.Ink };
            button.Interactable = false;
        }
    }

    /// <summary>
    /// Returns null for a scene without a button here, and for every scene once ReleaseReferences
    /// has emptied the list.
    /// </summary>
    public NavigationButton? GetButton(PlayerSceneName inTargetScene) => sideButtons.Find(button => button.scene == inTargetScene);

    public static void NavigateToMainAppScene(PlayerSceneName inTarget) => Need<MainAppTransitionSystem>().LeadTo(inTarget);

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        sideButtons = [];
    }
}
