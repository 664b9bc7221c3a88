/*
 * Collects the password for a phone number and passes both to SignInSystem, which sends the
 * request. SetPhone comes before OpenPanel, since it stores the number and empties the digits. The
 * button and the keyboard both lead to SubmitPassword. While the loading screen is open,
 * submitting, resetting and going back do nothing.
 */
using Norvel.App;
using Norvel.Ui;
using Norvel.Ui.Fields;
using Norvel.Ui.Keyboard;

namespace Norvel.Accounts.SignIn;

/// <summary>Asks for the four digits of the password, after the phone number.</summary>
public sealed partial class PasswordSectionPanel : AppPanel
{
    /// <summary>
    /// Sent with the password. The country isn't stored: LoginAccount uses SignInSystem's own
    /// CountryId, and the one given to SetPhone only shapes the text.
    /// </summary>
    string phone = "";

    public CodeRow passwordField = null!;
    public Button submitPasswordButton = null!, returnButton = null!, forgotPasswordButton = null!;
    public VirtualKeyboardDialog virtualKeyboardDialog = null!;
    public LoginLoadingScreen loadingScreen = null!;

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        virtualKeyboardDialog.Initialize();
        passwordField.Initialize(virtualKeyboardDialog);
        // A change also withdraws the message about a wrong password, because it concerned the
        // earlier digits.
        passwordField.OnChanged += _ =>
        {
            submitPasswordButton.Interactable = passwordField.IsComplete;
            SayWrong(false);
        };
        passwordField.OnSubmitted += _ => SubmitPassword();
        submitPasswordButton.OnClick += SubmitPassword;
        returnButton.OnClick += ReturnToPhone;
        forgotPasswordButton.OnClick += ForgotPassword;
        submitPasswordButton.Interactable = false;
    }

    public void SetPhone(string inPhone, int inCountry)
    {
        phone = inPhone;
        account.Value = string.Format(null, UiTexts.Get("SignInPasswordText"), PhoneText.Write(phone, inCountry));
        passwordField.Clear();
    }

    public override void OpenPanel(Action? callback = null)
    {
        base.OpenPanel(callback);
        TypePassword();
    }

    /// <summary>Opens the keyboard for the first digit, which the next key replaces.</summary>
    public void TypePassword() => passwordField.fields[0].OpenKeyboard();

    public void SubmitPassword()
    {
        // LoginAccount opens the loading screen, so a second tap or key during the request ends
        // here.
        if (!IsOpen || loadingScreen.IsOpen) return;
        this.LeaveTrace("Submit Password");
        Need<SignInSystem>().LoginAccount(phone, passwordField.Value);
    }

    public void ForgotPassword()
    {
        if (!IsOpen || loadingScreen.IsOpen) return;
        this.LeaveTrace("Forgot Password");
        Need<SignInSystem>().ResetPassword();
    }

    /// <summary>
    /// SignInSystem also offers this as an answer after a wrong password. It closes the loading
    /// screen beforehand, or the check below would ignore that answer.
    /// </summary>
    public void ReturnToPhone()
    {
        if (!IsOpen || loadingScreen.IsOpen) return;
        virtualKeyboardDialog.CloseDialogImmediately();
        Need<PhoneSectionPanel>().OpenPanel();
        ClosePanel();
    }

    /// <summary>
    /// LoginAccount passes an action that cancels its request, uncovers the form and opens the
    /// keyboard again.
    /// </summary>
    public void OpenLoadingScreen(Action? inGiveUp = null) => loadingScreen.Open(inGiveUp);
    public void CloseLoadingScreen() => loadingScreen.Close();
}
