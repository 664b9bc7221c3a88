using Norvel.App;
using Norvel.Pupil;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Accounts.Care;

/// <summary>Deletes the current child, or the parent's whole account.</summary>
public sealed partial class DeleteAccountDialog : CareDialog
{
    bool isParent, isGone;

    public Button returnButton = null!, submitButton = null!;
    public ParentConsent consent = null!;
    public string confirmDeleteMessageId = "ProfileDeleteConfirm", confirmParentMessageId = "AccountDeleteConfirm",
        successDeleteMessageId = "ProfileDeleted", parentSuccessDeleteMessageId = "AccountDeleted", unconfirmedMessageId = "AccountDeleteUnconfirmed";

    /// <summary>Called once, after the dialog was created. Also opens it.</summary>
    public void Initialize(bool inIsParent)
    {
        isParent = inIsParent;
        returnButton.OnClick += CloseDeleteAccountDialog;
        submitButton.OnClick += SubmitDeleteAccountRequest;
        consent.Initialize(isParent ? "ChangePhonePassword" : "ProfileParentPassword");
        consent.OnChanged += () =>
        {
            refused.Show("");
            submitButton.Interactable = consent.IsGiven;
        };
        consent.OnSubmitted += SubmitDeleteAccountRequest;
        submitButton.Interactable = false;
        OpenDeleteAccountDialog();
    }

    public void OpenDeleteAccountDialog()
    {
        UpdateDialog();
        Show(true);
        consent.Focus();
    }

    public void CloseDeleteAccountDialog()
    {
        consent.Clear();
        Show(false);
    }

    public void SubmitDeleteAccountRequest()
    {
        if (!submitButton.IsInteractable) return;
        this.LeaveTrace("Submit Delete Account Request");
        var question = isParent ? UiTexts.Get(confirmParentMessageId) : Models.currentStudent.Sentence(confirmDeleteMessageId);
        PopUps.QuickChoice(question, Delete, null, UiTexts.Get("ButtonDelete"), UiTexts.Get("ProfileKeep"));
    }

    void Delete()
    {
        var request = DataBaseManager.CreateDeleteRequest(isParent ? ApiList.DeleteParentAccount() : ApiList.Students(Models.currentStudent!.id));
        request.form.Add("password", consent.Password);
        DataBaseManager.SendRequestGeneric<object>(request, _ => Deleted(isParent ? parentSuccessDeleteMessageId : successDeleteMessageId), Failed);
    }

    void Failed(string inError, string inStatus)
    {
        if (consent.ShowWrongPassword(inStatus)) return;
        Host.Log.Error("Error Encountered: " + inError);
        GoneVerbs.LeaveWhenMissing(inStatus);
        void Say() => refused.Show(CareVerbs.WordFor(inError, "CareFailed"));
        // If there was no response, reads the account to find out whether it was deleted. A retry can't tell:
        // for a deleted parent, the back-end returns the same status as for a wrong password.
        if (inStatus.Length > 0) Say();
        else this.ReadRecord<UserModel>(isParent ? ApiList.GetUser() : ApiList.Students(Models.currentStudent!.id), _ => Say(), status =>
        {
            // A missing child was deleted. An unknown parent was deleted, or a new password was chosen on another device. The program must not go on
            // with a user who was deleted.
            if (status == (isParent ? CareVerbs.Unknown : GoneVerbs.NotFound)) Deleted(isParent ? unconfirmedMessageId : successDeleteMessageId);
            else Say();
        });
    }

    void Deleted(string inMessageId)
    {
        if (isGone) return;
        isGone = true;
        refused.Show("");
        // The data are erased before the message is shown, because the program may be closed while the message is open.
        if (isParent)
        {
            Models.Erase([.. Models.parentChildren ?? [], Models.parentUser!]);
            Models.ForgetParent();
        }
        else Models.Erase(Models.currentStudent!);
        PopUps.QuickInfo(UiTexts.Get(inMessageId), Leave);
    }

    void Leave()
    {
        Models.levelIconsHolder.ClearAll();
        Models.giftsIconsHolder.ClearAll();
        if (isParent)
        {
            Models.GoToSignIn();
            return;
        }
        RemovePlayerFromPlayerModel();
        Models.ForgetStudent();
        Application.LoadPlayerSceneAnyway(PlayerSceneName.ParentHome);
    }

    public void RemovePlayerFromPlayerModel()
    {
        var place = Models.parentChildren?.FindIndex(static child => child.id == Models.currentStudent?.id) ?? -1;
        if (place >= 0) Models.parentChildren!.RemoveAt(place);
    }
}
