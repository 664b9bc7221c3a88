using Norvel.Presentation;
using Norvel.Ui;
using Norvel.Ui.Fields;
using Norvel.Ui.Keyboard;

namespace Norvel.Accounts.SignIn;

partial class PasswordSectionPanel
{
    CanvasGroup half = null!;
    Text title = null!, account = null!, advice = null!;

    public static PasswordSectionPanel Build(Builder inScene)
    {
        var panel = inScene.Add<PasswordSectionPanel>("Password").Fill();
        panel.half = panel.Inside().Group("Half");
        var form = panel.half.Inside().Group("Form").Size(AccountVerbs.FormWidth, 1080);
        var inside = form.Inside();
        panel.returnButton = inside.Tool("Back", "back", inSide: 64).LeadsOut();
        panel.title = inside.Line(panel, "SignInPasswordTitle", 98, 60, 800, Look.Ink);
        panel.account = inside.Text("Account", "", 34, 500, Look.InkSoft).Edge(Anchor.Top, 52, inDistance: 134);
        panel.account.Overflow = TextOverflow.Shrink;
        panel.passwordField = inside.Code("Digits").At(Anchor.Top, 0, -208);
        panel.advice = inside.Text("Advice", "", 30, 700, Look.CoralLip).Edge(Anchor.Top, 44, inDistance: 370).Hidden();
        panel.advice.Says(panel, "SignInWrongTitle");
        panel.advice.Overflow = TextOverflow.Shrink;
        panel.forgotPasswordButton = inside.Link("Forgot password", UiTexts.Get("SignInPasswordForgot")).Size(AccountVerbs.FormWidth, 64);
        panel.forgotPasswordButton.Dress().Label!.Says(panel, "SignInPasswordForgot");
        panel.virtualKeyboardDialog = VirtualKeyboardDialog.BuildKeypad(inside).At(Anchor.Top, 0, -485);
        panel.submitPasswordButton = inside.Push("Sign in", UiTexts.Get("SignInButton"), Look.Adult).At(Anchor.Top, 0, -934).Width(AccountVerbs.FormWidth);
        panel.submitPasswordButton.Dress().Label!.Says(panel, "SignInButton");
        panel.loadingScreen = LoginLoadingScreen.Build(form);
        return panel;
    }

    public override void UpdateLanguageLayout()
    {
        base.UpdateLanguageLayout();
        half.Rect.TakeHalf(inIsSecond: true);
        var reading = Reading.Program;
        returnButton.At(reading, Anchor.UpperLeft, 0, -68).Dress().SetGlyph(reading.Back);
        forgotPasswordButton.Dress().Label!.Anchor = reading.Start;
        var words = MathF.Min(forgotPasswordButton.Dress().Label!.PreferredWidth + 4, AccountVerbs.FormWidth);
        forgotPasswordButton.Width(words);
        account.Anchor = advice.Anchor = reading.Start;
        PlaceLink();
        title.Edge(reading, Anchor.Top, 90, 84, 0, 53);
    }

    /// <summary>Marks the password as wrong and says so below the digits. That stays until other digits are typed.</summary>
    public void SayWrong(bool inIsWrong)
    {
        if (inIsWrong) passwordField.SetAsWrong();
        advice.Object.Active = inIsWrong;
        PlaceLink();
    }

    void PlaceLink() => forgotPasswordButton.At(Reading.Program, Anchor.UpperLeft, 0, advice.Object.Active ? -408 : -392);
}
