using Norvel.Pupil;
using Norvel.Ui;

namespace Norvel.Accounts.Care;

partial class DeleteAccountDialog
{
    const float Width = 1120, Edge = 56, Head = 208, ButtonWidth = 496;

    Text title = null!, words = null!;
    Box sign = null!;
    RefusedNote refused = null!;

    public static DeleteAccountDialog Build(Builder inParent)
    {
        var dialog = OnCard<DeleteAccountDialog>(inParent, "Delete", Width, 960, out var inside);
        dialog.sign = inside.Box("Sign", Look.CoralPale, 30).Size(120, 120).Untouchable();
        dialog.sign.Inside().Image("Glyph", inParent.Host.Pictures.Glyph("trash", Look.CoralLip)).Size(64, 64).Untouchable();
        dialog.title = inside.Text("Title", "", 52, 800, Look.Ink).Edge(Anchor.Top, 76);
        dialog.words = inside.Text("Words", "", 34, 500, Look.InkSoft).Edge(Anchor.Top, 92);
        dialog.title.Overflow = TextOverflow.Shrink;
        dialog.consent = ParentConsent.Build(inside, "Consent", Width - 2 * Edge).At(Anchor.Top, 0, -256);
        dialog.refused = RefusedNote.Build(inside, Width - 2 * Edge).At(Anchor.Top, 0, -648);
        dialog.returnButton = inside.Push("Keep", "", Look.Primary, Look.Huge).LeadsOut().Width(ButtonWidth);
        dialog.submitButton = inside.Push("Delete it", "", Look.Wrong, Look.Huge).Width(ButtonWidth);
        return dialog;
    }

    /// <summary>Updates texts and positions to the current language.</summary>
    public void UpdateDialog()
    {
        var reading = Reading.Program;
        sign.At(reading, Anchor.UpperLeft, Edge, -52);
        title.Edge(reading, Anchor.Top, 76, Head, Edge, 40);
        words.Edge(reading, Anchor.Top, 100, Head, Edge, 116);
        title.Anchor = reading.Start;
        words.Anchor = reading.Of(TextAnchor.UpperLeft);
        title.Value = isParent ? UiTexts.Get("AccountDeleteQuestion") : Models.currentStudent.Sentence("ProfileDeleteQuestion");
        words.Value = UiTexts.Get(isParent ? "AccountDeleteText" : "ProfileDeleteText");
        words.PreferLines();
        consent.Arrange(isParent ? UiTexts.Get("AccountDeleteAgree") : Models.currentStudent.Sentence("ProfileDeleteAgree"));
        returnButton.At(reading, Anchor.LowerLeft, 48, 48).Dress().Label!.Value = UiTexts.Get("ProfileKeep");
        submitButton.At(reading, Anchor.LowerRight, -48, 48).Dress().Label!.Value = UiTexts.Get("ButtonDelete");
    }
}
