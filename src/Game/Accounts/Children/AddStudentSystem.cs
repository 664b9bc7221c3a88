using Norvel.App;
using Norvel.Server;

namespace Norvel.Accounts.Children;

/// <summary>Sends a new child to the back-end, once, whatever becomes of the answer.</summary>
public sealed class AddStudentSystem : AppSystem
{
    bool mayBeThere;
    /// <summary>As it was last sent, and what the back-end made of it without being heard.</summary>
    UserModel? sent, made;

    /// <summary>The child exists, and stands among those of its parent.</summary>
    public event Action<UserModel>? OnAddStudent;

    static AddStudentPanel Panel => Need<AddStudentPanel>();
    static PlayerModels Models => Application.GetPlayerModel()!;

    public void Open()
    {
        sent = made = null;
        Panel.ResetPanel();
    }

    public void RequestStudentCreation(UserModel inNewStudent)
    {
        // The answer to the first try may have been lost on its way, and the child would have a twin.
        if (!mayBeThere) CreateOrCorrect(inNewStudent);
        else Find(false, found =>
        {
            made = found.Find(child => sent is { } tried && (child.fullName, child.levelId, child.birthDate) == (tried.fullName, tried.levelId, tried.birthDate));
            CreateOrCorrect(inNewStudent);
        });
    }

    /// <summary>Whoever tries again may have changed something first. The year of a child that exists is not changed here.</summary>
    void CreateOrCorrect(UserModel inNewStudent)
    {
        if (made?.levelId != inNewStudent.levelId)
        {
            Create(inNewStudent);
            return;
        }
        inNewStudent.id = made.id;
        Need<EditStudentSystem>().RequestStudentEdit(inNewStudent, made, stored =>
        {
            Need<StudentListPanel>().BindStudent(stored);
            Panel.Close();
        }, Panel.Say);
    }

    /// <summary>The parent gave up trying. A child that was made all the same comes to the others.</summary>
    public void LookForUnheard()
    {
        if (mayBeThere) Find(true, null);
    }

    void Create(UserModel inNewStudent)
    {
        sent = inNewStudent;
        var request = DataBaseManager.CreatePostRequest(ApiList.Students());
        request.form = inNewStudent.ToStudentForm();
        DataBaseManager.LogRequestBody(request);
        DataBaseManager.SendRequestGeneric<UserModel>(request, reply =>
        {
            if (reply.data is not { id: > 0 } child)
            {
                OnFail("an answer without the child", "");
                return;
            }
            OnStudentCreated(child);
            Panel.Close();
        }, OnFail);
    }

    /// <summary>Children that the back-end has and this list lacks.</summary>
    void Find(bool inIsSilent, Action<List<UserModel>>? inThen)
    {
        var request = DataBaseManager.CreateGetRequest(ApiList.Students());
        request.isSilent = inIsSilent;
        DataBaseManager.SendRequestGeneric<List<UserModel>>(request, reply =>
        {
            mayBeThere = false;
            var found = reply.data?.FindAll(static child => Models.parentChildren?.Exists(known => known.id == child.id) != true) ?? [];
            found.ForEach(OnStudentCreated);
            inThen?.Invoke(found);
        }, OnFail, skipLock: inIsSilent);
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
        // The silent answer may come after the parent has gone on.
        GetPanel<AddStudentPanel>()?.Say(ChildVerbs.NotSaved(inStatus));
    }

    public override void ReleaseReferences() => OnAddStudent = null;
}
