using Norvel.Accounts.Care;
using Norvel.App;
using Norvel.Pupil;
using Norvel.Server;

namespace Norvel.Accounts.Children;

/// <summary>Saves what a parent changes about a child.</summary>
public sealed class EditStudentSystem : AppSystem
{
    public const string NotSaved = "PupilNotSaved";

    /// <param name="isEditData">Whether the parent changes all details of the child, or only enters its name.</param>
    public void OpenEditStudent(StudentAccountCard inStudentCard, bool isEditData)
    {
        if (isEditData) Need<EditStudentDataPanel>().BindData(inStudentCard);
        else Need<EditStudentPanel>().BindData(inStudentCard);
    }

    /// <param name="inShown">The child that the form was filled with. Only what differs
    /// from it is sent, because the back-end may have newer values for the rest.</param>
    /// <param name="inTyped">The child with the values of the form.</param>
    /// <param name="inCallback">Called with the child as it is stored now.</param>
    /// <param name="inFailed">Called with the id of the text that says what to do.</param>
    /// <param name="inGone">Called when the child was deleted on another device. If it is null, the parent returns to the list of children.</param>
    public void RequestStudentEdit(UserModel inShown, UserModel inTyped, Action<UserModel> inCallback, Action<string> inFailed, Action? inGone = null)
    {
        var request = DataBaseManager.CreatePostRequest(ApiList.Students(inShown.id));
        request.form = inTyped.ToStudentForm().ChangedFrom(inShown.ToStudentForm());
        request.isHarmlessTwice = true;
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
            if (status != GoneVerbs.NotFound) inFailed(CareVerbs.WordFor(error, NotSaved));
            else if (inGone != null) inGone();
            else GoneVerbs.LeaveWhenMissing(status);
        });
    }

    /// <summary>Called when the parent has confirmed all children. If the request fails, the parent is asked again at the next visit.</summary>
    public void RequestVerifyStudents() => DataBaseManager.SendRequest(DataBaseManager.CreatePostRequest(ApiList.VerifyStudents()),
        _ => Host.Log.Info("//. Students verified"), error => Host.Log.Error("//. Students verification Faild: " + error), skipLock: true);

    public override void ReleaseReferences() { }
}
