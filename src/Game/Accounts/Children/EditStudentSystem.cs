using Norvel.Accounts.Care;
using Norvel.App;
using Norvel.Server;

namespace Norvel.Accounts.Children;

/// <summary>Saves what a parent changes about a child.</summary>
public sealed class EditStudentSystem : AppSystem
{
    public const string NotSaved = "PupilNotSaved";

    /// <param name="isEditData">All there is to say about the child, not only its name.</param>
    public void OpenEditStudent(StudentAccountCard inStudentCard, bool isEditData)
    {
        if (isEditData) Need<EditStudentDataPanel>().BindData(inStudentCard);
        else Need<EditStudentPanel>().BindData(inStudentCard);
    }

    /// <param name="inShown">What the form was filled with. The rest may be newer on the back-end, and stays.</param>
    /// <param name="inTyped">The child as the form has it.</param>
    /// <param name="inCallback">Gets the child as it is stored now.</param>
    /// <param name="inFailed">Gets the id of the text that says what to do.</param>
    /// <param name="inGone">The child was deleted on another device. Where nobody sees to that, it leads back to the others.</param>
    public void RequestStudentEdit(UserModel inShown, UserModel inTyped, Action<UserModel> inCallback, Action<string> inFailed, Action? inGone = null)
    {
        var request = DataBaseManager.CreatePostRequest(ApiList.Students(inShown.id));
        request.form = inTyped.ToStudentForm().ChangedFrom(inShown.ToStudentForm());
        request.isHarmlessTwice = true;
        DataBaseManager.LogRequestBody(request);
        DataBaseManager.SendRequestGeneric<UserModel>(request, reply =>
        {
            if (reply.data is not { id: > 0 } stored)
            {
                inFailed(NotSaved);
                return;
            }
            Application.GetPlayerModel()!.UpdateUser(stored);
            inCallback(stored);
        }, (error, status) =>
        {
            Host.Log.Error("//. Fail: " + error);
            if (status != CareVerbs.NotFound) inFailed(CareVerbs.WordFor(error, NotSaved));
            else if (inGone != null) inGone();
            else CareVerbs.LeaveWhenMissing(status);
        });
    }

    /// <summary>The parent has confirmed all children. When nobody hears of it, the question comes again with the next visit.</summary>
    public void RequestVerifyStudents() => DataBaseManager.SendRequest(DataBaseManager.CreatePostRequest(ApiList.VerifyStudents()),
        _ => Host.Log.Info("//. Students verified"), error => Host.Log.Error("//. Students verification Faild: " + error), skipLock: true);

    public override void ReleaseReferences() { }
}
