/*
 * Assembles the loading screen with the program's name and fills the fields that the other half of
 * the class uses when it initializes, above all the letters to animate.
 */
using Norvel.App;
using Norvel.Figure;
using Norvel.Ui;
using Norvel.Ui.Scenery;

namespace Norvel.Shell.Loading;

partial class MainLoadingView
{
    public static MainLoadingView Build(Builder inScene)
    {
        var panel = inScene.Add<MainLoadingView>("Loading").Fill();
        panel.Canvas.Order = 16;
        var inside = panel.Inside();
        inside.Scenery(SceneryKind.Parent);
        var name = inside.Wordmark(240).At(Anchor.Top, 0, -142);
        panel.letters = [.. name.Letters.Select(static letter => letter.Rect)];
        // Puts the lamp at index 3, between the third and fourth letters, because the animation
        // follows the order of this array. The name needs at least three letters, or the slice
        // throws.
        panel.letters = [.. panel.letters[..3], name.Lamp.Rect, .. panel.letters[3..]];
        panel.progressFill = inside.Progress("Progress").At(Anchor.Top, 0, -502).Size(720, 38);
        panel.progressFill.FromRight = Reading.Program.FromRight;
        inside.Text("Caption", UiTexts.Get("LoadingReady"), 36, 600, Look.InkSoft).At(Anchor.Top, 0, -556).Size(900, 60);
        // The sleeping pet is that of the chosen pupil. If there is none, the first pet is shown.
        panel.pet = inside.Tumbo("Tumbo", Application.GetPlayerModel()?.currentStudent?.tumboId ?? 0).At(Anchor.Bottom, 0, 84).Size(288, 302);
        panel.pet.Play(TumboState.Asleep);
        panel.cancelButton = inside.Tool("Cancel", "close").LeadsOut().At(Reading.Program, Anchor.UpperLeft, 48, -36);
        return panel;
    }
}
