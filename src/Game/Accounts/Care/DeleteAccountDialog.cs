using Norvel.Accounts.Children;
using Norvel.App;
using Norvel.App.Tools;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Accounts.Care;

/// <summary>Deletes a child, or the whole account. The child is the present one.</summary>
public sealed partial class DeleteAccountDialog : CareDialog
{
    const string Unknown = "401", NotFound = "404";

    bool isParent;
    // An answer was lost: what was to be deleted may be gone.
    bool mayBeGone;

    public Button returnButton = null!, submitButton = null!;
    public ParentConsent consent = null!;
    public string confirmDeleteMessageId = "ProfileDeleteConfirm", confirmParentMessageId = "AccountDeleteConfirm",
        successDeleteMessageId = "ProfileDeleted", parentSuccessDeleteMessageId = "AccountDeleted", userNotFoundMessageId = "ProfileDeleteNotFound";

    static PlayerModels Models => Application.GetPlayerModel()!;

    /// <summary>Once, after it was made. It opens by itself.</summary>
    public void Initialize(bool inIsParent)
    {
        isParent = inIsParent;
        returnButton.OnClick += CloseDeleteAccountDialog;
        submitButton.OnClick += SubmitDeleteAccountRequest;
        consent.Initialize(isParent ? "ChangePhonePassword" : "ProfileParentPassword", "");
        consent.OnChanged += () =>
        {
            refused.Say("");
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
        DataBaseManager.SendRequestGeneric<object>(request, _ => Deleted(), Failed);
    }

    void Failed(string inError, string inStatus)
    {
        if (mayBeGone && inStatus == NotFound)
        {
            Deleted();
            return;
        }
        // An account that is gone and a wrong password have the same answer.
        if (mayBeGone && isParent && inStatus == Unknown)
        {
            DataBaseManager.SendRequestGeneric<UserModel>(DataBaseManager.CreateGetRequest(ApiList.GetUser()), _ => consent.Refuse(Unknown), (_, status) =>
            {
                if (status == Unknown) Deleted();
                else refused.Say("CareFailed");
            });
            return;
        }
        if (consent.Refuse(inStatus)) return;
        if (inStatus == NotFound)
        {
            // Deleted on another device: the list is fetched anew.
            PopUps.QuickError(UiTexts.Get(userNotFoundMessageId), static () =>
            {
                Models.parentChildren = null;
                Application.LoadPlayerScene(PlayerSceneName.ParentHomeLoading);
            });
            return;
        }
        Host.Log.Error("Error Encountered: " + inError);
        refused.Say("CareFailed");
        if (inStatus == DataBaseManager.BusyStatus) return;
        mayBeGone = true;
        if (!isParent) CheckChild();
    }

    /// <summary>Only the answer may have been lost: nobody goes on playing as a child that is gone.</summary>
    void CheckChild()
    {
        var request = DataBaseManager.CreateGetRequest(ApiList.Students(Models.currentStudent!.id));
        request.isSilent = request.isImpatient = true;
        DataBaseManager.SendRequestGeneric<UserModel>(request, null, (_, status) =>
        {
            if (status == NotFound) Deleted();
        });
    }

    void Deleted()
    {
        mayBeGone = true;
        refused.Say("");
        // At once: the program may be closed over the message.
        if (isParent)
        {
            Models.Erase([.. Models.parentChildren ?? [], Models.parentUser!]);
            Models.ForgetParent();
        }
        else Models.Erase(Models.currentStudent!);
        PopUps.QuickInfo(UiTexts.Get(isParent ? parentSuccessDeleteMessageId : successDeleteMessageId), Leave);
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
        Application.LoadPlayerScene(PlayerSceneName.ParentHome);
    }

    public void RemovePlayerFromPlayerModel()
    {
        var place = Models.parentChildren?.FindIndex(static child => child.id == Models.currentStudent?.id) ?? -1;
        if (place >= 0) Models.parentChildren!.RemoveAt(place);
    }
}
