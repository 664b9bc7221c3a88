using Norvel.Accounts.Children;
using Norvel.App;
using Norvel.Ui;
using Norvel.Ui.Fields;

namespace Norvel.Accounts.Care;

/// <summary>Who the parent is. From here also to another phone number, and to the end of the account.</summary>
public sealed partial class ParentAccountSettingsPanel : FormPage
{
    GenderButton? selectedGender;
    (string, string, string, int, Gender?) shown;

    public StylizedInputField nameField = null!, mailField = null!, addressField = null!;
    public CustomDropDown statesDropDown = null!;
    public List<GenderButton> genderButtons = [];
    public Button changePhone = null!, deleteAccount = null!;

    static PlayerModels Models => Application.GetPlayerModel()!;
    static IEnumerable<(int, string)> States => (Models.country.states ?? []).Select(static state => (state.id, state.name));
    /// <summary>What the form was filled with.</summary>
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

    /// <summary>Fills the form with what is stored.</summary>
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

    /// <summary>Another device may have changed the account. What is typed here meanwhile stays, and alone counts as changed.</summary>
    public void ShowStored()
    {
        if (!IsOpen) return;
        ShowPhone();
        if (Entered == shown) DisplayParentData();
        else ShowStates(Entered.state);
    }

    /// <summary>It has a form of its own: nobody types it here.</summary>
    void ShowPhone() => phone.Value = PhoneText.Write(Models.parentUser!.phone, Models.parentUser.countryId);

    /// <summary>Whoever has no region there is asked for it: nothing is stored that nobody has chosen.</summary>
    void ShowStates(int inChosen)
    {
        statesDropDown.SetItems(States, inChosen, UiTexts.Get("AccountStateChoose"));
        statesDropDown.ChangeItemsLabelsAlignment(Reading.Program.FromRight);
    }

    /// <param name="inChosen">None as long as the parent hasn't said.</param>
    void ShowGender(GenderButton? inChosen)
    {
        selectedGender?.Unselect();
        selectedGender = inChosen;
        inChosen?.Select();
    }

    /// <summary>Who is still typing is not wrong yet.</summary>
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
        // Nobody is without a name.
        if (!nameField.IsEmpty) changed.fullName = nameField.GetString();
        Need<ParentAccountSettingsSystem>().UpdateDataBase(Parent, changed);
    }

    /// <summary>Nothing was saved; what was typed stays.</summary>
    public void SayWrong(string inTextId) => Say(inTextId);

    public void ChangePhoneNumber() =>
        AddressableScenesSystem.OpenScene(AddressableScenesList.UpdateParentPhone, () => Need<UpdateParentPhonePanel>().Open(ShowStored));

    public void OpenDeleteAccountDialog() => CareDialog.Bring<DeleteAccountDialog>(AddressableObjectsList.DeleteProfilDialog, Object,
        static dialog => dialog.Initialize(true), static dialog => dialog.OpenDeleteAccountDialog());
}
