/*
 * Builds the screen for choosing a pet and fills the fields that Initialize and OpenPanel use, so
 * Build has to run before them. The tutorial comes last because it is given the finished dialog
 * and submit button.
 */
using Norvel.Ui;
using Norvel.Ui.Scenery;

namespace Norvel.Pet.Choice;

partial class TumboSelectorPanel
{
    public static TumboSelectorPanel Build(Builder inScene)
    {
        // The box keeps taps from the screen behind.
        var panel = inScene.Box("Pet choice", Look.Cream).Fill().Object.Add<TumboSelectorPanel>();
        panel.Canvas.Order = 10;
        var (inside, reading) = (panel.Inside(), Reading.Program);
        inside.Scenery(SceneryKind.Valley);
        var stage = inside.Group("Stage").Fill();
        // From here on everything goes into the stage group, while the scenery stays outside it.
        inside = stage.Inside();
        inside.Text("Title", UiTexts.Get("PetChoiceTitle"), 68, 800, Look.Ink).At(Anchor.Top, 0, -44).Size(1400, 96).Overflow = TextOverflow.Shrink;
        panel.returnButton = inside.Tool("Back", reading.Back).LeadsOut().At(reading, Anchor.UpperLeft, 48, -40);
        panel.dialog = SelectTumboDialog.Build(inside);
        panel.submitButton = inside.Push("Choose", UiTexts.Get("PetChoiceButton"), Look.Primary, Look.Huge).Width(568).At(Anchor.Bottom, 0, 116);
        panel.submitButton.TakesEnter = true;
        panel.tutorial = ChoiceTutorial.Build(inside, panel.dialog, panel.submitButton);
        return panel;
    }
}
