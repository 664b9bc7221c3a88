/*
 * Builds the dialog in which a parent types the code that becomes the new password, and writes the
 * text above the digits. Build only creates and places the parts; Initialize connects them and
 * calls SayPhone through SetPhone. SayPhone fills the usual text, and SayWrong decides whether
 * that text or an advice is visible.
 */
using Norvel.App;
using Norvel.Ui;
using Norvel.Ui.Fields;
using Norvel.Ui.Keyboard;

namespace Norvel.Accounts.Care;

partial class ResetPasswordDialog
{
    /// <summary>The sort order: above the dialogs that ask for the password, below messages.</summary>
    const int Order = 16;

    Text words = null!, advice = null!;

    public static ResetPasswordDialog Build(Builder inParent)
    {
        var dialog = Begin<ResetPasswordDialog>(inParent.Box("New password", Look.Cream).Fill(), Order, out var page);
        var (inside, reading) = (page.Group("Form").Size(AccountVerbs.FormWidth, 1080).Inside(), Reading.Program);
        var title = inside.Text("Title", UiTexts.Get("NewPasswordTitle"), 56, 800, Look.Ink, reading.Start).Edge(reading, Anchor.Top, 84, 0, 124, 20);
        // This text and the advice share one place, from 102 to 202, just above the digits at 218.
        // Hence the advice starts hidden, and both shrink when they are too long.
        dialog.words = inside.Text("Text", "", 34, 500, Look.InkSoft, reading.Of(TextAnchor.UpperLeft)).Edge(Anchor.Top, 100, inDistance: 102);
        dialog.advice = inside.Text("Advice", "", 32, 700, Look.CoralLip, reading.Of(TextAnchor.UpperLeft)).Edge(Anchor.Top, 100, inDistance: 102).Hidden();
        title.Overflow = dialog.words.Overflow = dialog.advice.Overflow = TextOverflow.Shrink;
        dialog.closeButton = inside.Tool("Close", "close").LeadsOut().At(reading, Anchor.UpperRight, 0, -18);
        dialog.passwordField = inside.Code("Digits", inIsHidden: false).At(Anchor.Top, 0, -218);
        dialog.resendButton = ResendButton.Build(inside, "Resend").At(Anchor.Top, 0, -390);
        dialog.virtualKeyboardDialog = VirtualKeyboardDialog.BuildKeypad(inside, inKeyHeight: 88).At(Anchor.Top, 0, -478);
        dialog.verifyButton = inside.Push("Save", UiTexts.Get("ButtonSave"), Look.Adult).At(Anchor.Top, 0, -934).Width(AccountVerbs.FormWidth);
        return dialog;
    }

    /// <summary>
    /// Without a common server, the value of isCodeAtSchool doesn't matter. RequestCode calls this
    /// again after setting that flag, as the text depends on it.
    /// </summary>
    void SayPhone()
    {
        var text = !Host.Service<ProgramSettings>().HasCommonServer ? "NewPasswordHere" : isCodeAtSchool ? "NewPasswordAtSchool" : "NewPasswordText";
        words.Value = string.Format(null, UiTexts.Get(text), PhoneText.Write(phone, country));
    }

    /// <summary>Shows what is wrong in place of the usual text. If the string is empty, the usual text is shown again.</summary>
    void SayWrong(string inAdvice)
    {
        // Takes the finished text, not a text id. Each change of the digits passes an empty
        // string, so VerifyCode marks the digits as wrong before it sets the advice.
        advice.Value = inAdvice;
        advice.Object.Active = inAdvice.Length > 0;
        words.Object.Active = inAdvice.Length == 0;
    }
}
