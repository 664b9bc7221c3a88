using Norvel.App;

namespace Norvel.Server;

/// <summary>
/// Finds out at the start whether a parent is signed in already, and which scene follows the intro. Only the back-end's own word
/// signs anybody out: a lost answer says nothing.
/// </summary>
public sealed class LoginHelper
{
    static GameHost Host => GameHost.Current;
    static PlayerModels Models => Application.GetPlayerModel()!;
    static string TokenKey => Models.playerPrefKeys.accessToken;

    /// <summary>Calls back once, with the scene that follows.</summary>
    public void LoadUserData(Action<PlayerSceneName> onComplete)
    {
        // A message that waits decides by itself where to go.
        if (Application.GetSystem<PushNotificationsSystem>() is { _authToken.Length: > 0 } push) push.LoginWithAuthToken(push._authToken, () => CheckStoredToken(onComplete));
        else if (DeepLinkToken(Host.Service<ProgramSettings>().OpenedWith) is { } linked) CheckLinkedToken(linked, onComplete);
        else CheckStoredToken(onComplete);
    }

    /// <summary>Signs in with a token that counts once.</summary>
    /// <param name="inIsWanted">Whether somebody still waits for it; else the answer signs nobody in.</param>
    /// <param name="inElse">Whoever was signed in still is. Gets whether the token was refused; else no answer came.</param>
    public static void SignIn(string inToken, Func<bool> inIsWanted, Action<LoginResult> inThen, Action<bool> inElse)
    {
        var request = DataBaseManager.CreatePostRequest(ApiList.Login());
        request.sort = RequestSort.SignIn;
        request.isNowOrNever = true;
        request.isWanted = inIsWanted;
        request.queryParams.Add("authType", "token_based");
        request.queryParams.Add("token", inToken);
        DataBaseManager.SendRequestGeneric<LoginResult>(request, reply =>
        {
            if (reply.data is not { token: { token.Length: > 0 } access } result)
            {
                inElse(true);
                return;
            }
            DataBaseManager.SetToken(access);
            DataBaseManager.ResumeSession();
            Models.SignIn(result.parent, result.codeSent);
            Host.Settings.SetSecret(TokenKey, access.token);
            inThen(result);
        }, (_, status) =>
        {
            // Who leaves it for later stays where they are.
            if (status != DataBaseManager.BusyStatus) inElse(status.Length > 0);
            // A message may come in the middle of a question: on a slow line its pupil plays on.
        }, skipLock: true);
    }

    /// <summary>The whole query text, up to a second question mark; null when the address carries none.</summary>
    static string? DeepLinkToken(string inAddress) => inAddress.Split('?') is [_, { Length: > 0 } token, ..] ? token : null;

    /// <summary>Any page on the web can hold a link: only an accepted one changes who is signed in.</summary>
    static void CheckLinkedToken(string inToken, Action<PlayerSceneName> inFinish)
    {
        Host.Log.Info("Deep link token received");
        var request = DataBaseManager.CreatePostRequest(ApiList.CheckParent());
        request.form.Add("token", inToken);
        request.sort = RequestSort.SignIn;
        DataBaseManager.SendRequest(request, reply =>
        {
            if (Json.Read<LoginResult>(reply) is not { status: 200, token: { token.Length: > 0 } access } result)
            {
                CheckStoredToken(inFinish);
                return;
            }
            Models.SignIn(result.parent, result.codeSent);
            Host.Settings.SetSecret(TokenKey, access.token);
            DataBaseManager.SetToken(access.token, "Bearer");
            inFinish(PlayerSceneName.ParentHomeLoading);
        }, _ => CheckStoredToken(inFinish), true);
    }

    static void CheckStoredToken(Action<PlayerSceneName> inFinish)
    {
        var stored = Host.Settings.Get(TokenKey);
        if (stored.Length == 0)
        {
            inFinish(PlayerSceneName.Authentication);
            return;
        }
        DataBaseManager.SetToken(stored, "Bearer");
        var request = DataBaseManager.CreateGetRequest(ApiList.GetUser());
        request.sort = RequestSort.Ahead;
        DataBaseManager.SendRequestGeneric<UserModel>(request, reply =>
        {
            if (reply.data == null)
            {
                Forget();
                return;
            }
            Models.parentUser = reply.data;
            inFinish(PlayerSceneName.ParentHomeLoading);
        }, (_, status) =>
        {
            if (status == DataBaseManager.UnknownUserStatus) Forget();
            else DataBaseManager.DownloadFailed(() => CheckStoredToken(inFinish), static () => true);
        }, true);

        void Forget()
        {
            Host.Settings.Delete(TokenKey);
            DataBaseManager.RemoveToken();
            inFinish(PlayerSceneName.Authentication);
        }
    }
}
