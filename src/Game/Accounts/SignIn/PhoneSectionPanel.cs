using Norvel.App;
using Norvel.App.Tools;
using Norvel.Ui;
using Norvel.Ui.Fields;
using Norvel.Ui.Keyboard;

namespace Norvel.Accounts.SignIn;

/// <summary>Where parents type their phone number, after the country that it belongs to.</summary>
public sealed partial class PhoneSectionPanel : AppPanel
{
    /// <summary>The country that comes first has numbers of one length only.</summary>
    const int FirstCountry = 1, ItsDigits = 8, FewestDigits = 6;

    /// <summary>Seconds in which whoever leaves the number may have opened the countries.</summary>
    const float JudgeSoon = 0.2f;

    readonly List<CustomDropDownItem> items = [];
    PoolSystem? pool;
    CustomDropDownItem? currentSelectedCountry;
    bool isDropDownInitialised, wasOpen;

    public CountriesDropDown countriesDropDown = null!;
    public PhoneInputField phoneInputField = null!;
    public Button submitPhoneButton = null!;
    public VirtualKeyboardDialog virtualKeyboardDialog = null!;
    public LoginLoadingScreen loadingScreen = null!;
    public string countryItemName = "CountryCustomDropDown";

    PoolSystem Pool => pool ??= Need<PoolSystem>();

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        virtualKeyboardDialog.Initialize();
        phoneInputField.Initialize();
        phoneInputField.OnValueChanged += VerifyPhoneField;
        phoneInputField.Field.OnFinished += _ => CallLater(nameof(JudgeSoon), () => VerifyPhoneField(phoneInputField.Text), JudgeSoon);
        phoneInputField.Field.OnSubmitted += _ => SubmitPhone();
        submitPhoneButton.OnClick += SubmitPhone;
        submitPhoneButton.Interactable = false;
        countriesDropDown.Initialize();
        countriesDropDown.OnSearch += found => ResetCountries(found, false);
        countriesDropDown.OnSelectNewElement += _ => TypePhone();
        countriesDropDown.OnSelectMainItem += () => VerifyPhoneField(phoneInputField.Text);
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
        if (!IsOpen || loadingScreen.IsOpen || !submitPhoneButton.IsInteractable || currentSelectedCountry is not { } country) return;
        this.LeaveTrace("Verify Phone Field");
        Need<SignInSystem>().LoginPhone(phoneInputField.Text, country.Id);
    }

    public void InitCountries(IReadOnlyList<Country> countries, bool closeList)
    {
        if (countries.Count == 0) return;
        foreach (var country in countries)
        {
            var item = Pool.Spawn<CustomDropDownItem>(countryItemName);
            item.Initialize();
            item.BindCountry(country);
            items.Add(item);
            item.OnSelectItem += SelectCountry;
            countriesDropDown.AddElement(item);
            if (!isDropDownInitialised) countriesDropDown.AddCountry(country);
        }
        countriesDropDown.UpdateLayoutAndSize();
        isDropDownInitialised = true;
        countriesDropDown.SelectById(countries[0].id, closeList, true);
        SelectCountry(countriesDropDown.SelectedItem!);
    }

    public void ResetCountries(IReadOnlyList<Country>? newCountries, bool closeList)
    {
        currentSelectedCountry = null;
        foreach (var item in items)
        {
            item.ResetItem();
            item.Unselect();
            Pool.Despawn(item.Object);
        }
        items.Clear();
        if (newCountries != null) InitCountries(newCountries, closeList);
        // Nothing found: there is no country to send, and none to show.
        if (items.Count == 0) countriesDropDown.MainButton.BindCountry(new Country { countryPhonePrefix = "+" });
        VerifyPhoneField(phoneInputField.Text);
    }

    public void SelectCountry(CustomDropDownItem item)
    {
        if (currentSelectedCountry == item) return;
        currentSelectedCountry = item;
        VerifyPhoneField(phoneInputField.Text);
    }

    public void VerifyPhoneField(string value)
    {
        var isRight = currentSelectedCountry?.Id == FirstCountry ? value.Length == ItsDigits : value.Length is >= FewestDigits and <= PhoneInputField.MostDigits;
        submitPhoneButton.Interactable = isRight && currentSelectedCountry != null;
        var mayGrow = value.Length < (currentSelectedCountry?.Id == FirstCountry ? ItsDigits : FewestDigits);
        // Whoever is still typing is not wrong yet.
        if (value.Length == 0 || mayGrow && (phoneInputField.Field.HasFocus || countriesDropDown.IsExpanded)) phoneInputField.ResetToDefault();
        else if (isRight) phoneInputField.SetAsCorrect();
        else phoneInputField.SetAsWrong();
        ShowAdvice();
    }

    public void CloseDropDown() => countriesDropDown.CloseDropList();
    public void OpenLoadingScreen() => loadingScreen.Open();
    public void CloseLoadingScreen() => loadingScreen.Close();

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        items.Clear();
        currentSelectedCountry = null;
        pool = null;
    }
}
