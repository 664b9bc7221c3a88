using Norvel.Accounts.Care;
using Norvel.App;
using Norvel.Server;

namespace Norvel.Accounts.Children;

/// <summary>Sends a new child to the back-end. The request contains a unique number, so that retries create only one child.</summary>
public sealed class AddStudentSystem : AppSystem
{
    string number = "";
    // True after a failed request: the child may have been created all the same.
    bool isUnheard;

    /// <summary>Raised when a child was added to the list of the parent's children.</summary>
    public event Action<UserModel>? OnAddStudent;

    static AddStudentPanel Panel => Need<AddStudentPanel>();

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

    /// <summary>Called when the form closes. If a request has failed but created the child all the same, the child is added to the list.</summary>
    public void LookForUnheard()
    {
        if (isUnheard) LookForOthers(static () => { }, error => Host.Log.Error("//. Fail: " + error), true);
    }

    /// <summary>
    /// Loads all children of the family before a new one is compared with them. A child that another device has added, or whose request got no
    /// response, may be missing in the list, and the parent would add it a second time. Before a retry nothing is loaded: the failed request may
    /// have created the new child, which would then be compared with itself.
    /// </summary>
    public void OnceAllAreKnown(Action inThen)
    {
        if (isUnheard) inThen();
        else LookForOthers(inThen, Refuse, false);
    }

    void LookForOthers(Action inThen, Action<string> inFail, bool inSkipLock)
    {
        var request = DataBaseManager.CreateGetRequest(ApiList.Students());
        request.seesTo = static _ => true;
        // The response is ignored if another family has signed in by then.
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
        GetPanel<AddStudentPanel>()?.ShowRefusal(CareVerbs.WordFor(inError, EditStudentSystem.NotSaved));
    }

    public override void ReleaseReferences() => OnAddStudent = null;
}
