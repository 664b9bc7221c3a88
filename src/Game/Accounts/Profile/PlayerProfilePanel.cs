using Norvel.Accounts.Care;
using Norvel.Accounts.Children;
using Norvel.App;
using Norvel.Shell.Hub;
using Norvel.Ui;

namespace Norvel.Accounts.Profile;

/// <summary>The screen on which pupils edit their own details.</summary>
public sealed partial class PlayerProfilePanel : AppPanel, IForm
{
    public ProfileCardManager cardManager = null!;
    public ProfileFieldsManager fieldsManager = null!;
    public Button saveBtn = null!, upgradeLevelBtn = null!, deleteAccountBtn = null!, returnButton = null!;

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        cardManager.Initialize(this);
        fieldsManager.Initialize();
        fieldsManager.OnChanged += () =>
        {
            Say("");
            UpdateSubmitButton();
        };
        fieldsManager.OnSubmitted += Save;
        saveBtn.OnClick += Save;
        upgradeLevelBtn.OnClick += OpenGraduationDialog;
        deleteAccountBtn.OnClick += OpenDeleteAccountDialog;
        // This scene is opened from the hub or from the trophies. The origin is read now, because a failed change of scene would overwrite it.
        var origin = Application.PreviousScene == PlayerSceneName.Achievements ? PlayerSceneName.Achievements : PlayerSceneName.MainApp;
        returnButton.OnClick += () => Application.LoadPlayerScene(origin);
    }

    public bool IsUnsaved => fieldsManager.IsUnsaved || cardManager.IsChanged;

    public override void OpenPanel(Action? callback = null)
    {
        if (Models.currentStudent is { } pupil)
        {
            cardManager.BindData(pupil);
            fieldsManager.BindData(pupil);
        }
        Say("");
        UpdateSubmitButton();
        base.OpenPanel(callback);
        this.LetScriptGoOn();
    }

    public void UpdateSubmitButton() => saveBtn.Interactable = fieldsManager.HasValidFields() || cardManager.IsChanged;

    void Save()
    {
        if (saveBtn.IsInteractable) UpdateServerSideData();
    }

    /// <summary>Saves the whole form. A name that can't be saved yet stays in its field.</summary>
    public void UpdateServerSideData()
    {
        if (Models.currentStudent is not { } pupil) return;
        this.LeaveTrace("update Profile Btn Clicked");
        Say("");
        var typed = fieldsManager.GetData();
        typed.avatarId = cardManager.AvatarId;
        if (!fieldsManager.fullName.IsCorrect) typed.fullName = pupil.fullName;
        Need<EditStudentSystem>().RequestStudentEdit(pupil, typed, stored => OnComplete(pupil, stored), refusal =>
        {
            if (this.IsAlive()) Say(refusal == EditStudentSystem.NotSaved ? "ProfileNotSaved" : refusal);
        });
    }

    /// <summary>Updates the pupil and the form with the stored values, unless another pupil is playing when the response arrives.</summary>
    void OnComplete(UserModel inPupil, UserModel inStored)
    {
        if (inPupil.relatedStudentId != 0 && Models.parentChildren?.Find(child => child.id == inPupil.relatedStudentId) is { } related)
            (related.avatarId, related.fullName) = (inStored.avatarId, inStored.fullName);
        if (Models.currentStudent is not { } current || current.id != inStored.id) return;
        current.Take(inStored);
        // The family's list now contains the stored record, which would miss later changes such as another pet.
        Models.UpdateUser(current);
        if (!this.IsAlive()) return;
        cardManager.BindData(current);
        GetPanel<NavigationSidePanel>()?.SetAvatar();
        var unsaved = fieldsManager.fullName.IsCorrect ? null : fieldsManager.GetFullName();
        fieldsManager.BindData(current, inIsSaved: true);
        if (unsaved != null) fieldsManager.fullName.InputField.Value = unsaved;
        Say("");
        UpdateSubmitButton();
    }

    public void OpenGraduationDialog() => CareDialog.Open<GraduationDialog>(AddressableObjectsList.GraduationDialog, Object,
        static dialog => dialog.Initialize(), static dialog => dialog.OpenGraduationDialog());

    public void OpenDeleteAccountDialog() => CareDialog.Open<DeleteAccountDialog>(AddressableObjectsList.DeleteProfilDialog, Object,
        static dialog => dialog.Initialize(false), static dialog => dialog.OpenDeleteAccountDialog());

    void Say(string inRefusal)
    {
        note.Show(inRefusal);
        saveBtn.Dress().Label!.Value = UiTexts.Get(inRefusal.Length > 0 ? "ButtonTryAgain" : "ButtonSave");
        if (inRefusal.Length > 0) UpdateSubmitButton();
    }
}
