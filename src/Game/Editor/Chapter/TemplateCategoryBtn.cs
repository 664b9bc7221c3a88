/*
 * Builds the button of one template category, with its picture on a plate and its English name as
 * the label, and hands it out ready for a listener.
 */
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Chapter;

public sealed class TemplateCategoryBtn : SelectableButton
{
    public TemplateCategory Data { get; private init; } = null!;

    internal static TemplateCategoryBtn Build(Builder inInside, TemplateCategory inCategory, bool inHasTemplates)
    {
        var face = inInside.Button(inCategory.GetName(ContentLanguage.English)!, default, StaffLook.Corner).Edge(Anchor.Top, 79);
        var button = face.Object.Add(new TemplateCategoryBtn { Data = inCategory });
        button.Button = face;
        button.colors = button.colors with { selectedBg = Look.Ink, selectedTxt = Look.Paper };
        var plate = face.Inside().Box("Plate", StaffLook.Page, 12).At(Anchor.Left, 16).Size(52, 52).Untouchable();
        plate.Inside().Image("Picture", inInside.Host.Pictures.Get(inCategory.picture)).Size(34, 34).Untouchable();
        // The label takes its text from the name given to the button above, so changing that name
        // changes what the author reads.
        button.LabelText = face.Inside().Text("Label", face.Name, StaffLook.TextSize, 700, Look.Ink, TextAnchor.MiddleLeft).Fill(84, 0, 12, 0);
        button.Initialize();
        // A category without templates keeps its place in the column but is disabled, as it would
        // only open an empty grid.
        if (!inHasTemplates) button.Disable();
        return button;
    }
}
