using Norvel.Accounts.Care;
using Norvel.App;
using Norvel.Server;

namespace Norvel.Accounts.Children;

/// <summary>Sends a new child to the back-end. However often, it is one child: the number that it carries says so.</summary>
public sealed class AddStudentSystem : AppSystem
{
    string number = "";
    // It may have been made, though no answer said so.
    bool isUnheard;

    /// <summary>The child exists, and stands among those of its parent.</summary>
    public event Action<UserModel>? OnAddStudent;

    static AddStudentPanel Panel => Need<AddStudentPanel>();
    static PlayerModels Models => Application.GetPlayerModel()!;

    public void Open()
    {
        (number, isUnheard) = (Guid.NewGuid().ToString("N"), false);
        Panel.ResetPanel();
    }

    public void RequestStudentCreation(UserModel inNewStudent)
    {
        var request = DataBaseManager.CreatePostRequest(ApiList.Students());
        request.form = inNewStudent.ToStudentForm();
        request.form.Add("number", number);
        request.isHarmlessTwice = true;
        DataBaseManager.LogRequestBody(request);
        DataBaseManager.SendRequestGeneric<UserModel>(request, reply =>
        {
            if (reply.data is not { id: > 0 } child)
            {
                OnFail("an answer without the child");
                return;
            }
            isUnheard = false;
            OnStudentCreated(child);
            Panel.Close();
        }, (error, _) => OnFail(error));
    }

    /// <summary>The parent gave up trying. A child that was made all the same comes to the others.</summary>
    public void LookForUnheard()
    {
        if (isUnheard) LookForOthers(static () => { }, error => Host.Log.Error("//. Fail: " + error), true);
    }

    /// <summary>
    /// Goes on once all children of the family are here. One that the parent doesn't see would be added again: its answer got
    /// lost, or it comes from another device.
    /// </summary>
    public void OnceAllAreKnown(Action inThen)
    {
        if (isUnheard) inThen();
        else LookForOthers(inThen, Refuse, false);
    }

    void LookForOthers(Action inThen, Action<string> inFail, bool inSkipLock)
    {
        var request = DataBaseManager.CreateGetRequest(ApiList.Students());
        request.sort = RequestSort.Silent;
        // Another family may have signed in by then.
        request.isWanted = DataBaseManager.IsSamePerson();
        DataBaseManager.SendRequestGeneric<List<UserModel>>(request, reply =>
        {
            if (reply.data == null)
            {
                inFail("an answer without the children");
                return;
            }
            reply.data.ForEach(OnStudentCreated);
            inThen();
        }, (error, _) => inFail(error), inSkipLock);
    }

    void OnStudentCreated(UserModel inStudent)
    {
        var known = Models.parentChildren ??= [];
        if (known.Exists(child => child.id == inStudent.id)) return;
        known.Add(inStudent);
        OnAddStudent?.Invoke(inStudent);
    }

    void OnFail(string inError)
    {
        isUnheard = true;
        Refuse(inError);
    }

    void Refuse(string inError)
    {
        Host.Log.Error("//. Fail: " + inError);
        GetPanel<AddStudentPanel>()?.Say(CareVerbs.WordFor(inError, EditStudentSystem.NotSaved));
    }

    public override void ReleaseReferences() => OnAddStudent = null;
}
