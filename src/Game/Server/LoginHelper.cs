using Norvel.App;

namespace Norvel.Server;

/// <summary>
/// Finds out at the start whether a parent is signed in already, and which scene follows the
/// intro. A parent is signed out only if the back-end says so, not when a response is missing.
/// </summary>
public sealed class LoginHelper
{
    static GameHost Host => GameHost.Current;
    static PlayerModels Models => Application.GetPlayerModel()!;
    static string TokenKey => Models.playerPrefKeys.accessToken;

    /// <summary>Whether a link or a push message signs the parent in.</summary>
    public static bool HasMessage => Application.GetSystem<PushNotificationsSystem>() is { _authToken.Length: > 0 } || DeepLinkToken(Host.Service<ProgramSettings>().OpenedWith) != null;

    /// <summary>Calls back with the scene that follows the intro, unless a push message opens a scene by itself.</summary>
    public void LoadUserData(Action<PlayerSceneName> onComplete)
    {
        // If a push message has arrived that the user hasn't opened, its token signs the parent in, and its screen follows the intro.
        if (Application.GetSystem<PushNotificationsSystem>() is { _authToken.Length: > 0 } push) push.LoginWithAuthToken(push._authToken, () => CheckStoredToken(onComplete));
        else if (DeepLinkToken(Host.Service<ProgramSettings>().OpenedWith) is { } linked) CheckLinkedToken(linked, onComplete);
        else CheckStoredToken(onComplete);
    }

    /// <summary>Signs the parent in with a token that can be used once.</summary>
    /// <param name="inIsWanted">Returns whether the sign-in is still wanted. If not, the response is ignored.</param>
    /// <param name="inElse">
    /// Called when the sign-in failed, except when the server was overloaded. A signed-in user
    /// stays signed in. The argument is true when the token was refused, and false when no response came.
    /// </param>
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
            // When the server is overloaded and the user doesn't want a retry, they stay on their screen.
            if (status != DataBaseManager.BusyStatus) inElse(status.Length > 0);
        });
    }

    /// <summary>Returns the text between the first question mark of an address and the second one, if any; null when there is none.</summary>
    static string? DeepLinkToken(string inAddress) => inAddress.Split('?') is [_, { Length: > 0 } token, ..] ? token : null;

    /// <summary>
    /// Signs in with the token of a link. Any web page can contain such a link, so only a token that the back-end accepts changes who is signed in.
    /// </summary>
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
        }, _ => CheckStoredToken(inFinish));
    }

    static void CheckStoredToken(Action<PlayerSceneName> inFinish)
    {
        var stored = Host.Settings.Get(TokenKey);
        if (stored.Length == 0)
        {
            Host.Settings.LockFamily();
            inFinish(PlayerSceneName.Authentication);
            return;
        }
        DataBaseManager.SetToken(stored, "Bearer");
        var isSamePerson = DataBaseManager.IsSamePerson();
        var request = DataBaseManager.CreateGetRequest(ApiList.GetUser());
        request.sort = RequestSort.Ahead;
        DataBaseManager.SendRequestGeneric<UserModel>(request, reply =>
        {
            if (!isSamePerson() || reply.data == null)
            {
                Forget();
                return;
            }
            Host.Settings.UnlockFamily(reply.data, inIsNew: false);
            Models.parentUser = reply.data;
            inFinish(PlayerSceneName.ParentHomeLoading);
        }, (_, status) =>
        {
            if (status == DataBaseManager.UnknownUserStatus) Forget();
            else DataBaseManager.DownloadFailed(() => CheckStoredToken(inFinish), static () => true);
        });

        void Forget()
        {
            Host.Settings.LockFamily();
            Host.Settings.Delete(TokenKey);
            DataBaseManager.RemoveToken();
            inFinish(PlayerSceneName.Authentication);
        }
    }
}
