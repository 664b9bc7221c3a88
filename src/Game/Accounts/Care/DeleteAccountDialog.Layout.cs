using Norvel.Pupil;
using Norvel.Ui;

namespace Norvel.Accounts.Care;

partial class DeleteAccountDialog
{
    const float Width = 1120, Edge = 56, Head = 208, ButtonWidth = 496;

    Text title = null!, words = null!;
    RefusedNote refused = null!;

    public static DeleteAccountDialog Build(Builder inParent)
    {
        var dialog = OnCard<DeleteAccountDialog>(inParent, "Delete", Width, 960, out var inside);
        var reading = Reading.Program;
        var sign = inside.Box("Sign", Look.CoralPale, 30).Size(120, 120).At(reading, Anchor.UpperLeft, Edge, -52).Untouchable();
        sign.Inside().Image("Glyph", inParent.Host.Pictures.Glyph("trash", Look.CoralLip)).Size(64, 64).Untouchable();
        dialog.title = inside.Text("Title", "", 52, 800, Look.Ink, reading.Start).Edge(reading, Anchor.Top, 76, Head, Edge, 40);
        dialog.words = inside.Text("Words", "", 34, 500, Look.InkSoft, reading.Of(TextAnchor.UpperLeft)).Edge(reading, Anchor.Top, 100, Head, Edge, 116);
        dialog.title.Overflow = TextOverflow.Shrink;
        dialog.consent = ParentConsent.Build(inside, "Consent", Width - 2 * Edge).At(Anchor.Top, 0, -256);
        dialog.refused = RefusedNote.Build(inside, Width - 2 * Edge).At(Anchor.Top, 0, -648);
        dialog.returnButton = inside.Push("Keep", UiTexts.Get("ProfileKeep"), Look.Primary, Look.Huge).LeadsOut().At(reading, Anchor.LowerLeft, 48, 48).Width(ButtonWidth);
        dialog.submitButton = inside.Push("Delete it", UiTexts.Get("ButtonDelete"), Look.Wrong, Look.Huge).At(reading, Anchor.LowerRight, -48, 48).Width(ButtonWidth);
        return dialog;
    }

    /// <summary>Names who is deleted: the current child or the parent.</summary>
    public void UpdateDialog()
    {
        title.Value = isParent ? UiTexts.Get("AccountDeleteQuestion") : Models.currentStudent.Sentence("ProfileDeleteQuestion");
        words.Value = UiTexts.Get(isParent ? "AccountDeleteText" : "ProfileDeleteText");
        words.PreferLines();
        consent.parentApprovalButton.SetText(isParent ? UiTexts.Get("AccountDeleteAgree") : Models.currentStudent.Sentence("ProfileDeleteAgree"));
    }
}
