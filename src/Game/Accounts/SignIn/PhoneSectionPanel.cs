using Norvel.App;
using Norvel.Ui;
using Norvel.Ui.Fields;
using Norvel.Ui.Keyboard;

namespace Norvel.Accounts.SignIn;

/// <summary>Where parents type their phone number, after the country that it belongs to.</summary>
public sealed partial class PhoneSectionPanel : AppPanel
{
    /// <summary>Seconds until a number that somebody has left is judged. It isn't when they have gone on to the list of countries.</summary>
    const float JudgeSoon = 0.2f;

    bool wasOpen;

    public CountriesDropDown countriesDropDown = null!;
    public PhoneInputField phoneInputField = null!;
    public Button submitPhoneButton = null!;
    public VirtualKeyboardDialog virtualKeyboardDialog = null!;
    public LoginLoadingScreen loadingScreen = null!;

    /// <summary>Filled by the system of the scene.</summary>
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
        // The scene would begin with half a page.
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

    /// <summary>Brings the caret back to the number.</summary>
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
