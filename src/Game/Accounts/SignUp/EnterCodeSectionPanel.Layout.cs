using Norvel.Accounts.SignIn;
using Norvel.Ui;
using Norvel.Ui.Fields;
using Norvel.Ui.Keyboard;

namespace Norvel.Accounts.SignUp;

partial class EnterCodeSectionPanel
{
    const float KeysTop = 560;

    CanvasGroup rest = null!;
    Text sentTo = null!, advice = null!;
    Button keysDone = null!;

    public static EnterCodeSectionPanel Build(Builder inScene)
    {
        var panel = inScene.Add<EnterCodeSectionPanel>("Code").Fill();
        var half = panel.Inside().Group("Half").TakeHalf(inIsSecond: true);
        var (inside, reading) = (half.Inside().Group("Form").Size(AccountVerbs.FormWidth, 1080).Inside(), Reading.Program);
        panel.returnButton = inside.Tool("Back", reading.Back, inSide: 64).LeadsOut().At(reading, Anchor.UpperLeft, 0, -102);
        inside.Line("SignUpTitle", 132, 60, 800, Look.Ink).Edge(reading, Anchor.Top, 90, 84, 0, 87);
        panel.sentTo = inside.Text("Sent to", "", 34, 500, Look.InkSoft, reading.Start).Edge(Anchor.Top, 52, inDistance: 174);
        panel.sentTo.Overflow = TextOverflow.Shrink;
        panel.accessCodeFields = inside.Code("Digits", inIsHidden: false).At(Anchor.Top, 0, -266);
        panel.advice = inside.Text("Advice", "", 32, 700, Look.CoralLip, reading.Of(TextAnchor.UpperLeft)).Edge(Anchor.Top, 88, inDistance: 174).Hidden();
        panel.advice.Overflow = TextOverflow.Shrink;
        var below = inside.Group("Below").Size(AccountVerbs.FormWidth, 460).At(Anchor.Top, 0, -454).Inside();
        panel.getAccessCodeButton = ResendButton.Build(below, "Resend").At(Anchor.Top);
        panel.rest = below.Group("Rest").Fill();
        var asked = panel.rest.Inside();
        panel.privacyPolicy = AgreeBox.Build(asked, "Privacy", AccountVerbs.FormWidth).At(Anchor.Top, 0, -148);
        panel.privacyPolicy.SetText(UiTexts.Get("SignUpPrivacyAgree"), UiTexts.Get("SignUpPrivacyLink"));
        panel.submitAccessCodeButton = asked.Push("Next", UiTexts.Get("ButtonNext"), Look.Adult).At(Anchor.Top, 0, -336).Width(AccountVerbs.FormWidth);
        panel.submitAccessCodeButton.Interactable = false;
        panel.virtualKeyboardDialog = VirtualKeyboardDialog.BuildKeypad(inside).At(Anchor.Top, 0, -KeysTop);
        panel.keysDone = panel.virtualKeyboardDialog.TakeCorner("Digits done", "check").Hidden();
        panel.handIndicator = HandIndicator.Build(inside);
        panel.handIndicator.Initialize(false);
        return panel;
    }

    /// <summary>
    /// Points a hand at what the parent has to do next: to agree to the privacy policy, if the digits are complete, or else to press the button
    /// that shows the code again. The hand is placed so that its finger doesn't cover any text.
    /// </summary>
    void Point()
    {
        var again = getAccessCodeButton.button.Rect;
        var (place, aside) = accessCodeFields.IsComplete ? (privacyPolicy.Rect, 52) : (again, again.Width + 20);
        var isFromRight = Reading.Program.FromRight;
        handIndicator.StopAnimation(true);
        handIndicator.Rect.Position = place.ToWorld(new(isFromRight ? place.Max.X - aside : place.Min.X + aside, place.Max.Y - 58));
        handIndicator.AnimateHandHorizontally(isFromRight);
    }

    /// <summary>Shows above the digits where the code for this phone number, formatted for reading, comes from.</summary>
    /// <param name="inCode">See <see cref="CheckPhoneResult.accessCode"/>.</param>
    public void SayPhone(string inPhone, string inCode)
    {
        var source = inCode switch { CheckPhoneResult.AtSchool => "SignUpCodeAtSchool", CheckPhoneResult.BySms => "SignUpCodeText", _ => "SignUpCodeHere" };
        sentTo.Value = string.Format(null, UiTexts.Get(source), inPhone);
        verifyEnteredAccessCodeMessageId = inCode == CheckPhoneResult.AtSchool ? "SignUpCodeWrongAtSchool" : "SignUpCodeWrong";
    }

    /// <summary>
    /// Shows the error in place of the sentence above the digits. The button for a new code, which the error mentions, stays visible above the keys.
    /// </summary>
    void SayWrong(bool inIsWrong)
    {
        advice.Value = UiTexts.Get(verifyEnteredAccessCodeMessageId);
        advice.Object.Active = inIsWrong;
        sentTo.Object.Active = !inIsWrong;
    }

    void ShowKeys(bool inAreShown)
    {
        virtualKeyboardDialog.Object.Active = inAreShown;
        rest.Object.Active = !inAreShown;
    }
}
