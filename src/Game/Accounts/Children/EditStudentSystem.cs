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
    /// <param name="inCallback">Gets the child as it is stored now.</param>
    /// <param name="inFailed">Gets the id of the text that says what to do.</param>
    public void RequestStudentEdit(UserModel inShown, UserModel inStudent, Action<UserModel> inCallback, Action<string> inFailed)
    {
        var request = DataBaseManager.CreatePostRequest(ApiList.Students(inStudent.id));
        request.form = inStudent.ToStudentForm().ChangedFrom(inShown.ToStudentForm());
        // Saved, though the answer was lost: the same again says so.
        request.repeats = 1;
        DataBaseManager.LogRequestBody(request);
        DataBaseManager.SendRequestGeneric<UserModel>(request, reply =>
        {
            if (reply.data is not { id: > 0 } stored)
            {
                inFailed(CareVerbs.WordFor(CareVerbs.Unheard, NotSaved));
                return;
            }
            Saved(stored);
        }, (error, _) =>
        {
            Host.Log.Error("//. Fail: " + error);
            this.LearnEnd<UserModel>(error, ApiList.Students(inStudent.id), stored => stored.ToStudentForm().Holds(request.form), Saved, end =>
            {
                if (end == CareVerbs.NotFound) CareVerbs.LeaveWhenMissing(end);
                else inFailed(CareVerbs.WordFor(end, NotSaved));
                // Whoever gives up trying sees what is stored.
                if (end == CareVerbs.Unheard && GetPanel<StudentListPanel>() is { } list) list.LookAt<UserModel>(ApiList.Students(inStudent.id), stored =>
                {
                    Application.GetPlayerModel()!.UpdateUser(stored);
                    list.BindStudent(stored);
                }, inLocks: false);
            });
        });

        void Saved(UserModel inStored)
        {
            Application.GetPlayerModel()!.UpdateUser(inStored);
            inCallback(inStored);
        }
    }

    /// <summary>The parent has confirmed all children. When nobody hears of it, the question comes again with the next visit.</summary>
    public void RequestVerifyStudents() => DataBaseManager.SendRequest(DataBaseManager.CreatePostRequest(ApiList.VerifyStudents()),
        _ => Host.Log.Info("//. Students verified"), error => Host.Log.Error("//. Students verification Faild: " + error));

    public override void ReleaseReferences() { }
}
