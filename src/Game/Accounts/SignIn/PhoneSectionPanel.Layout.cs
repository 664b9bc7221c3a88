using Norvel.Ui;
using Norvel.Ui.Fields;
using Norvel.Ui.Keyboard;

namespace Norvel.Accounts.SignIn;

partial class PhoneSectionPanel
{
    CanvasGroup half = null!;
    Text label = null!;
    OnwardButton next = null!;

    public static PhoneSectionPanel Build(Builder inScene)
    {
        var panel = inScene.Add<PhoneSectionPanel>("Phone").Fill();
        panel.half = panel.Inside().Group("Half");
        var form = panel.half.Inside().Group("Form").Size(AccountVerbs.FormWidth, 1080);
        var inside = form.Inside();
        inside.Line(panel, "SignInPhoneTitle", 132, 60, 800, Look.Ink);
        inside.Line(panel, "SignInPhoneText", 194, 34, 500, Look.InkSoft);
        panel.label = inside.Line(panel, "SignInPhoneLabel", 274, 30, 700, Look.Ink);
        panel.virtualKeyboardDialog = VirtualKeyboardDialog.BuildKeypad(inside).At(Anchor.Top, 0, -429);
        panel.next = OnwardButton.Build(inside, panel, "Next", "ButtonNext");
        panel.submitPhoneButton = panel.next.Button.At(Anchor.Top, 0, -882).Width(AccountVerbs.FormWidth);
        // Phone numbers are written from left to right in every language. The list of countries is added after the keys, so it opens above them.
        panel.phoneInputField = inside.Phone("Phone number").At(Anchor.UpperLeft, 228, -305).Size(404, 88);
        panel.countriesDropDown = inside.Countries("Country").At(Anchor.UpperLeft, 0, -305).Size(212, 88);
        panel.loadingScreen = LoginLoadingScreen.Build(form);
        return panel;
    }

    public override void UpdateLanguageLayout()
    {
        base.UpdateLanguageLayout();
        half.Rect.TakeHalf(inIsSecond: true);
        next.Arrange();
        ShowAdvice();
    }

    /// <summary>Shows above the number what is wrong with it.</summary>
    void ShowAdvice()
    {
        var isWrong = phoneInputField.dress.State == EntryState.Wrong;
        label.Value = UiTexts.Get(isWrong ? Countries.AdviceId : "SignInPhoneLabel");
        label.Color = isWrong ? Look.CoralLip : Look.Ink;
    }
}
