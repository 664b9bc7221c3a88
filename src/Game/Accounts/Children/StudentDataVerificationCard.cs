using Norvel.Presentation;
using Norvel.Ui;
using Norvel.Ui.Fields;

namespace Norvel.Accounts.Children;

/// <summary>A child whose name and gender the parent confirms or corrects. Each card saves its own child.</summary>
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
    /// <summary>This child was saved as it stands there.</summary>
    public bool isUpdated;
    /// <summary>Gets the child as it is shown, and as it is to be. Calls back with the stored one; not at all when that fails.</summary>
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
        Arrange();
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

    /// <param name="isParentCheck">Before all children are confirmed: a missing name is marked. Otherwise: is there a change to save?</param>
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
        // The name as it stands now, whoever asks.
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
