using Norvel.App;
using Norvel.Server;

namespace Norvel.Accounts.Care;

/// <summary>Saves a parent's changes to the account.</summary>
public sealed class ParentAccountSettingsSystem : AppSystem
{
    /// <summary>The back-end's response to a save. Its error codes concern the phone number.</summary>
    public sealed class RequestResult
    {
        public int errorCode;
        public bool updatePhone;
    }

    public int invalidPhoneCode = 1001, usedPhoneCode = 1002;
    public string invalidPhoneMessageId = "AccountPhoneUsed", verifyEnteredDataId = "AccountNotSaved";

    static ParentAccountSettingsPanel Panel => Need<ParentAccountSettingsPanel>();

    public void Open()
    {
        Panel.DisplayParentData();
        Panel.OpenPanel();
        Panel.RefreshParent(Panel.ShowStored);
    }

    /// <param name="inShown">The account that the form was filled with. Only what differs
    /// from it is sent, because the back-end may have newer values for the rest.</param>
    public void UpdateDataBase(UserModel inShown, UserModel inNewData)
    {
        var request = DataBaseManager.CreatePostRequest(ApiList.GetUser());
        request.form = inNewData.UpdateParentForm().ChangedFrom(inShown.UpdateParentForm());
        request.isHarmlessTwice = true;
        DataBaseManager.SendRequestGeneric<RequestResult>(request, reply =>
        {
            if (reply.data?.errorCode is { } code && (code == invalidPhoneCode || code == usedPhoneCode))
            {
                Panel.SayWrong(invalidPhoneMessageId);
                return;
            }
            Saved(inNewData);
        }, (error, _) =>
        {
            Host.Log.Error("failed to Updated Parent " + error);
            Panel.SayWrong(CareVerbs.WordFor(error, verifyEnteredDataId));
        });
    }

    void Saved(UserModel inNewData)
    {
        Application.GetPlayerModel()!.Take(inNewData);
        Panel.ClosePanel();
        this.RefreshParent(static () => { });
    }

    public override void ReleaseReferences() { }
}
