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
    /// <param name="inTyped">Tells the child as the form has it.</param>
    /// <param name="inCallback">Gets the child as it is stored now.</param>
    /// <param name="inFailed">Gets the id of the text that says what to do.</param>
    /// <param name="inGone">The child was deleted on another device. Where nobody sees to that, it leads back to the others.</param>
    public void RequestStudentEdit(UserModel inShown, Func<UserModel> inTyped, Action<UserModel> inCallback, Action<string> inFailed, Action? inGone = null)
    {
        var (address, typed) = (ApiList.Students(inShown.id), inTyped().ToStudentForm());
        var request = DataBaseManager.CreatePostRequest(address);
        request.form = typed.ChangedFrom(inShown.ToStudentForm());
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
            this.LearnEnd<UserModel>(error, address, IsDone, Saved, end =>
            {
                if (end == CareVerbs.NotFound && inGone != null) inGone();
                else if (end == CareVerbs.NotFound) CareVerbs.LeaveWhenMissing(end);
                else inFailed(CareVerbs.WordFor(end, NotSaved));
                if (end == CareVerbs.Unheard) this.LookAt<UserModel>(address, Learn, inLocks: false);
            });
        });

        bool IsDone(UserModel inStored) => inStored.ToStudentForm().Holds(request.form);

        // Whoever has gone back sees what is stored, and whoever types on keeps it.
        void Learn(UserModel inStored)
        {
            if (IsDone(inStored) && typed.Holds(inTyped().ToStudentForm()))
            {
                Saved(inStored);
                return;
            }
            Application.GetPlayerModel()!.UpdateUser(inStored);
            GetPanel<StudentListPanel>()?.BindStudent(inStored);
        }

        void Saved(UserModel inStored)
        {
            Application.GetPlayerModel()!.UpdateUser(inStored);
            inCallback(inStored);
        }
    }

    /// <summary>The parent has confirmed all children. When nobody hears of it, the question comes again with the next visit.</summary>
    public void RequestVerifyStudents() => DataBaseManager.SendRequest(DataBaseManager.CreatePostRequest(ApiList.VerifyStudents()),
        _ => Host.Log.Info("//. Students verified"), error => Host.Log.Error("//. Students verification Faild: " + error), skipLock: true);

    public override void ReleaseReferences() { }
}
