using Norvel.App;
using Norvel.Server;

namespace Norvel.Accounts.Children;

/// <summary>Sends a new child to the back-end. However often, it is one child: the number that it carries says so.</summary>
public sealed class AddStudentSystem : AppSystem
{
    string number = "";
    bool mayBeThere;

    /// <summary>The child exists, and stands among those of its parent.</summary>
    public event Action<UserModel>? OnAddStudent;

    static AddStudentPanel Panel => Need<AddStudentPanel>();
    static PlayerModels Models => Application.GetPlayerModel()!;

    public void Open()
    {
        number = Guid.NewGuid().ToString("N");
        Panel.ResetPanel();
    }

    public void RequestStudentCreation(UserModel inNewStudent)
    {
        var request = DataBaseManager.CreatePostRequest(ApiList.Students());
        request.form = inNewStudent.ToStudentForm();
        request.form.Add("number", number);
        DataBaseManager.LogRequestBody(request);
        DataBaseManager.SendRequestGeneric<UserModel>(request, reply =>
        {
            if (reply.data is not { id: > 0 } child)
            {
                OnFail("an answer without the child", "");
                return;
            }
            mayBeThere = false;
            OnStudentCreated(child);
            Panel.Close();
        }, OnFail);
    }

    /// <summary>The parent gave up trying. A child that was made all the same comes to the others.</summary>
    public void LookForUnheard()
    {
        if (!mayBeThere) return;
        var request = DataBaseManager.CreateGetRequest(ApiList.Students());
        request.isSilent = true;
        DataBaseManager.SendRequestGeneric<List<UserModel>>(request, reply =>
        {
            mayBeThere = false;
            reply.data?.FindAll(static child => Models.parentChildren?.Exists(known => known.id == child.id) != true).ForEach(OnStudentCreated);
        }, (error, _) => Host.Log.Error("//. Fail: " + error), skipLock: true);
    }

    void OnStudentCreated(UserModel inStudent)
    {
        (Models.parentChildren ??= []).Add(inStudent);
        OnAddStudent?.Invoke(inStudent);
    }

    void OnFail(string inError, string inStatus)
    {
        mayBeThere = true;
        Host.Log.Error("//. Fail: " + inError);
        GetPanel<AddStudentPanel>()?.Say(ChildVerbs.NotSaved(inStatus));
    }

    public override void ReleaseReferences() => OnAddStudent = null;
}
