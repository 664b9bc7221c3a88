using Norvel.App;
using Norvel.Ui;
using Norvel.Ui.Fields;
using Norvel.Ui.Keyboard;

namespace Norvel.Accounts.Care;

/// <summary>What only the parent may decide: the four digits of the account and a tick. It says itself what is wrong with them.</summary>
public sealed class ParentConsent : SceneBehaviour
{
    const float Label = FieldVerbs.LabelHeight, Digits = 152, Line = 48, Advice = 84, Gap = 12, Box = 78;
    const float AdviceTop = Label + Digits + Gap, BoxTop = AdviceTop + Advice + Gap;
    public const float Height = BoxTop + Box;
    const string WrongPassword = "401", WrongForPhone = "400", TooManyTries = "429";

    ResetPasswordDialog? resetDialog;
    Text label = null!, advice = null!;
    VirtualKeyboardDialog keyboard = null!;
    HandIndicator handIndicator = null!;
    Button newPasswordButton = null!;
    string labelId = "", agreeing = "", wrong = "";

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
        consent.label = inside.FieldLabel("Label").Edge(Anchor.Top, Label);
        consent.passwordField = inside.Code("Password");
        consent.hideShowButton = HideShowButton.Build(inside, "Show digits");
        consent.advice = inside.Text("Advice", "", 30, 700, Look.CoralLip);
        consent.forgotPasswordButton = inside.Link("Forgot password");
        consent.parentApprovalButton = AgreeBox.Build(inside, "Approval", inWidth);
        consent.newPasswordButton = inside.Push("Other password", "", Look.White, new ButtonSize(72, 22, 6, 32)).Framed().Hidden();
        consent.handIndicator = HandIndicator.Build(inside);
        consent.keyboard = VirtualKeyboardDialog.Build(inside);
        return consent;
    }

    /// <param name="inLabelId">Whose password it is.</param>
    /// <param name="inAgreeing">What the parent agrees to.</param>
    public void Initialize(string inLabelId, string inAgreeing)
    {
        labelId = inLabelId;
        // Its words are the program's here, not those of an exercise.
        keyboard.deleteLabels = [];
        keyboard.Initialize();
        // Above the dialog that the digits lie in.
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
        Arrange(inAgreeing);
    }

    /// <summary>The program speaks another language, or the sentence has changed.</summary>
    public void Arrange(string inAgreeing)
    {
        agreeing = inAgreeing;
        var reading = Reading.Program;
        label.Value = UiTexts.Get(labelId);
        keyboard.deleteButtonText!.Value = UiTexts.Get("ButtonDelete");
        label.Anchor = reading.Of(TextAnchor.UpperLeft);
        forgotPasswordButton.Dress().Label!.Anchor = reading.Start;
        passwordField.At(reading, Anchor.UpperLeft, 0, -Label);
        hideShowButton.At(reading, Anchor.UpperLeft, passwordField.Rect.Width + 20, -Label - (Digits - hideShowButton.Rect.Height) / 2);
        parentApprovalButton.At(reading, Anchor.UpperLeft, 0, -BoxTop);
        parentApprovalButton.Say(agreeing);
        newPasswordButton.Dress().Label!.Value = UiTexts.Get("SignInNewPassword");
        newPasswordButton.Width(newPasswordButton.Dress().Label!.PreferredWidth + 72).At(reading, Anchor.UpperLeft, 0, -BoxTop);
        // It points at the box from the side that the sentence leaves free.
        handIndicator.At(reading, Anchor.UpperLeft, 52, -BoxTop - 58);
        Say(wrong);
    }

    void Changed()
    {
        handIndicator.StopAnimation(false);
        if (passwordField.IsComplete && !parentApprovalButton.IsAgreed) handIndicator.AnimateHandHorizontally(Reading.Program.FromRight);
        OnChanged?.Invoke();
    }

    /// <summary>The digits can be typed at once.</summary>
    public void Focus() => passwordField.Focus();

    /// <summary>The digits go, the tick too: the next to come here may be the child.</summary>
    public void Clear()
    {
        passwordField.Clear();
        hideShowButton.Hide();
        parentApprovalButton.Set(false);
        CloseKeyboard();
    }

    public void CloseKeyboard() => keyboard.CloseDialogImmediately();

    /// <summary>Says what to do when it is the password that the back-end refused.</summary>
    /// <returns>False when something else was wrong.</returns>
    public bool Refuse(string inStatus)
    {
        if (inStatus is not (WrongPassword or WrongForPhone or TooManyTries)) return false;
        // More tries are no use for a while.
        if (inStatus == TooManyTries) passwordField.Clear();
        else passwordField.SetAsWrong();
        Say(inStatus == TooManyTries ? "PasswordTooManyTries" : "PasswordWrong");
        return true;
    }

    /// <summary>The way to a new password stands behind what is wrong; where it is the only one left, in place of the tick.</summary>
    void Say(string inTextId)
    {
        wrong = inTextId;
        var reading = Reading.Program;
        var isOnlyWay = inTextId == "PasswordTooManyTries";
        forgotPasswordButton.Object.Active = parentApprovalButton.Object.Active = !isOnlyWay;
        newPasswordButton.Object.Active = isOnlyWay;
        advice.Value = inTextId.Length > 0 ? UiTexts.Get(inTextId) : "";
        var link = forgotPasswordButton.Dress().Label!;
        link.Value = UiTexts.Get(inTextId.Length > 0 ? "PasswordForgot" : "SignInPasswordForgot");
        var linkWidth = link.PreferredWidth + 4;
        var width = isOnlyWay ? Rect.Width : inTextId.Length == 0 ? 0 : MathF.Min(advice.PreferredWidth + 4, Rect.Width - linkWidth - 24);
        advice.Size(width, isOnlyWay ? Advice : Line).At(reading, Anchor.UpperLeft, 0, -AdviceTop);
        advice.Anchor = isOnlyWay ? reading.Of(TextAnchor.UpperLeft) : reading.Start;
        advice.PreferLines();
        forgotPasswordButton.Size(linkWidth, Line).At(reading, Anchor.UpperLeft, width > 0 ? width + 24 : 0, -AdviceTop);
    }

    void ForgotPassword()
    {
        this.LeaveTrace("open Forgot Password");
        CloseKeyboard();
        // The code goes to the number that the account has now.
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
