using Norvel.App;
using Norvel.App.Tools;
using Norvel.Ui;
using Norvel.Ui.Fields;
using Norvel.Ui.Keyboard;

namespace Norvel.Accounts.Care;

/// <summary>What only the parent may decide: the four digits of the account and a tick. It says itself what is wrong with them.</summary>
public sealed class ParentConsent : SceneBehaviour
{
    const float Label = 44, Digits = 152, Advice = 56, Gap = 16;
    public const float Height = Label + Digits + Advice + 2 * Gap + 78;
    const string WrongPassword = "401", WrongForPhone = "400", TooManyTries = "429";

    ResetPasswordDialog? resetDialog;
    Text label = null!, advice = null!;
    VirtualKeyboardDialog keyboard = null!;
    string agreeing = "";

    /// <summary>Another digit, or the tick.</summary>
    public event Action? OnChanged;
    /// <summary>Enter was pressed with all that is needed there.</summary>
    public event Action? OnSubmitted;

    public CodeRow passwordField = null!;
    public HideShowButton hideShowButton = null!;
    public Button forgotPasswordButton = null!;
    public AgreeBox parentApprovalButton = null!;

    public string Password => passwordField.Value;
    public bool IsGiven => passwordField.IsComplete && parentApprovalButton.IsAgreed;

    /// <param name="inWidth">At least 740.</param>
    public static ParentConsent Build(Builder inInside, string inName, float inWidth)
    {
        var consent = inInside.Add<ParentConsent>(inName).Size(inWidth, Height);
        var inside = consent.Inside();
        consent.label = inside.Text("Label", "", 30, 700, Look.Ink).Edge(Anchor.Top, Label);
        consent.passwordField = inside.Code("Password");
        consent.hideShowButton = HideShowButton.Build(inside, "Show digits");
        consent.advice = inside.Text("Advice", "", 30, 700, Look.CoralLip).Size(inWidth, Advice);
        consent.advice.Overflow = TextOverflow.Shrink;
        consent.forgotPasswordButton = inside.Link("Forgot password").Size(400, Advice);
        consent.parentApprovalButton = AgreeBox.Build(inside, "Approval", inWidth);
        consent.keyboard = VirtualKeyboardDialog.Build(inside);
        return consent;
    }

    /// <param name="inAgreeing">What the parent agrees to.</param>
    public void Initialize(string inAgreeing)
    {
        agreeing = inAgreeing;
        keyboard.Initialize();
        passwordField.Initialize(keyboard);
        hideShowButton.Initialize(passwordField);
        passwordField.OnChanged += _ =>
        {
            Say("");
            OnChanged?.Invoke();
        };
        passwordField.OnCompleted += _ => keyboard.CloseDialogImmediately();
        passwordField.OnSubmitted += _ =>
        {
            if (IsGiven) OnSubmitted?.Invoke();
        };
        parentApprovalButton.OnChanged += () => OnChanged?.Invoke();
        forgotPasswordButton.OnClick += ForgotPassword;
        Arrange();
    }

    /// <summary>The program speaks another language, or the sentence has changed.</summary>
    public void Arrange(string? inAgreeing = null)
    {
        agreeing = inAgreeing ?? agreeing;
        var reading = Reading.Program;
        label.Value = UiTexts.Get("ChangePhonePassword");
        label.Anchor = advice.Anchor = forgotPasswordButton.Dress().Label!.Anchor = reading.Start;
        passwordField.At(reading, Anchor.UpperLeft, 0, -Label);
        hideShowButton.At(reading, Anchor.UpperLeft, passwordField.Rect.Width + 20, -Label - (Digits - hideShowButton.Rect.Height) / 2);
        parentApprovalButton.At(reading, Anchor.UpperLeft, 0, -Label - Digits - Advice - 2 * Gap);
        parentApprovalButton.Say(agreeing);
        Say(advice.Value);
    }

    /// <summary>The digits go, the tick too: the next thing to decide is another one.</summary>
    public void Clear()
    {
        passwordField.Clear();
        parentApprovalButton.Set(false);
        keyboard.CloseDialogImmediately();
    }

    /// <summary>Says what to do when it is the password that the back-end refused.</summary>
    /// <returns>False when something else was wrong.</returns>
    public bool Refuse(string inStatus)
    {
        if (inStatus is not (WrongPassword or WrongForPhone or TooManyTries)) return false;
        passwordField.SetAsWrong();
        Say(UiTexts.Get(inStatus == TooManyTries ? "PasswordTooManyTries" : "PasswordWrong"));
        return true;
    }

    /// <summary>The way to a new password stands behind what is wrong, where there is room left.</summary>
    void Say(string inAdvice)
    {
        var reading = Reading.Program;
        advice.Value = inAdvice;
        var link = forgotPasswordButton.Dress().Label!;
        link.Value = UiTexts.Get("SignInPasswordForgot");
        var linkWidth = link.PreferredWidth + 4;
        var top = -Label - Digits - Gap / 2;
        var width = inAdvice.Length == 0 ? 0 : MathF.Min(advice.PreferredWidth + 4, Rect.Width - linkWidth - 24);
        advice.Size(width, Advice).At(reading, Anchor.UpperLeft, 0, top);
        forgotPasswordButton.Size(linkWidth, Advice).At(reading, Anchor.UpperLeft, width > 0 ? width + 24 : 0, top);
    }

    void ForgotPassword()
    {
        this.LeaveTrace("Forgot Password");
        keyboard.CloseDialogImmediately();
        if (resetDialog.IsAlive())
        {
            resetDialog.OpenDialog();
            return;
        }
        Application.Need<AddressableObjectsSystem>().GetAsset(AddressableObjectsList.ForgotPasswordDialog, asset =>
        {
            resetDialog = (ResetPasswordDialog)asset;
            resetDialog.Initialize(Application.GetPlayerModel()!.parentUser!.phone);
            resetDialog.OnResetPassword += _ => passwordField.Clear();
            resetDialog.OpenDialog();
        }, Object.GetUpwards<AppPanel>()?.Object ?? Object);
    }

    public override void ReleaseReferences()
    {
        OnChanged = OnSubmitted = null;
        resetDialog = null;
    }
}
