using Norvel.Presentation;
using Norvel.Pupil;
using Norvel.Ui.Fields;

namespace Norvel.Accounts.Children;

/// <summary>A card on which the parent confirms or corrects the name and gender of a child. Each card saves its own child.</summary>
public sealed partial class StudentDataVerificationCard : TJBehaviour
{
    GenderButton? selectedGender;
    UserModel data = new();
    string nameFieldValue = "";

    public Image avatar = null!;
    public StylizedInputField nameField = null!;
    public Text userLevel = null!;
    public Button saveButton = null!;
    public List<GenderButton> genderButtons = [];

    public RectTransform RectTransform => Rect;
    /// <summary>True when the child was saved with the values that the card shows.</summary>
    public bool isUpdated;
    /// <summary>
    /// Saves a child. Gets the stored child, the child with the new values, and a callback for the saved one, which isn't called if that fails.
    /// </summary>
    public Action<UserModel, UserModel, Action<UserModel>>? RequestStudentEdit { get; set; }

    public void Initialize()
    {
        void Judge()
        {
            nameField.CheckMinLength(true, false);
            ShowChange();
        }
        nameField.Initialize(Judge, Judge);
        foreach (var button in genderButtons)
        {
            button.Initialize();
            button.OnSelectGender += OnSelectGender;
        }
        saveButton.OnClick += SaveButtonClicked;
    }

    public void BindData(UserModel inStudentData)
    {
        data = inStudentData;
        isUpdated = false;
        userLevel.Value = data.Year();
        nameField.ResetField("", true);
        if (data.fullName.Length > 0) nameField.SetPlaceHolderString(data.fullName, false, true);
        BindGender(data.Gender);
        ChangeAvatar();
        ShowChange();
    }

    public void BindGender(Gender inGender)
    {
        selectedGender = null;
        foreach (var button in genderButtons) button.Unselect();
        if (genderButtons.Find(button => button.Value == inGender) is { } stored) OnSelectGender(stored);
    }

    void OnSelectGender(GenderButton inNewSelectedGender)
    {
        selectedGender?.Unselect();
        selectedGender = inNewSelectedGender;
        selectedGender.Select();
        ChangeAvatar();
        ShowChange();
    }

    void ChangeAvatar() => avatar.ShowPortrait(data.AvatarWith(GenderToSave));

    public bool IsUnsaved => !nameField.IsEmpty && nameField.GetString() != data.fullName || GenderToSave != data.Gender;
    Gender GenderToSave => selectedGender?.Value ?? data.Gender;

    /// <param name="isParentCheck">
    /// True when the parent confirms all children: a missing name is then marked. False to ask whether there is a change to save.
    /// </param>
    public bool IsValid(bool isParentCheck)
    {
        nameFieldValue = nameField.IsEmpty ? data.fullName : nameField.GetString();
        var isNamed = nameFieldValue.Length > 0 && nameField.IsCorrect;
        if (!isParentCheck) return isNamed && (nameFieldValue != data.fullName || GenderToSave != data.Gender);
        if (!isNamed) nameField.MarkAsWrong();
        ShowAdvice();
        return isNamed;
    }

    public void SaveButtonClicked()
    {
        // Reads the typed name into nameFieldValue.
        IsValid(false);
        var typed = data.Copy();
        (typed.fullName, typed.Gender) = (nameFieldValue, GenderToSave);
        RequestStudentEdit?.Invoke(data, typed, OnRequestCompeted);
    }

    void OnRequestCompeted(UserModel inStudent)
    {
        if (Object.IsDestroyed) return;
        BindData(inStudent);
        isUpdated = true;
        ShowChange();
    }

    public void SetAvatar(Picture? inSprite) => avatar.Picture = inSprite;

    public override void ReleaseReferences()
    {
        selectedGender = null;
        RequestStudentEdit = null;
    }
}
