using Norvel.App;
using Norvel.Ui;
using Norvel.Ui.Fields;
using Norvel.Ui.Keyboard;

namespace Norvel.Accounts.Care;

/// <summary>
/// Asks for the parent's consent: the four digits of the password and a tick. Also shows why the back-end has refused a password. Where a code is needed next,
/// the same row takes its digits.
/// </summary>
public sealed class ParentConsent : SceneBehaviour
{
    const float Label = FieldVerbs.LabelHeight, Digits = 152, Line = 48, Advice = 84, Gap = 12, Box = 78;
    const float AdviceTop = Label + Digits + Gap, BoxTop = AdviceTop + Advice + Gap;
    public const float Height = BoxTop + Box;
    const string WrongPassword = "401", WrongForPhone = "400", NotNew = "403", TooManyTries = "429";

    ResetPasswordDialog? resetDialog;
    Text label = null!, advice = null!;
    VirtualKeyboardDialog keyboard = null!;
    HandIndicator handIndicator = null!;
    Button newPasswordButton = null!;
    string labelId = "";
    bool isCode;

    /// <summary>Raised when a digit or the tick has changed.</summary>
    public event Action? OnChanged;
    /// <summary>Raised when the Enter key is pressed while digits and tick are complete.</summary>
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
        var (inside, reading) = (consent.Inside(), Reading.Program);
        consent.label = inside.FieldLabel("Label").Edge(Anchor.Top, FieldVerbs.LabelText);
        consent.passwordField = inside.Code("Password").At(reading, Anchor.UpperLeft, 0, -Label);
        consent.hideShowButton = HideShowButton.Build(inside, "Show digits");
        consent.hideShowButton.At(reading, Anchor.UpperLeft, consent.passwordField.Rect.Width + 20, -Label - (Digits - consent.hideShowButton.Rect.Height) / 2);
        consent.advice = inside.Text("Advice", "", 30, 700, Look.CoralLip);
        consent.forgotPasswordButton = inside.Link("Forgot password");
        consent.forgotPasswordButton.Dress().Label!.Anchor = reading.Start;
        consent.parentApprovalButton = AgreeBox.Build(inside, "Approval", inWidth).At(reading, Anchor.UpperLeft, 0, -BoxTop);
        consent.newPasswordButton = inside.Push("Other password", UiTexts.Get("SignInNewPassword"), Look.White, new ButtonSize(72, 22, 6, 32)).Framed().Hidden();
        consent.newPasswordButton.Width(consent.newPasswordButton.Dress().Label!.PreferredWidth + 72).At(reading, Anchor.UpperLeft, 0, -BoxTop);
        // The hand points at the box from below, so that the finger doesn't cover the sentence.
        consent.handIndicator = HandIndicator.Build(inside).At(reading, Anchor.UpperLeft, 52, -BoxTop - 58);
        consent.keyboard = VirtualKeyboardDialog.Build(inside);
        return consent;
    }

    /// <param name="inLabelId">The text id of the label, which says whose password is needed.</param>
    public void Initialize(string inLabelId)
    {
        labelId = inLabelId;
        // Keeps the keyboard from labelling its delete key in the language of an exercise.
        keyboard.deleteLabels = [];
        keyboard.Initialize();
        keyboard.deleteButtonText!.Value = UiTexts.Get("ButtonDelete");
        // The keyboard must lie above the dialog that contains the digits.
        keyboard.canvas.Order = Object.GetUpwards<Canvas>()!.Order + 1;
        handIndicator.Initialize(false);
        passwordField.Initialize(keyboard);
        hideShowButton.Initialize(passwordField);
        passwordField.OnChanged += _ =>
        {
            Say("");
            Changed();
        };
        passwordField.OnCompleted += _ =>
        {
            keyboard.CloseDialogImmediately();
            Changed();
        };
        passwordField.OnSubmitted += _ =>
        {
            if (IsGiven) OnSubmitted?.Invoke();
        };
        parentApprovalButton.OnChanged += Changed;
        forgotPasswordButton.OnClick += ForgotPassword;
        newPasswordButton.OnClick += ForgotPassword;
        AskForPassword();
    }

    public void AskForPassword()
    {
        (label.Value, isCode) = (UiTexts.Get(labelId), false);
        passwordField.Clear();
    }

    /// <summary>Asks for a code in place of the password. The tick stays.</summary>
    /// <param name="inIsWrong">Whether the digits that the parent has typed are a wrong code.</param>
    public void AskForCode(string inLabel, bool inIsWrong)
    {
        (label.Value, isCode) = (inLabel, true);
        if (inIsWrong) passwordField.SetAsWrong();
        else
        {
            passwordField.Clear();
            Focus();
        }
        Say(inIsWrong ? "SignUpCodeWrongAtSchool" : "");
    }

    void Changed()
    {
        handIndicator.StopAnimation(false);
        if (passwordField.IsComplete && !parentApprovalButton.IsAgreed) handIndicator.AnimateHandHorizontally(Reading.Program.FromRight);
        OnChanged?.Invoke();
    }

    /// <summary>Lets the parent type the digits without a tap on them.</summary>
    public void Focus() => passwordField.Focus();

    /// <summary>Removes digits and tick, because the next user of this screen may be the child.</summary>
    public void Clear()
    {
        passwordField.Clear();
        hideShowButton.Hide();
        parentApprovalButton.Set(false);
        CloseKeyboard();
    }

    public void CloseKeyboard() => keyboard.CloseDialogImmediately();

    /// <summary>If the back-end has refused the password, shows what the parent can do.</summary>
    /// <returns>False when the request was refused for another reason.</returns>
    public bool ShowWrongPassword(string inStatus)
    {
        if (inStatus is not (WrongPassword or WrongForPhone or NotNew or TooManyTries)) return false;
        // These digits can't be used any more, or not for a while. They are cleared first, because that removes the last message.
        if (inStatus is NotNew or TooManyTries) passwordField.Clear();
        else passwordField.SetAsWrong();
        Say(inStatus switch { NotNew => "PasswordNotNew", TooManyTries => "PasswordTooManyTries", _ => "PasswordWrong" });
        return true;
    }

    /// <summary>
    /// Shows what is wrong, followed by the link to a new password. If the parent needs a new one, a button for it replaces the link and the box to tick.
    /// While the form asks for a code, there is no link.
    /// </summary>
    void Say(string inTextId)
    {
        var reading = Reading.Program;
        var isOnlyWay = inTextId is "PasswordTooManyTries" or "PasswordNotNew";
        var hasLink = !isOnlyWay && !isCode;
        forgotPasswordButton.Object.Active = hasLink;
        parentApprovalButton.Object.Active = !isOnlyWay;
        newPasswordButton.Object.Active = isOnlyWay;
        advice.Value = inTextId.Length > 0 ? UiTexts.Get(inTextId) : "";
        var link = forgotPasswordButton.Dress().Label!;
        link.Value = UiTexts.Get(inTextId.Length > 0 ? "PasswordForgot" : "SignInPasswordForgot");
        var linkWidth = link.PreferredWidth + 4;
        var width = !hasLink ? Rect.Width : inTextId.Length == 0 ? 0 : MathF.Min(advice.PreferredWidth + 4, Rect.Width - linkWidth - 24);
        advice.Size(width, hasLink ? Line : Advice).At(reading, Anchor.UpperLeft, 0, -AdviceTop);
        advice.Anchor = hasLink ? reading.Start : reading.Of(TextAnchor.UpperLeft);
        advice.PreferLines();
        forgotPasswordButton.Size(linkWidth, Line).At(reading, Anchor.UpperLeft, width > 0 ? width + 24 : 0, -AdviceTop);
    }

    void ForgotPassword()
    {
        this.LeaveTrace("open Forgot Password");
        CloseKeyboard();
        // The code will be sent to the account's phone number, which another device may have changed.
        this.RefreshParent(OpenReset, inLocks: true);
    }

    void OpenReset()
    {
        var parent = Application.GetPlayerModel()!.parentUser!;
        if (resetDialog.IsAlive())
        {
            resetDialog.SetPhone(parent.phone, parent.countryId);
            resetDialog.OpenDialog();
            return;
        }
        Application.Need<AddressableObjectsSystem>().GetAsset(AddressableObjectsList.ForgotPasswordDialog, asset =>
        {
            resetDialog = (ResetPasswordDialog)asset;
            resetDialog.Initialize(parent.phone, parent.countryId);
            resetDialog.OnResetPassword += _ =>
            {
                passwordField.Clear();
                Focus();
            };
            resetDialog.OpenDialog();
        }, Object.GetUpwards<AppPanel>()?.Object ?? Object);
    }

    public override void ReleaseReferences()
    {
        OnChanged = OnSubmitted = null;
        resetDialog = null;
    }
}
