using Norvel.App;
using Norvel.Server;

namespace Norvel.Accounts.Care;

/// <summary>Saves what a parent changes about the account.</summary>
public sealed class ParentAccountSettingsSystem : AppSystem
{
    /// <summary>What the back-end says about the phone number that comes along.</summary>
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

    /// <param name="inShown">What the form was filled with: the rest may be newer on the back-end.</param>
    public void UpdateDataBase(UserModel inShown, UserModel inNewData)
    {
        var request = DataBaseManager.CreatePostRequest(ApiList.GetUser());
        request.form = inNewData.UpdateParentForm().ChangedFrom(inShown.UpdateParentForm());
        request.isHarmlessTwice = true;
        DataBaseManager.LogRequestBody(request);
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
