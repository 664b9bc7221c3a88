using Norvel.Accounts.SignIn;
using Norvel.App;
using Norvel.Server;
using Norvel.Ui;
using Norvel.Ui.Fields;

namespace Norvel.Accounts.Care;

/// <summary>
/// Changes the phone number of the account. The parent has to enter the password and to tick a box. A common back-end then asks for the code of the new number.
/// </summary>
public sealed partial class UpdateParentPhonePanel : FormPage
{
    const string Refused = "422";

    /// <summary>The last number that the back-end has refused, and its country.</summary>
    (string phone, int? country) refused;
    /// <summary>The password, once the back-end has accepted it and asks for the code. Null while the form asks for the password.</summary>
    string? accepted;
    CountryChoice countries = null!;
    Action? changed;

    public CountriesDropDown countriesDropDown = null!;
    public PhoneInputField phoneField = null!;
    public Text currentPhoneNumber = null!;
    public ParentConsent consent = null!;

    static UserModel Parent => Models.parentUser!;

    protected override (string title, string submit) Words => ("ChangePhoneTitle", "AccountChangePhone");

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        consent.Initialize("ChangePhonePassword");
        consent.parentApprovalButton.SetText(UiTexts.Get("ChangePhoneAgree"));
        consent.OnChanged += Changed;
        consent.OnSubmitted += Submit;
        phoneField.Initialize();
        phoneField.OnValueChanged += _ => ChangedNumber();
        phoneField.Field.OnFinished += _ => SetSubmit();
        phoneField.Field.OnSubmitted += _ =>
        {
            if (phoneField.dress.State == EntryState.Valid && !consent.passwordField.IsComplete) consent.Focus();
            else Submit();
        };
        countries = new CountryChoice(countriesDropDown, phoneField);
        countries.OnChanged += ChangedNumber;
    }

    void ChangedNumber()
    {
        AskForPassword();
        Changed();
    }

    /// <summary>The password that was accepted counts for one number only, and until the back-end refuses something.</summary>
    void AskForPassword()
    {
        if (accepted == null) return;
        accepted = null;
        consent.AskForPassword();
    }

    /// <param name="inChanged">Called when the account's phone number may have changed.</param>
    public void Open(Action inChanged)
    {
        changed = inChanged;
        countries.Begin(Countries);
        phoneField.Text = "";
        refused = default;
        AskForPassword();
        consent.Clear();
        ShowNumber();
        Changed();
        OpenPanel();
        Host.Keyboard.Focus(phoneField.Field, false);
    }

    /// <summary>All countries, that of the account first.</summary>
    static List<Country> Countries => [.. Models.availableCountries.OrderBy(static country => country.id == Parent.countryId ? 0 : 1)];

    bool IsSame => phoneField.Text == Parent.phone && countries.Chosen?.Id == Parent.countryId;
    public override bool IsUnsaved => phoneField.Text.Length > 0 && !IsSame;
    bool IsRefused => refused == (phoneField.Text, countries.Chosen?.Id);

    /// <summary>Also marks a wrong number and shows what is wrong with it.</summary>
    public override bool IsValid()
    {
        var isNew = countries.Judge(IsSame || IsRefused);
        ShowAdvice();
        return isNew && consent.IsGiven;
    }

    public override void Close()
    {
        consent.CloseKeyboard();
        base.Close();
    }

    public override void UpdateData()
    {
        var country = Models.availableCountries.Find(known => known.id == countries.Chosen!.Id);
        var phone = phoneField.Text;
        var request = DataBaseManager.CreatePostRequest(ApiList.UpdateParentPhone());
        request.form.Add("newPhone", phone);
        request.form.Add("password", accepted ?? consent.Password);
        request.form.Add("countryCode", country.countryCode);
        if (accepted != null) request.form.Add("code", consent.Password);
        request.isHarmlessTwice = true;
        DataBaseManager.SendRequestGeneric<CheckPhoneResult>(request, reply =>
        {
            if (reply.data is { accessCode.Length: > 0 } asked) AskForCode(PhoneText.Write(phone, country.id), asked.accessCode == CheckPhoneResult.AtSchool);
            else Take(phone, country.id);
        }, (error, status) =>
        {
            if (status.StartsWith('4')) AskForPassword();
            if (consent.ShowWrongPassword(status)) return;
            if (status == Refused)
            {
                refused = (phone, country.id);
                SetSubmit();
                return;
            }
            Host.Log.Error("The phone number could not be changed: " + error);
            ShowRefusal(CareVerbs.WordFor(error, "CareFailed"));
            // The account may have the new number all the same. If the parent still saw the old one, the next sign-in would fail.
            this.RefreshParent(ShowStored);
        });
    }

    void AskForCode(string inPhone, bool inIsAtSchool)
    {
        var isWrong = accepted != null;
        accepted ??= consent.Password;
        consent.AskForCode(string.Format(null, UiTexts.Get(inIsAtSchool ? "SignUpCodeAtSchool" : "SignUpCodeText"), inPhone), isWrong);
    }

    void Take(string inPhone, int inCountry)
    {
        Parent.phone = inPhone;
        Parent.countryId = inCountry;
        ShowStored();
        this.RefreshParent(ShowStored);
    }

    /// <summary>
    /// Shows the account's number on all open screens, even if the parent has left this one. Closes the form once the account has the typed number.
    /// </summary>
    void ShowStored()
    {
        ShowNumber();
        GetPanel<AccountVerificationPanel>()?.SayPhone();
        changed?.Invoke();
        if (IsSame) Close();
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        changed = null;
    }
}
