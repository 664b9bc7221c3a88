using Norvel.App;
using Norvel.Pupil;
using Norvel.Ui;
using Norvel.Ui.Fields;

namespace Norvel.Accounts.Children;

/// <summary>The form fields for a child's name, school, gender and birthday. The school year can only be chosen for a new child.</summary>
public sealed partial class ProfileFieldsManager : SceneBehaviour
{
    GenderButton? selectedGender;
    UserModel child = new();

    /// <summary>Raised when something was typed or chosen.</summary>
    public event Action? OnChanged;
    /// <summary>Raised when the Enter key is pressed in a text field.</summary>
    public event Action? OnSubmitted;

    public StylizedInputField fullName = null!, schoolName = null!;
    public List<GenderButton> availableGenders = [];
    public BirthdayHolderManager birthdayHolder = null!;
    /// <summary>The list of school years; null unless the form is for a new child.</summary>
    public CustomDropDown? levelsDropDown;

    bool IsNew => child.id == 0;

    public void Initialize()
    {
        OnChanged += ShowMissing;
        fullName.Initialize(() => fullName.CheckTyped(!IsNew, true), () =>
        {
            fullName.CheckTyped(!IsNew, false);
            OnChanged?.Invoke();
        });
        schoolName.Initialize(null, () => OnChanged?.Invoke());
        fullName.InputField.OnSubmitted += _ => OnSubmitted?.Invoke();
        schoolName.InputField.OnSubmitted += _ => OnSubmitted?.Invoke();
        foreach (var button in availableGenders)
        {
            button.Initialize();
            button.OnSelectGender += gender =>
            {
                SelectGender(gender);
                OnChanged?.Invoke();
            };
        }
        birthdayHolder.Initialize();
        birthdayHolder.OnChanged += () => OnChanged?.Invoke();
        levelsDropDown?.Initialize();
        levelsDropDown?.OnSelectNewElement += _ => OnChanged?.Invoke();
    }

    /// <param name="inChild">The child to show. A new one has no id.</param>
    /// <param name="inIsSaved">Whether the form already shows this child, which was just saved.</param>
    public void BindData(UserModel inChild, bool inIsSaved = false)
    {
        child = inChild;
        fullName.SetString(child.fullName);
        fullName.ResetToDefault(!IsNew);
        schoolName.ResetField(child.school, true);
        SelectGender(availableGenders.Find(button => button.Value == child.Gender));
        birthdayHolder.BindDate(child.birthDate, inIsSaved);
        if (levelsDropDown == null) userLevelText.Value = child.Year();
        else levelsDropDown.SetItems(Classes, 0, UiTexts.Get("PupilClassChoose"));
        ShowMissing();
    }

    void SelectGender(GenderButton? inButton)
    {
        selectedGender = inButton;
        foreach (var button in availableGenders)
        {
            if (button == inButton) button.Select();
            else button.Unselect();
        }
    }

    public string GetFullName() => fullName.GetString();
    public string GetSchool() => schoolName.GetString();
    public Gender GetGender() => selectedGender?.Value ?? child.Gender;
    public string GetBirthday() => birthdayHolder.Date;
    public int GetLevel() => levelsDropDown?.SelectedItem?.Id ?? child.levelId;

    bool IsChanged => GetFullName() != child.fullName || GetSchool() != child.school || GetGender() != child.Gender || birthdayHolder.IsChanged;

    /// <summary>True when something is typed or chosen that isn't stored, even if it can't be saved yet.</summary>
    public bool IsUnsaved => IsChanged || birthdayHolder.IsHalf || GetLevel() != child.levelId;

    /// <summary>
    /// True when there is something to save and all of it is valid. Children who don't know the year of their birth can save the rest.
    /// </summary>
    public bool HasValidFields() => fullName.IsCorrect && (!IsNew || GetLevel() > 0) && (isOwn || !birthdayHolder.IsHalf) && (IsNew || IsChanged);

    /// <summary>Returns the child with the values of the form.</summary>
    public UserModel GetData()
    {
        var data = child.Copy();
        (data.fullName, data.Gender, data.school, data.levelId) = (GetFullName(), GetGender(), GetSchool(), GetLevel());
        // A date that the form can't read and shows as unknown stays stored.
        if (birthdayHolder.IsChanged) data.birthDate = GetBirthday();
        return data;
    }

    public override void ReleaseReferences()
    {
        OnChanged = OnSubmitted = null;
        selectedGender = null;
    }
}
