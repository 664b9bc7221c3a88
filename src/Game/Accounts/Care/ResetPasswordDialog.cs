using Norvel.Accounts.SignIn;
using Norvel.Server;
using Norvel.Ui;
using Norvel.Ui.Fields;
using Norvel.Ui.Keyboard;

namespace Norvel.Accounts.Care;

/// <summary>Gives a parent who forgot the password a new one: the code that is sent to the phone becomes the password.</summary>
public sealed partial class ResetPasswordDialog : CareDialog
{
    const string TooOften = "429", Refused = "422";

    string phone = "";
    int country;
    Control? before;
    /// <summary>Whether the parent has to ask the school for the code.</summary>
    bool isCodeAtSchool;

    /// <summary>Raised with the new password once the back-end has stored it.</summary>
    public event Action<string>? OnResetPassword;

    public Button closeButton = null!, verifyButton = null!;
    public ResendButton resendButton = null!;
    public CodeRow passwordField = null!;
    public VirtualKeyboardDialog virtualKeyboardDialog = null!;
    public string confirmResetId = "NewPasswordQuestion", successMessageId = "NewPasswordDone", errorMessageId = "NewPasswordFailed", spamMessageId = "NewPasswordTooMany";
    /// <summary>Shown when it is unknown whether the password has changed. To make sure, the parent sends the same code again.</summary>
    public string unheardMessageId = "SignInFailed";
    /// <summary>Seconds until the parent can ask for another code.</summary>
    public float resendThreshold = 50;

    public void Initialize(string inPhone, int inCountry)
    {
        virtualKeyboardDialog.Initialize();
        passwordField.Initialize(virtualKeyboardDialog);
        passwordField.OnChanged += _ =>
        {
            SayWrong("");
            verifyButton.Interactable = passwordField.IsComplete;
        };
        passwordField.OnSubmitted += _ => VerifyCode();
        closeButton.OnClick += CloseDialog;
        verifyButton.OnClick += VerifyCode;
        verifyButton.Interactable = false;
        resendButton.button.OnClick += RequestCode;
        Show(false);
        SetPhone(inPhone, inCountry);
    }

    public void SetPhone(string inPhone, int inCountry)
    {
        // The last code was sent to another phone number, so the parent may ask for a new one at once.
        if ((phone, country) != (inPhone, inCountry)) resendButton.Stop();
        (phone, country) = (inPhone, inCountry);
        SayPhone();
    }

    public void OpenDialog()
    {
        before = Host.Keyboard.Typist;
        PopUps.QuickChoice(UiTexts.Get(confirmResetId), () =>
        {
            if (resendButton.IsWaiting) OpenFadeIn();
            else RequestCode();
        }, null, UiTexts.Get("NewPasswordSend"), UiTexts.Get("ButtonCancel"), inYesIsNextStep: true);
    }

    void OpenFadeIn()
    {
        Show(true);
        passwordField.Focus();
    }

    public void RequestCode()
    {
        var request = DataBaseManager.CreatePostRequest(ApiList.ResetCode());
        Fill(request.form, "");
        DataBaseManager.SendRequestGeneric<CheckPhoneResult>(request, reply =>
        {
            if (reply.status == 201)
            {
                isCodeAtSchool = reply.data?.accessCode == CheckPhoneResult.AtSchool;
                SayPhone();
                resendButton.Wait(resendThreshold, resendThreshold);
                AskForCode();
            }
            else PopUps.QuickError(UiTexts.Get(reply.status == 200 ? spamMessageId : errorMessageId));
        },
        // If the response got lost, the code may have been sent all the same.
        (error, status) => Failed(error, status == TooOften ? "SignUpNoMoreCodes" : errorMessageId, status.Length == 0 && error != Web.NoConnection ? AskForCode : null));

        void AskForCode()
        {
            passwordField.Clear();
            OpenFadeIn();
        }
    }

    public void VerifyCode()
    {
        if (!verifyButton.IsInteractable) return;
        var code = passwordField.Value;
        var request = DataBaseManager.CreatePostRequest(ApiList.ResetPassword());
        Fill(request.form, code);
        DataBaseManager.SendRequestGeneric<object>(request, _ => PopUps.QuickInfo(UiTexts.Get(successMessageId), () =>
        {
            CloseDialog();
            passwordField.Clear();
            resendButton.Stop();
            OnResetPassword?.Invoke(code);
        }), (error, status) =>
        {
            if (status is not (Refused or TooOften))
            {
                Failed(error, unheardMessageId, passwordField.Focus);
                return;
            }
            // The error is shown in the form, beside the digits that have to be corrected.
            passwordField.SetAsWrong();
            SayWrong(UiTexts.Get(isCodeAtSchool ? "SignUpCodeWrongAtSchool" : status == TooOften ? "NewPasswordTooManyTries" : "SignUpCodeWrong"));
            if (status == TooOften) resendButton.Stop();
        });
    }

    void Failed(string inError, string inTextId, Action? inThen = null)
    {
        Host.Log.Error("The password could not be reset: " + inError);
        if (!DataBaseManager.IsKnown(inError)) PopUps.QuickError(UiTexts.Get(inTextId), inThen);
    }

    void Fill(Form inForm, string inCode)
    {
        inForm.Add("phone", phone);
        inForm.Add("countryId", country);
        inForm.Add("token", inCode);
        inForm.Add("password", inCode);
    }

    public void CloseDialog()
    {
        Show(false);
        // Typed digits go to the form below again.
        Host.Keyboard.Typist = before;
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        OnResetPassword = null;
        before = null;
    }
}
