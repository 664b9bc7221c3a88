using Norvel.App;
using Norvel.Ui;
using Norvel.Ui.Fields;

namespace Norvel.Accounts.Children;

/// <summary>What is known about a child and may be changed: name, school, gender, birthday. The year is only shown, but for a new child.</summary>
public sealed partial class ProfileFieldsManager : SceneBehaviour
{
    GenderButton? selectedGender;
    UserModel child = new();

    /// <summary>Something was typed or chosen.</summary>
    public event Action? OnChanged;
    /// <summary>Enter was pressed in a text.</summary>
    public event Action? OnSubmitted;

    public StylizedInputField fullName = null!, schoolName = null!;
    public List<GenderButton> availableGenders = [];
    public BirthdayHolderManager birthdayHolder = null!;
    /// <summary>The school year, which is only chosen for new children.</summary>
    public CustomDropDown? levelsDropDown;

    bool IsNew => child.id == 0;

    /// <summary>To be called before the panel that holds it is arranged.</summary>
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

    /// <param name="inChild">One without an id is new.</param>
    /// <param name="inIsSaved">It is the one that was on the form.</param>
    public void BindData(UserModel inChild, bool inIsSaved = false)
    {
        child = inChild;
        fullName.SetString(child.fullName);
        fullName.ResetToDefault(!IsNew);
        schoolName.ResetField(child.school, true);
        SelectGender(availableGenders.Find(button => button.Value == child.Gender));
        birthdayHolder.BindDate(child.birthDate, inIsSaved);
        BindLevel(true);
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

    /// <summary>Something is typed or chosen that isn't stored, whether it may be saved or not.</summary>
    public bool IsUnsaved => IsChanged || birthdayHolder.IsHalf || GetLevel() != child.levelId;

    /// <summary>There is something to save, and it may be saved. Children who don't know the year of their birth may save the rest.</summary>
    public bool HasValidFields() => fullName.IsCorrect && (!IsNew || GetLevel() > 0) && (isOwn || !birthdayHolder.IsHalf) && (IsNew || IsChanged);

    /// <summary>The child as the form has it now.</summary>
    public UserModel GetData()
    {
        var data = child.Copy();
        (data.fullName, data.Gender, data.school, data.birthDate, data.levelId) = (GetFullName(), GetGender(), GetSchool(), GetBirthday(), GetLevel());
        return data;
    }

    public override void ReleaseReferences()
    {
        OnChanged = OnSubmitted = null;
        selectedGender = null;
    }
}
