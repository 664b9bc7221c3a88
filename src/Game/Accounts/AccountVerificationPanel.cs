using Norvel.App;
using Norvel.Ui;
using Norvel.Ui.Fields;
using Norvel.Ui.Keyboard;
using Norvel.Ui.Scenery;

namespace Norvel.Accounts;

/// <summary>
/// Asks for the code that was sent to the parent's phone. The panel covers the children, but not the header of the parent's home:
/// a parent who doesn't have that phone can still sign out, quit or ask for help.
/// </summary>
public sealed class AccountVerificationPanel : AppPanel
{
    /// <summary>Seconds until the parent can ask for another code.</summary>
    const float ResendSeconds = 50;

    Text text = null!, advice = null!;
    VirtualKeyboardDialog keypad = null!;

    public CodeRow verificationInput = null!;
    public Button submitButton = null!;
    public ResendButton resendButton = null!;

    static AccountVerificationSystem System => Need<AccountVerificationSystem>();

    public static AccountVerificationPanel Build(Builder inScene)
    {
        var panel = inScene.Box("Confirm phone", Look.Cream).Fill().Object.Add<AccountVerificationPanel>();
        panel.Canvas.Order = 2;
        panel.Inside().Scenery(SceneryKind.Parent);
        var page = panel.Inside().Group("Page").Size(1480, 1080).Inside();
        var reading = Reading.Program;
        var inside = page.Group("Form").Size(AccountVerbs.FormWidth, 760).At(reading, Anchor.UpperRight, 0, -200).Inside();
        var title = inside.Text("Title", UiTexts.Get("AccountVerifyTitle"), 56, 800, Look.Ink, reading.Start).Edge(Anchor.Top, 84);
        panel.text = inside.Text("Text", "", 34, 500, Look.InkSoft, reading.Of(TextAnchor.UpperLeft)).Edge(Anchor.Top, 100, inDistance: 84);
        panel.verificationInput = inside.Code("Digits", inIsHidden: false).At(Anchor.Top, 0, -208);
        panel.advice = inside.Text("Advice", "", 32, 700, Look.CoralLip, reading.Of(TextAnchor.UpperLeft)).Edge(Anchor.Top, 100, inDistance: 374);
        title.Overflow = panel.text.Overflow = panel.advice.Overflow = TextOverflow.Shrink;
        panel.resendButton = ResendButton.Build(inside, "Resend").At(Anchor.Top, 0, -490);
        panel.submitButton = inside.Push("Confirm phone number", UiTexts.Get("AccountVerifyButton"), Look.Adult).At(Anchor.Top, 0, -606).Width(AccountVerbs.FormWidth);
        // The keypad is placed high, because SampleTelephone shows its telephone below it.
        panel.keypad = VirtualKeyboardDialog.BuildKeypad(page).At(reading, Anchor.UpperLeft, 0, -284);
        return panel;
    }

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        keypad.Initialize();
        verificationInput.Initialize(keypad);
        verificationInput.OnChanged += _ => VerifyNumber();
        verificationInput.OnSubmitted += _ => Submit();
        submitButton.OnClick += Submit;
        resendButton.button.OnClick += ResendVerificationCode;
    }

    void VerifyNumber()
    {
        Advise("");
        submitButton.Interactable = verificationInput.IsComplete;
    }

    public void Submit()
    {
        if (IsOpen && submitButton.IsInteractable) System.SubmitVerificationCode(verificationInput.Value);
    }

    public void ResendVerificationCode() => System.GetNewVerificationCode();

    /// <summary>Prepares the form for another code, which was just sent.</summary>
    public void WaitForCode()
    {
        verificationInput.Clear();
        verificationInput.Focus();
        SayPhone();
        resendButton.Wait(ResendSeconds, ResendSeconds);
    }

    public void CodeVerificationSuccessful() => ClosePanel();

    /// <param name="inIsCode">Whether the code itself was wrong.</param>
    public void CodeVerificationFailed(bool inIsCode, string inAdviceId)
    {
        if (inIsCode) verificationInput.SetAsWrong();
        Advise(inAdviceId);
    }

    void Advise(string inTextId) => advice.Value = inTextId.Length > 0 ? UiTexts.Get(inTextId) : "";

    public override void ResetPanel() => verificationInput.Clear();

    public override void OpenPanel(Action? callback = null)
    {
        base.OpenPanel(callback);
        SayPhone();
        verificationInput.Focus();
    }

    /// <summary>Shows the phone number that has to be confirmed, and whether a code was already sent to it.</summary>
    public void SayPhone()
    {
        var models = Application.GetPlayerModel()!;
        var (phone, country) = (models.parentUser?.phone ?? "", models.parentUser?.countryId ?? 0);
        text.Value = string.Format(null, UiTexts.Get((phone, country) == models.codeSentTo ? "SignUpCodeText" : "AccountVerifyAsk"), PhoneText.Write(phone, country));
    }
}
