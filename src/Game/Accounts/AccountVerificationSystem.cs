using System.Globalization;
using Norvel.App;
using Norvel.Messages;
using Norvel.Server;

namespace Norvel.Accounts;

/// <summary>
/// Opens the parent's home when all other systems of the scene have started. Until the phone number is confirmed, the panel for the code covers the children.
/// </summary>
public sealed class AccountVerificationSystem : AppSystem, IAssignable
{
    public string invalidErrorCode = "422", tooManyRequestCode = "429";
    public string invalidCodeMessageId = "SignUpCodeWrong", tooManyRequestMessageId = "NewPasswordTooManyTries", noMoreCodesMessageId = "SignUpNoMoreCodes";

    static UserModel? Parent => Application.GetPlayerModel()!.parentUser;
    static AccountVerificationPanel Panel => Need<AccountVerificationPanel>();

    public void Assign()
    {
        Need<VersionComparerSystem>().SetData();
        if (Parent is { verified: false }) AskForVerification();
        Need<ParentHomeSystem>().OpenHome();
    }

    public void AskForVerification() => AddressableScenesSystem.OpenScene(AddressableScenesList.AccountVerification, static () =>
    {
        Panel.ResetPanel();
        Panel.OpenPanel();
    });

    public void SubmitVerificationCode(string inVerificationCode)
    {
        var request = DataBaseManager.CreatePostRequest(ApiList.VerifyRegistration());
        request.form.Add("code", inVerificationCode);
        DataBaseManager.SendRequestGeneric<object>(request, reply =>
        {
            Host.Log.Info("%% " + reply.message);
            Parent!.verifiedAt = Host.Clock.Now.Date.ToString(CultureInfo.CurrentCulture);
            Parent.verified = true;
            Panel.CodeVerificationSuccessful();
        }, (error, status) => OnRequestFail(error, status, tooManyRequestMessageId));
    }

    public void GetNewVerificationCode()
    {
        var request = DataBaseManager.CreatePostRequest(ApiList.GetVerificationCode());
        var phone = (Parent!.phone, Parent.countryId);
        request.form.Add("phone", phone.phone);
        DataBaseManager.SendRequestGeneric<object>(request, _ =>
        {
            Host.Log.Info("Success");
            Application.GetPlayerModel()!.codeSentTo = phone;
            Panel.WaitForCode();
        }, (error, status) => OnRequestFail(error, status, noMoreCodesMessageId));
    }

    /// <summary>Shows below the digits what the parent can do.</summary>
    void OnRequestFail(string inError, string inStatus, string inTooManyId)
    {
        Host.Log.Error("The phone could not be confirmed: " + inError);
        if (DataBaseManager.IsKnown(inError)) return;
        Panel.CodeVerificationFailed(inStatus == invalidErrorCode, inStatus == invalidErrorCode ? invalidCodeMessageId : inStatus == tooManyRequestCode ? inTooManyId : "SignInFailed");
    }

    public override void ReleaseReferences() { }
}
