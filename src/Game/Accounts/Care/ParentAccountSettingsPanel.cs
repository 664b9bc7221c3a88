using Norvel.Accounts.Children;
using Norvel.App;
using Norvel.Ui;
using Norvel.Ui.Fields;

namespace Norvel.Accounts.Care;

/// <summary>The form with the parent's details. It also leads to the forms that change the phone number and delete the account.</summary>
public sealed partial class ParentAccountSettingsPanel : FormPage
{
    GenderButton? selectedGender;
    (string, string, string, int, Gender?) shown;

    public StylizedInputField nameField = null!, mailField = null!, addressField = null!;
    public CustomDropDown statesDropDown = null!;
    public List<GenderButton> genderButtons = [];
    public Button changePhone = null!, deleteAccount = null!;

    static IEnumerable<(int, string)> States => (Models.country.states ?? []).Select(static state => (state.id, state.name));
    /// <summary>The account that the form was filled with.</summary>
    UserModel Parent { get; set; } = new();

    protected override (string title, string submit) Words => ("AccountTitle", "ButtonSave");

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        foreach (var field in (StylizedInputField[])[nameField, mailField, addressField])
        {
            field.Initialize(() => Judge(field, true), () => Judge(field, false));
            field.InputField.OnSubmitted += _ => Submit();
        }
        statesDropDown.Initialize();
        statesDropDown.OnSelectNewElement += _ =>
        {
            ShowAdvice();
            Changed();
        };
        foreach (var button in genderButtons)
        {
            button.OnSelectGender += chosen =>
            {
                ShowGender(chosen);
                ShowAdvice();
                Changed();
            };
            button.Initialize();
        }
        deleteAccount.OnClick += OpenDeleteAccountDialog;
        deleteAccount.Object.SiblingIndex = int.MaxValue;
        changePhone.OnClick += ChangePhoneNumber;
    }

    /// <summary>Fills the form with the stored account.</summary>
    public void DisplayParentData()
    {
        Parent = Models.parentUser!;
        nameField.SetString(Parent.fullName);
        mailField.SetString(Parent.email);
        addressField.SetString(Parent.address);
        foreach (var field in (StylizedInputField[])[nameField, mailField, addressField]) field.ResetToDefault(true);
        ShowStates(Parent.stateId);
        ShowGender(genderButtons.Find(button => button.Value == Parent.Gender));
        ShowPhone();
        shown = Entered;
        ShowAdvice();
        Changed();
    }

    (string name, string mail, string address, int state, Gender? gender) Entered =>
        (nameField.GetString(), mailField.GetString(), addressField.GetString(), statesDropDown.SelectedItem?.Id ?? 0, selectedGender?.Value);

    /// <summary>
    /// Called when the account was loaded again or its phone number was changed. If the parent has edited the form meanwhile, only the phone number
    /// and the list of regions are updated.
    /// </summary>
    public void ShowStored()
    {
        if (!IsOpen) return;
        ShowPhone();
        if (Entered == shown) DisplayParentData();
        else ShowStates(Entered.state);
    }

    /// <summary>The phone number is only shown here: it is changed in a form of its own.</summary>
    void ShowPhone() => phone.Value = PhoneText.Write(Models.parentUser!.phone, Models.parentUser.countryId);

    /// <summary>
    /// A parent whose region isn't in the list is asked to choose one. No region is preselected, so that none is stored by mistake.
    /// </summary>
    void ShowStates(int inChosen) => statesDropDown.SetItems(States, inChosen, UiTexts.Get("AccountStateChoose"));

    /// <param name="inChosen">Null until the parent has chosen.</param>
    void ShowGender(GenderButton? inChosen)
    {
        selectedGender?.Unselect();
        selectedGender = inChosen;
        inChosen?.Select();
    }

    /// <summary>Checks a field. While the parent is still typing, an incomplete text isn't marked as wrong.</summary>
    void Judge(StylizedInputField inField, bool inIsFinished)
    {
        if (inField == mailField) inField.IsEmail(true);
        else inField.CheckMinLength(true, false);
        if (!inIsFinished && !inField.IsCorrect) inField.ResetToDefault(false);
        ShowAdvice();
        if (!inIsFinished) Changed();
    }

    public override bool IsUnsaved => !nameField.IsEmpty && nameField.GetString() != Parent.fullName || mailField.GetString() != Parent.email || addressField.GetString() != Parent.address
        || statesDropDown.SelectedItem is { } state && state.Id != Parent.stateId || selectedGender is { } chosen && (int)chosen.Value != Parent.gender;

    public override bool IsValid() => nameField.IsCorrect && mailField.IsCorrect && addressField.IsCorrect && IsUnsaved;

    public override void UpdateData()
    {
        var changed = new UserModel(Parent)
        {
            email = mailField.GetString(), address = addressField.GetString(), gender = (int)(selectedGender?.Value ?? Parent.Gender), stateId = statesDropDown.SelectedItem?.Id ?? Parent.stateId,
        };
        // An empty field keeps the stored name, because every account needs one.
        if (!nameField.IsEmpty) changed.fullName = nameField.GetString();
        Need<ParentAccountSettingsSystem>().UpdateDataBase(Parent, changed);
    }

    /// <summary>Reports that nothing was saved. The typed values stay.</summary>
    public void SayWrong(string inTextId) => ShowRefusal(inTextId);

    public void ChangePhoneNumber() =>
        AddressableScenesSystem.OpenScene(AddressableScenesList.UpdateParentPhone, () => Need<UpdateParentPhonePanel>().Open(ShowStored));

    public void OpenDeleteAccountDialog() => CareDialog.Open<DeleteAccountDialog>(AddressableObjectsList.DeleteProfilDialog, Object,
        static dialog => dialog.Initialize(true), static dialog => dialog.OpenDeleteAccountDialog());
}
