/*
 * Builds the password form in the second half of the page and switches its message about wrong
 * digits on and off. Build fills the fields to which Initialize later attaches handlers. SayWrong
 * shows or hides the message, and PlaceLink then moves the link for a forgotten password to match.
 */
using Norvel.Ui;
using Norvel.Ui.Fields;
using Norvel.Ui.Keyboard;

namespace Norvel.Accounts.SignIn;

partial class PasswordSectionPanel
{
    Text account = null!, advice = null!;

    public static PasswordSectionPanel Build(Builder inScene)
    {
        var panel = inScene.Add<PasswordSectionPanel>("Password").Fill();
        var form = panel.Inside().Group("Half").TakeHalf(inIsSecond: true).Inside().Group("Form").Size(AccountVerbs.FormWidth, 1080);
        var (inside, reading) = (form.Inside(), Reading.Program);
        panel.returnButton = inside.Tool("Back", reading.Back, inSide: 64).LeadsOut().At(reading, Anchor.UpperLeft, 0, -68);
        inside.Line("SignInPasswordTitle", 98, 60, 800, Look.Ink).Edge(reading, Anchor.Top, 90, 84, 0, 53);
        panel.account = inside.Text("Account", "", 34, 500, Look.InkSoft, reading.Start).Edge(Anchor.Top, 52, inDistance: 134);
        panel.account.Overflow = TextOverflow.Shrink;
        panel.passwordField = inside.Code("Digits").At(Anchor.Top, 0, -208);
        panel.advice = inside.Text("Advice", UiTexts.Get("SignInWrongTitle"), 30, 700, Look.CoralLip, reading.Start).Edge(Anchor.Top, 44, inDistance: 370).Hidden();
        panel.advice.Overflow = TextOverflow.Shrink;
        panel.forgotPasswordButton = inside.Link("Forgot password", UiTexts.Get("SignInPasswordForgot"));
        var forgot = panel.forgotPasswordButton.Dress().Label!;
        forgot.Anchor = reading.Start;
        // The link is as wide as its text plus 4 units, but never wider than the form.
        panel.forgotPasswordButton.Size(MathF.Min(forgot.PreferredWidth + 4, AccountVerbs.FormWidth), 64);
        // Reads both advice and forgotPasswordButton, so it can't be called before they are
        // assigned.
        panel.PlaceLink();
        panel.virtualKeyboardDialog = VirtualKeyboardDialog.BuildKeypad(inside).At(Anchor.Top, 0, -485);
        panel.submitPasswordButton = inside.Push("Sign in", UiTexts.Get("SignInButton"), Look.Adult).At(Anchor.Top, 0, -934).Width(AccountVerbs.FormWidth);
        // Added to the form last, so that it lies above the controls it has to cover.
        panel.loadingScreen = LoginLoadingScreen.Build(form);
        return panel;
    }

    /// <summary>Marks the password as wrong and says so below the digits. That stays until other digits are typed.</summary>
    public void SayWrong(bool inIsWrong)
    {
        // False only hides the message below; it doesn't touch the marks on the digits.
        if (inIsWrong) passwordField.SetAsWrong();
        advice.Object.Active = inIsWrong;
        PlaceLink();
    }

    /// <summary>
    /// Call this after each change of the message's visibility: the link sits at -392 without it
    /// and 16 units lower, at -408, with it.
    /// </summary>
    void PlaceLink() => forgotPasswordButton.At(Reading.Program, Anchor.UpperLeft, 0, advice.Object.Active ? -408 : -392);
}
