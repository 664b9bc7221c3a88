using Norvel.App;
using Norvel.Server;

namespace Norvel.Accounts.Children;

/// <summary>Sends a new child to the back-end, once, whatever becomes of the answer.</summary>
public sealed class AddStudentSystem : AppSystem
{
    bool mayBeThere;

    /// <summary>The child exists, and stands among those of its parent.</summary>
    public event Action<UserModel>? OnAddStudent;

    static AddStudentPanel Panel => Need<AddStudentPanel>();
    static PlayerModels Models => Application.GetPlayerModel()!;

    public void Open() => Panel.ResetPanel();

    public void RequestStudentCreation(UserModel inNewStudent)
    {
        if (mayBeThere) FindOrCreate(inNewStudent);
        else Create(inNewStudent);
    }

    void Create(UserModel inNewStudent)
    {
        var request = DataBaseManager.CreatePostRequest(ApiList.Students());
        request.form = inNewStudent.ToStudentForm();
        DataBaseManager.LogRequestBody(request);
        DataBaseManager.SendRequestGeneric<UserModel>(request, reply =>
        {
            if (reply.data is { id: > 0 } child) OnStudentCreated(child);
            else OnFail("an answer without the child");
        }, (error, _) =>
        {
            mayBeThere = true;
            OnFail(error);
        });
    }

    /// <summary>The answer to the first try may have been lost on its way, and the child would have a twin.</summary>
    void FindOrCreate(UserModel inNewStudent) =>
        DataBaseManager.SendRequestGeneric<List<UserModel>>(DataBaseManager.CreateGetRequest(ApiList.Students()), reply =>
        {
            mayBeThere = false;
            var known = Models.parentChildren ?? [];
            var found = reply.data?.Find(child => !known.Exists(other => other.id == child.id) && child.fullName == inNewStudent.fullName
                && child.levelId == inNewStudent.levelId && child.birthDate == inNewStudent.birthDate && child.school == inNewStudent.school);
            if (found != null) OnStudentCreated(found);
            else Create(inNewStudent);
        }, (error, _) => OnFail(error));

    void OnStudentCreated(UserModel inStudent)
    {
        mayBeThere = false;
        (Models.parentChildren ??= []).Add(inStudent);
        OnAddStudent?.Invoke(inStudent);
        Panel.Close();
    }

    void OnFail(string inError)
    {
        Host.Log.Error("//. Fail: " + inError);
        Panel.SayNotSaved();
    }

    public override void ReleaseReferences() => OnAddStudent = null;
}
