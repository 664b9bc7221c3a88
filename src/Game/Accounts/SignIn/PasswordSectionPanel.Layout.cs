using Norvel.Presentation;
using Norvel.Ui;
using Norvel.Ui.Fields;
using Norvel.Ui.Keyboard;

namespace Norvel.Accounts.SignIn;

partial class PasswordSectionPanel
{
    CanvasGroup half = null!;
    Text title = null!;

    public static PasswordSectionPanel Build(Builder inScene)
    {
        var panel = inScene.Add<PasswordSectionPanel>("Password").Fill();
        panel.half = panel.Inside().Group("Half");
        var form = panel.half.Inside().Group("Form").Size(AccountVerbs.FormWidth, 1080);
        var inside = form.Inside();
        panel.returnButton = inside.Tool("Back", "back", inSide: 64).LeadsOut();
        panel.title = inside.Line(panel, "SignInPasswordTitle", 120, 60, 800, Look.Ink);
        inside.Line(panel, "SignInPasswordText", 184, 34, 500, Look.InkSoft);
        panel.passwordField = inside.Code("Digits").At(Anchor.Top, 0, -237);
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
        returnButton.At(reading, Anchor.UpperLeft, 0, -90).Dress().SetGlyph(reading.Back);
        forgotPasswordButton.Dress().Label!.Anchor = reading.Start;
        var words = MathF.Min(forgotPasswordButton.Dress().Label!.PreferredWidth + 4, AccountVerbs.FormWidth);
        forgotPasswordButton.Width(words).At(reading, Anchor.UpperLeft, 0, -404);
        title.Edge(reading, Anchor.Top, 90, 84, 0, 75);
    }
}
