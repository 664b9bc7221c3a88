/*
 * Builds the hub's widgets: the pet on its ground, a tile for the contests, one tile for each door
 * whose scene is among the assets, and the wide button to the lessons. Build drives it all; Lead
 * connects the door tiles and the lesson button to LoadSubMainAppScene, while the contest tile
 * calls OpenContests. Each button's rectangle enters animationButtons in order of creation, and
 * the opening animation depends on that order.
 */
using Norvel.App;
using Norvel.Pupil;
using Norvel.Pupil.Pet;
using Norvel.Ui;
using Norvel.Ui.Scenery;
using SkiaSharp;

namespace Norvel.Shell.Hub;

partial class HomePanel
{
    /// <param name="Picture">The name of the picture; empty for the pupil's own.</param>
    sealed record Door(PlayerSceneName Scene, string Text, string Picture, SKColor Plate, Anchor Side, float Top);

    static readonly Door[] doors =
    [
        new(PlayerSceneName.Achievements, "HubTrophies", "trophy", new SKColor(0xFFFFEFC4), Anchor.UpperRight, 316),
        new(PlayerSceneName.PlayerProfile, "HubProfile", "", new SKColor(0xFFFFE7C6), Anchor.UpperLeft, 604),
        new(PlayerSceneName.Tumbo, "HubPetHome", "house", Look.LagoonPale, Anchor.UpperLeft, 316),
    ];

    public static HomePanel Build(Builder inScene)
    {
        var panel = inScene.Add<HomePanel>("Hub").Fill();
        var ground = panel.Inside().Scenery(SceneryKind.Valley);
        panel.Pet = ground.OnGround.Pet("Tumbo").Standing(960, 878, 552, 580);
        panel.Pet.Figure.TakesTaps = true;
        panel.Add("Contest", "HubContest", inScene.Host.Pictures.Get("sports-medal"), Look.Subject(10).Pale, Anchor.UpperRight, 604).OnClick += OpenContests;
        // A door without its asset leaves a shorter list. With all three doors there are five
        // buttons and the small ones pop in from index 3; with two doors, AnimateSubButtons lowers
        // the start to 2.
        foreach (var door in doors)
            if (inScene.Host.Assets.Has(door.Scene.ToString())) panel.Add(door);
        var learn = panel.Inside().Push("Learn", UiTexts.Get("HubLearn"), Look.Primary, new ButtonSize(148, 48, 12, 72), "open-book").At(Anchor.Bottom, 0, 40).Width(560);
        Centre(learn, 96, 28);
        learn.Get<Box>()!.Shadow = Look.Floating;
        learn.TakesEnter = true;
        panel.Lead(learn, PlayerSceneName.SubjectChapterSelection);
        // Must be added after the tiles: AnimateMainButton and IsUncovered take the last entry as
        // the lesson button.
        panel.animationButtons.Add(learn.Rect);
        return panel;
    }

    void Lead(Button inButton, PlayerSceneName inScene) => NavigationButton.Of(inButton, inScene).OnClick += LoadSubMainAppScene;

    void Add(Door inDoor)
    {
        var tile = Add(inDoor.Scene.ToString(), inDoor.Text, inDoor.Picture.Length > 0 ? Host.Pictures.Get(inDoor.Picture) : null, inDoor.Plate, inDoor.Side, inDoor.Top);
        Lead(tile, inDoor.Scene);
        if (inDoor.Scene == PlayerSceneName.Achievements) rewardsBadge = tile.Badge();
        // Only the profile tile goes on. Its door names no picture, so the portrait fills the
        // empty image, with id 0 when there is no pupil. A missing pupil also counts as incomplete
        // details and sets the warning.
        if (inDoor.Scene != PlayerSceneName.PlayerProfile) return;
        var pupil = Application.GetPlayerModel()?.currentStudent;
        tile.Object.Find("Picture")!.Get<Image>()!.ShowPortrait(pupil?.avatarId ?? 0);
        tile.Badge().Warn(pupil?.HasValidData != true);
    }

    Button Add(string inName, string inText, Picture? inPicture, SKColor inPlate, Anchor inSide, float inTop)
    {
        var tile = this.Inside().Button(inName, Look.Paper, 40).Size(264, 252);
        // Tops are given as positive distances and negated here. Rows at 316 and 604 are 288
        // apart, which leaves 36 between tiles 252 high.
        tile.At(Reading.Program, inSide, inSide == Anchor.UpperLeft ? 96 : -96, -inTop);
        var inside = LookVerbs.Dress(tile, Look.White, 8).Content.Inside();
        inside.Box("Plate", inPlate, 28).At(Anchor.Top, 0, -14).Size(236, 156).Untouchable().Inside().Image("Picture", inPicture).Size(112, 112).Untouchable();
        var name = inside.Text("Name", UiTexts.Get(inText), 34, 800, Look.Ink).At(Anchor.Bottom, 0, 8).Size(236, 64);
        name.Overflow = TextOverflow.Shrink;
        animationButtons.Add(tile.Rect);
        return tile;
    }

    /// <summary>Centres the picture and the text of a button together, the picture first.</summary>
    static void Centre(Button inButton, float inSide, float inGap)
    {
        var (dress, reading) = (inButton.Dress(), Reading.Program);
        var (label, picture) = (dress.Label!, dress.Picture!);
        var width = inButton.Rect.SizeDelta.X;
        // For the lesson button, 560 wide, the word gets at most 560 - 96 - 28 - 48 = 388. A word
        // of 300 is centred at 62 and the picture at -164, so together they reach from -212 to 212
        // with 28 between them.
        var word = MathF.Min(label.PreferredWidth + 2, width - inSide - inGap - 48);
        label.At(reading, Anchor.Center, (inSide + inGap) / 2).Size(word, inButton.Rect.SizeDelta.Y - 16);
        picture.Size(inSide, inSide).At(reading, Anchor.Center, -(word + inGap) / 2);
    }
}
