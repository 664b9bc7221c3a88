/*
 * Assembles the loading screen's page, hills, bar, caption and cancel button, and hands them to
 * the panel's fields, which the other half of the class animates and colours. Build comes first;
 * BuildPets then adds the pets to the finished panel and returns the data from which one is passed
 * to BindData.
 */
using Norvel.Figure;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Shell.Loading;

partial class LoadingScreenPanel
{
    public static LoadingScreenPanel Build(Builder inScene)
    {
        var panel = inScene.Add<LoadingScreenPanel>("Loading").Fill();
        panel.Canvas.Order = 16;
        var inside = panel.Inside();
        panel.ground = inside.Box("Page", SKColors.White).Fill();
        var halo = inside.Box("Halo", SKColors.White.WithAlpha(90), 381).At(Anchor.Center, 0, 108).Size(762, 762).Untouchable();
        halo.Inside().Box("Inner", SKColors.White.WithAlpha(150), 291).Size(582, 582).Untouchable();
        // The strips start side by side, at 0 and 800, which is the distance AnimateBackground
        // moves them in one step.
        foreach (var x in (float[])[0, 800])
        {
            var strip = inside.Add<PassingHills>("Hills").Edge(Anchor.Left, 800);
            // With the pivot on the left edge, the position set below is where the strip begins.
            strip.Rect.Pivot = new System.Numerics.Vector2(0, 0.5f);
            strip.Rect.AnchoredPosition = new System.Numerics.Vector2(x, 0);
            panel.animatedBackgrounds.Add(strip);
        }
        panel.loadingBar = inside.Box("Bar", Look.Paper, 36).At(Anchor.Center, 0, -255).Size(802, 72);
        panel.loadingBar.Border = 9;
        // Leaves 18 units of the bar free at both ends (802 - 766 = 36) and 17 above and below.
        panel.progressBar = panel.loadingBar.Inside().Progress("Progress", inTrack: Look.Paper).Size(766, 38);
        panel.progressBar.FromRight = Reading.Program.FromRight;
        panel.loadingText = inside.Text("Caption", "", 46, 800, Look.Ink).At(Anchor.Center, 0, -338).Size(1200, 80);
        panel.cancelButton = inside.Tool("Cancel", "close").LeadsOut().At(Reading.Program, Anchor.UpperLeft, 48, -36);
        return panel;
    }

    /// <summary>Builds a figure for each pet. Only that of the pupil will be shown.</summary>
    public List<LoadingScreenData> BuildPets()
    {
        // Ids start at 1, so a Count of 3 gives pets 1, 2 and 3. They stay hidden until BindData
        // activates the one it receives.
        var place = this.Inside();
        return
        [
            .. from id in Enumerable.Range(1, TumboColours.Count)
               let pet = place.Tumbo("Tumbo" + id, id).At(Anchor.Center, 0, 92).Size(530, 556).Hidden()
               let colours = TumboColours.Get(id)
               select new LoadingScreenData(id, pet, colours.Shade, colours.Dark)
        ];
    }
}
