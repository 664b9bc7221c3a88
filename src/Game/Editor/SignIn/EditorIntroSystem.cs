using System.Text.Json;
using Norvel.App;
using Norvel.Server;

namespace Norvel.Editor.SignIn;

/// <summary>Finds out during the intro whether the member of staff who worked here last is still signed in.</summary>
public sealed class EditorIntroSystem : AppSystem
{
    bool isAuthorized, isOver;

    new static EditorModels Models => Application.GetEditorModel()!;

    public void StartIntro() => Need<EditorIntroPanel>().OpenPanel();

    public void StartLoading() => CheckForCachedToken();

    public void CheckForCachedToken()
    {
        isAuthorized = false;
        var stored = Host.Settings.Get(Models.editorPrefKeys.accessToken);
        if (stored.Length == 0)
        {
            Host.Settings.LockFamily();
            return;
        }
        DataBaseManager.SetToken(stored, "Bearer");
        var request = DataBaseManager.CreateGetRequest(ApiList.GetUser());
        request.sort = RequestSort.SignIn;
        DataBaseManager.SendRequestGeneric<UserModel>(request, reply => Take(reply, stored), (_, _) => Forget(stored));
    }

    void Take(GenericResponseFormat<UserModel> inReply, string inToken)
    {
        // A member of staff has signed in again meanwhile, perhaps another one.
        if (DataBaseManager.GetToken() != inToken) return;
        UserModel? user = null;
        try { user = inReply.Record; }
        catch (JsonException error) { Host.Log.Error("The answer to the token check can't be read: " + error.Message); }
        if (user is not { id: > 0 })
        {
            Forget(inToken);
            return;
        }
        Host.Settings.UnlockFamily(user, inIsNew: false);
        isAuthorized = true;
        Models.editorUserModel = user;
        // The intro has ended and shows the sign-in form, but the author hasn't signed in there yet.
        if (isOver) Application.LoadEditorScene(EditorSceneName.Loading);
    }

    /// <summary>Deletes the stored token, unless a member of staff has signed in again meanwhile.</summary>
    void Forget(string inToken)
    {
        if (DataBaseManager.GetToken() != inToken) return;
        isAuthorized = false;
        Host.Settings.LockFamily();
        Host.Settings.Delete(Models.editorPrefKeys.accessToken);
        DataBaseManager.RemoveToken();
    }

    /// <summary>Called when the intro has ended. Shows the sign-in form, unless the back-end has already confirmed the stored token.</summary>
    public void OnFinishLoading()
    {
        isOver = true;
        if (isAuthorized)
        {
            Application.LoadEditorScene(EditorSceneName.Loading);
            return;
        }
        Need<EditorIntroPanel>().ClosePanel();
        Need<EditorSignInPanel>().OpenPanel();
    }

    public override void ReleaseReferences() { }
}
