using System.Text.Json;
using Norvel.App;
using Norvel.Editor.Chapter;
using Norvel.Server;

namespace Norvel.Editor.SignIn;

/// <summary>A form that waits for the response to a sign-in.</summary>
public interface ISignInForm
{
    void ShowWaiting(bool inIsWaiting);
    void TypePassword();
}

/// <summary>
/// Signs staff in and out. Every scene of the authoring tool has this system: when a
/// session ends, it asks for the password over the open screen, so that no work is lost.
/// </summary>
public sealed class EditorSignInSystem : AppSystem, IAssignable
{
    // Status codes of the back-end.
    public string errorCode = "401", spamErrorCode = "429";
    public string verifyEnteredData = "Name and password do not match.";
    public string spamErrorMessage = "Too many attempts. Wait a quarter of an hour, or ask your administrator.";
    public string unexpectedAnswer = "Signing in did not work. Try again.";

    bool hasLeft;

    new static EditorModels Models => Application.GetEditorModel()!;
    static EditorPopupsSystem PopUps => Need<EditorPopupsSystem>();

    public override void Initialize()
    {
        base.Initialize();
        DataBaseManager.OnSessionEnded += AskAgain;
    }

    /// <summary>Asks for the password at once if the session had ended before this scene was loaded.</summary>
    public void Assign()
    {
        if (DataBaseManager.HasSessionEnded) AskAgain();
    }

    static void AskAgain() => GetPanel<SignInAgainPanel>()?.OpenPanel();

    public void OnTryLogin(string inUsername, string inPassword, ISignInForm inForm)
    {
        var request = DataBaseManager.CreatePostRequest(ApiList.EditorLogin());
        request.sort = RequestSort.SignIn;
        // If the author signs out before the response arrives, they must not be signed in again.
        request.isWanted = () => !hasLeft;
        request.form.Add("username", inUsername);
        request.form.Add("password", inPassword);
        inForm.ShowWaiting(true);
        DataBaseManager.SendRequest(request, reply =>
        {
            inForm.ShowWaiting(false);
            LoginSuccessfully(reply);
        }, error =>
        {
            inForm.ShowWaiting(false);
            inForm.TypePassword();
            ErrorOccured(error);
        });
    }

    public void LoginSuccessfully(string inReply)
    {
        LoginResult? result = null;
        try { result = Json.Read<LoginResult>(inReply); }
        catch (JsonException error) { Host.Log.Error("The answer to the sign-in can't be read: " + error.Message); }
        if (result is not { token: { token.Length: > 0 } token, parent: { id: > 0 } user })
        {
            PopUps.QuickError(unexpectedAnswer);
            return;
        }
        Host.Log.Info("//. Login attempt was Successful");
        Host.Settings.UnlockFamily(user, inIsNew: true);
        DataBaseManager.SetToken(token);
        Models.editorUserModel = user;
        SetConnectionToken(token.token);
        if (!DataBaseManager.HasSessionEnded)
        {
            Application.LoadEditorScene(EditorSceneName.Loading);
            return;
        }
        GetPanel<SignInAgainPanel>()?.ClosePanel();
        DataBaseManager.ResumeSession();
        GetSystem<SavingDesk>()?.TryAgain();
    }

    public void ErrorOccured(string inError)
    {
        if (inError.Contains(errorCode, StringComparison.Ordinal)) PopUps.QuickError(verifyEnteredData);
        else if (inError.Contains(spamErrorCode, StringComparison.Ordinal)) PopUps.QuickError(spamErrorMessage);
        else DataBaseManager.RequestFailed(inError);
    }

    /// <summary>Stores the token, so that the member of staff stays signed in until they sign out.</summary>
    public void SetConnectionToken(string inToken) => Host.Settings.SetSecret(Models.editorPrefKeys.accessToken, inToken);

    /// <summary>Signs out. If there are unsaved changes, the author has to confirm first.</summary>
    public void TryLeave()
    {
        if (GetSystem<SavingDesk>() is not { Unsaved: > 0 } desk) Leave();
        else if (!Host.Settings.Flush()) PopUps.YesOrNoWarning(UnsavedWork.NotKept, Leave, null);
        else if (desk.Unkept == 0 && Models.selectedChapter != null) PopUps.YesOrNoInfo(SavingState.LeaveForNow(desk, "Sign out now?"), Leave, null);
        else PopUps.YesOrNoWarning(SavingState.LeaveAllTheSame(desk), Leave, null);
    }

    /// <summary>Signs out on this device at once and opens the sign-in form. The back-end is notified if it can be reached.</summary>
    public void Leave()
    {
        hasLeft = true;
        // Created while the token is known, but sent after RemoveToken, which cancels the author's requests.
        var request = DataBaseManager.CreateGetRequest(ApiList.SignOutV2());
        request.sort = RequestSort.Silent;
        GetSystem<SavingDesk>()?.ForgetAll();
        Host.Settings.WriteAtomically(() =>
        {
            Host.Settings.LockFamily();
            Host.Settings.Delete(Models.editorPrefKeys.accessToken);
            Host.Settings.Delete(Models.editorPrefKeys.selectedChapterKey);
        });
        Models.ClearData();
        DataBaseManager.RemoveToken();
        DataBaseManager.ResumeSession();
        DataBaseManager.SendRequest(request, null, null);
        Application.LoadEditorScene(EditorSceneName.EditorAuthentication);
    }

    public override void ReleaseReferences() => DataBaseManager.OnSessionEnded -= AskAgain;
}
