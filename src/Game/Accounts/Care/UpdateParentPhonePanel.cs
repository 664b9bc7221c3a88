using Norvel.App;
using Norvel.Server;
using Norvel.Ui;
using Norvel.Ui.Fields;

namespace Norvel.Accounts.Care;

/// <summary>Another phone number for the account. It takes the password and a tick.</summary>
public sealed partial class UpdateParentPhonePanel : FormPage
{
    const string Refused = "422";
    const int FewestDigits = 8;

    CountryChoice countries = null!;
    Action? changed;

    public CountriesDropDown countriesDropDown = null!;
    public PhoneInputField phoneField = null!;
    public Text currentPhoneNumber = null!;
    public ParentConsent consent = null!;

    static PlayerModels Models => Application.GetPlayerModel()!;
    static UserModel Parent => Models.parentUser!;

    protected override (string title, string submit) Words => ("ChangePhoneTitle", "AccountChangePhone");

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        consent.Initialize("ChangePhonePassword", "");
        consent.OnChanged += SetSubmit;
        consent.OnSubmitted += Submit;
        phoneField.Initialize();
        phoneField.OnValueChanged += _ => CheckPhoneValidity();
        phoneField.Field.OnFinished += _ => CheckPhoneValidity();
        phoneField.Field.OnSubmitted += _ =>
        {
            if (phoneField.Text.Length >= FewestDigits && !consent.passwordField.IsComplete) consent.Focus();
            else Submit();
        };
        countries = new CountryChoice(countriesDropDown, phoneField);
        countries.OnChanged += SetSubmit;
    }

    /// <param name="inChanged">The account has the new number.</param>
    public void Open(Action inChanged)
    {
        changed = inChanged;
        // The account's own country first.
        countries.List([.. Models.availableCountries.OrderBy(static country => country.id == Parent.countryId ? 0 : 1)]);
        consent.Arrange(UiTexts.Get("ChangePhoneAgree"));
        phoneField.Text = "";
        phoneField.ResetToDefault();
        consent.Clear();
        ShowNumber();
        CheckPhoneValidity();
        OpenPanel();
        Host.Input.Focus(phoneField.Field, false);
    }

    public void CheckPhoneValidity()
    {
        var isLong = phoneField.Text.Length >= FewestDigits;
        if (phoneField.Text.Length == 0 || !isLong && phoneField.Field.HasFocus) phoneField.ResetToDefault();
        else if (isLong && phoneField.Text != Parent.phone) phoneField.SetAsCorrect();
        else phoneField.SetAsWrong();
        ShowAdvice(phoneField.Text == Parent.phone ? "ChangePhoneSame" : "ChangePhoneShort");
        SetSubmit();
    }

    public bool IsValid() => phoneField.Text.Length >= FewestDigits && phoneField.Text != Parent.phone && countries.Chosen != null && consent.IsGiven;

    void SetSubmit()
    {
        Say("");
        submit.Interactable = IsValid();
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
        request.form.Add("password", consent.Password);
        request.form.Add("countryCode", country.countryCode);
        request.isImpatient = true;
        DataBaseManager.SendRequestGeneric<object>(request, _ => Take(phone, country.id), (error, status) =>
        {
            if (consent.Refuse(status)) return;
            if (status == Refused)
            {
                phoneField.SetAsWrong();
                ShowAdvice("ChangePhoneRefused");
                return;
            }
            Host.Log.Error("The phone number could not be changed: " + error);
            Say("CareFailed");
            // Whoever went on with the old number could not sign in again.
            if (status != DataBaseManager.BusyStatus) this.LookAt(ApiList.GetUser(), stored =>
            {
                if (stored.phone == phone) Take(phone, country.id);
            });
        });
    }

    void Take(string inPhone, int inCountry)
    {
        Parent.phone = inPhone;
        Parent.countryId = inCountry;
        GetPanel<AccountVerificationPanel>()?.SayPhone();
        this.RefreshParent(() => changed?.Invoke());
        Close();
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        changed = null;
    }
}
