using Norvel.App;
using Norvel.Server;

namespace Norvel.Accounts.Children;

/// <summary>Sends a new child to the back-end. However often, it is one child: the number that it carries says so.</summary>
public sealed class AddStudentSystem : AppSystem
{
    string number = "";
    /// <summary>The number of a child that may have been made, though no answer said so.</summary>
    string unheard = "";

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
            unheard = "";
            OnStudentCreated(child);
            Panel.Close();
        }, OnFail);
    }

    /// <summary>The parent gave up trying. A child that was made all the same comes to the others.</summary>
    public void LookForUnheard() => LookForUnheard(static () => { }, (error, _) => Host.Log.Error("//. Fail: " + error), true);

    /// <summary>Goes on once it is known what became of the child before. Else the parent, who doesn't see it, would add it again.</summary>
    public void OnceAllAreHeard(Action inThen)
    {
        if (unheard == number) inThen();
        else LookForUnheard(inThen, Refuse, false);
    }

    void LookForUnheard(Action inThen, Action<string, string> inFail, bool inSkipLock)
    {
        if (unheard.Length == 0)
        {
            inThen();
            return;
        }
        var asked = unheard;
        var request = DataBaseManager.CreateGetRequest(ApiList.Students());
        request.isSilent = true;
        DataBaseManager.SendRequestGeneric<List<UserModel>>(request, reply =>
        {
            if (reply.data == null)
            {
                inFail("an answer without the children", "");
                return;
            }
            if (unheard == asked) unheard = "";
            reply.data.FindAll(static child => Models.parentChildren?.Exists(known => known.id == child.id) != true).ForEach(OnStudentCreated);
            inThen();
        }, inFail, inSkipLock);
    }

    void OnStudentCreated(UserModel inStudent)
    {
        (Models.parentChildren ??= []).Add(inStudent);
        OnAddStudent?.Invoke(inStudent);
    }

    void OnFail(string inError, string inStatus)
    {
        unheard = number;
        Refuse(inError, inStatus);
    }

    void Refuse(string inError, string inStatus)
    {
        Host.Log.Error("//. Fail: " + inError);
        GetPanel<AddStudentPanel>()?.Say(ChildVerbs.NotSaved(inStatus));
    }

    public override void ReleaseReferences() => OnAddStudent = null;
}
