using Norvel.App;
using Norvel.Ui;
using Norvel.Ui.Fields;
using Norvel.Ui.Keyboard;

namespace Norvel.Accounts.SignIn;

/// <summary>Asks parents for their phone number and the country that it belongs to.</summary>
public sealed partial class PhoneSectionPanel : AppPanel
{
    /// <summary>
    /// Seconds from leaving the field to the check of its number. If the parent has opened the list of countries by then, an incomplete number
    /// isn't marked as wrong.
    /// </summary>
    const float JudgeSoon = 0.2f;

    bool wasOpen;

    public CountriesDropDown countriesDropDown = null!;
    public PhoneInputField phoneInputField = null!;
    public Button submitPhoneButton = null!;
    public VirtualKeyboardDialog virtualKeyboardDialog = null!;
    public LoginLoadingScreen loadingScreen = null!;

    /// <summary>The countries beside the number. The scene's system fills the list.</summary>
    public CountryChoice Countries { get; private set; } = null!;

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        virtualKeyboardDialog.Initialize();
        phoneInputField.Initialize();
        phoneInputField.OnValueChanged += _ => VerifyPhoneField();
        phoneInputField.Field.OnFinished += _ => CallLater(nameof(JudgeSoon), VerifyPhoneField, JudgeSoon);
        phoneInputField.Field.OnSubmitted += _ => SubmitPhone();
        submitPhoneButton.OnClick += SubmitPhone;
        submitPhoneButton.Interactable = false;
        Countries = new CountryChoice(countriesDropDown, phoneInputField);
        Countries.OnChanged += VerifyPhoneField;
        countriesDropDown.OnSelectNewElement += _ => TypePhone();
        countriesDropDown.OnSelectMainItem += VerifyPhoneField;
    }

    public override void OpenPanel(Action? callback = null)
    {
        // The first time, the panel opens without a fade, which would begin with one half of the page empty.
        if (!wasOpen) OpenPanelImmediately();
        else base.OpenPanel(callback);
        if (!wasOpen) callback?.Invoke();
        wasOpen = true;
        TypePhone();
    }

    public override void ClosePanel(Action? callback = null)
    {
        virtualKeyboardDialog.CloseDialogImmediately();
        base.ClosePanel(callback);
    }

    /// <summary>Puts the cursor back into the phone number.</summary>
    public void TypePhone() => virtualKeyboardDialog.OpenKeyboard(phoneInputField.Field);

    public void SubmitPhone()
    {
        if (!IsOpen || loadingScreen.IsOpen || !submitPhoneButton.IsInteractable || Countries.Chosen is not { } country) return;
        this.LeaveTrace("Verify Phone Field");
        Need<SignInSystem>().LoginPhone(phoneInputField.Text, country.Id);
    }

    public void VerifyPhoneField()
    {
        submitPhoneButton.Interactable = Countries.Judge();
        ShowAdvice();
    }

    public void CloseDropDown() => countriesDropDown.CloseDropList();
    public void OpenLoadingScreen(Action? inGiveUp = null) => loadingScreen.Open(inGiveUp);
    public void CloseLoadingScreen() => loadingScreen.Close();
}
