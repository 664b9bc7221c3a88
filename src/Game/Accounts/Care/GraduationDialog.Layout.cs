using Norvel.Ui;
using Norvel.Ui.Fields;

namespace Norvel.Accounts.Care;

partial class GraduationDialog
{
    const float Width = 1120, Edge = 56;

    Text words = null!, label = null!;
    RefusedNote refused = null!;

    public static GraduationDialog Build(Builder inParent)
    {
        var dialog = OnCard<GraduationDialog>(inParent, "School year", Width, 1016, out var inside);
        var reading = Reading.Program;
        var title = inside.Text("Title", UiTexts.Get("ProfileNewYear"), 60, 800, Look.Ink, reading.Start).Edge(reading, Anchor.Top, 84, Edge, 152, 30);
        dialog.words = inside.Text("Words", "", 34, 500, Look.InkSoft, reading.Start).Edge(Anchor.Top, 50, Edge, Edge, 114);
        dialog.label = inside.FieldLabel("Class").Edge(Anchor.Top, FieldVerbs.LabelText, Edge, Edge, 232 - FieldVerbs.LabelHeight);
        title.Overflow = dialog.words.Overflow = TextOverflow.Shrink;
        dialog.returnButton = inside.Tool("Close", "close").LeadsOut().Framed().At(reading, Anchor.UpperRight, -40, -36);
        dialog.levelsDropDown = inside.DropDown("Classes").At(Anchor.Top, 0, -232).Width(Width - 2 * Edge);
        dialog.consent = ParentConsent.Build(inside, "Consent", Width - 2 * Edge).At(Anchor.Top, 0, -332);
        dialog.refused = RefusedNote.Build(inside, Width - 2 * Edge).At(Anchor.Top, 0, -728);
        dialog.submitButton = inside.Push("Change class", "", Look.Adult).At(Anchor.Bottom, 0, 48).Width(Width - 2 * Edge);
        return dialog;
    }
}
