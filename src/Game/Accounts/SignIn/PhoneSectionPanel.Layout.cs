using Norvel.Ui;
using Norvel.Ui.Fields;
using Norvel.Ui.Keyboard;

namespace Norvel.Accounts.SignIn;

partial class PhoneSectionPanel
{
    Text label = null!;

    public static PhoneSectionPanel Build(Builder inScene)
    {
        var panel = inScene.Add<PhoneSectionPanel>("Phone").Fill();
        var form = panel.Inside().Group("Half").TakeHalf(inIsSecond: true).Inside().Group("Form").Size(AccountVerbs.FormWidth, 1080);
        var inside = form.Inside();
        inside.Line("SignInPhoneTitle", 132, 60, 800, Look.Ink);
        inside.Line("SignInPhoneText", 194, 34, 500, Look.InkSoft);
        panel.label = inside.Line("SignInPhoneLabel", 274, 30, 700, Look.Ink);
        panel.virtualKeyboardDialog = VirtualKeyboardDialog.BuildKeypad(inside).At(Anchor.Top, 0, -429);
        panel.submitPhoneButton = BuildNext(inside).At(Anchor.Top, 0, -882);
        // Phone numbers are written from left to right in every language. The list of countries is added after the keys, so it opens above them.
        panel.phoneInputField = inside.Phone("Phone number").At(Anchor.UpperLeft, 228, -305).Size(404, 88);
        panel.countriesDropDown = inside.Countries("Country").At(Anchor.UpperLeft, 0, -305).Size(212, 88);
        panel.loadingScreen = LoginLoadingScreen.Build(form);
        return panel;
    }

    /// <summary>The button that leads to the next step. The arrow after its text points in reading direction.</summary>
    static Button BuildNext(Builder inForm)
    {
        const float Distance = 46;
        var button = inForm.Push("Next", UiTexts.Get("ButtonNext"), Look.Adult).Width(AccountVerbs.FormWidth);
        var (dress, reading) = (button.Dress(), Reading.Program);
        var word = MathF.Min(dress.Label!.PreferredWidth, AccountVerbs.FormWidth - 48 - Distance);
        dress.Label.At(reading, Anchor.Center, -Distance / 2).Size(word, button.Rect.Height - 16);
        dress.Picture = dress.Content.Inside().Image("Arrow").Size(56, 56).At(reading, Anchor.Center, (word + Distance) / 2).Untouchable();
        dress.SetGlyph(reading.Onward);
        return button;
    }

    /// <summary>Shows above the number what is wrong with it.</summary>
    void ShowAdvice()
    {
        var isWrong = phoneInputField.dress.State == EntryState.Wrong;
        label.Value = UiTexts.Get(isWrong ? Countries.AdviceId : "SignInPhoneLabel");
        label.Color = isWrong ? Look.CoralLip : Look.Ink;
    }
}
