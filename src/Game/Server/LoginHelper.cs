using Norvel.App;

namespace Norvel.Server;

/// <summary>Finds out at the start whether a parent is signed in already, and which scene follows the intro.</summary>
public sealed class LoginHelper
{
    static GameHost Host => GameHost.Current;
    static PlayerModels Models => Application.GetPlayerModel()!;
    static string TokenKey => Models.playerPrefKeys.accessToken;

    /// <summary>Calls back once, with the scene that follows.</summary>
    public void LoadUserData(Action<PlayerSceneName> onComplete)
    {
        // A message that waits decides by itself where to go.
        if (Application.GetSystem<PushNotificationsSystem>() is { _authToken.Length: > 0 } push)
        {
            push.LoginWithAuthToken(push._authToken);
            return;
        }
        void Finish(PlayerSceneName inScene)
        {
            if (inScene == PlayerSceneName.Authentication)
            {
                Host.Settings.Delete(TokenKey);
                DataBaseManager.RemoveToken();
            }
            onComplete(inScene);
        }
        if (DeepLinkToken(Host.Service<ProgramSettings>().OpenedWith) is { } linked) CheckLinkedToken(linked, Finish);
        else CheckStoredToken(Finish);
    }

    /// <summary>Signs in with a token that counts once. Whoever fails is asked to sign in; a stored token stays.</summary>
    public static void SignIn(string inToken, Action<LoginResult> inThen)
    {
        var request = DataBaseManager.CreatePostRequest(ApiList.Login());
        request.isSignIn = true;
        // It may have to wait for the connection. Whoever signs out meanwhile stays signed out.
        var before = DataBaseManager.GetToken();
        request.mayLeave = () => DataBaseManager.GetToken() == before;
        request.queryParams.Add("authType", "token_based");
        request.queryParams.Add("token", inToken);
        DataBaseManager.SendRequestGeneric<LoginResult>(request, reply =>
        {
            if (reply.data is not { token: { token.Length: > 0 } access } result)
            {
                Application.LoadPlayerScene(PlayerSceneName.Authentication);
                return;
            }
            DataBaseManager.SetToken(access);
            DataBaseManager.ResumeSession();
            Models.parentUser = result.parent;
            Host.Settings.SetSecret(TokenKey, access.token);
            inThen(result);
        }, (_, status) =>
        {
            // Who leaves it for later stays where they are.
            if (status != DataBaseManager.BusyStatus) Application.LoadPlayerScene(PlayerSceneName.Authentication);
        });
    }

    /// <summary>The whole query text, up to a second question mark; null when the address carries none.</summary>
    static string? DeepLinkToken(string inAddress) => inAddress.Split('?') is [_, { Length: > 0 } token, ..] ? token : null;

    static void CheckLinkedToken(string inToken, Action<PlayerSceneName> inFinish)
    {
        Host.Log.Info("Deep link token received");
        var request = DataBaseManager.CreatePostRequest(ApiList.CheckParent());
        request.form.Add("token", inToken);
        request.isSignIn = true;
        DataBaseManager.SendRequest(request, reply =>
        {
            var result = Json.Read<LoginResult>(reply);
            if (result is not { status: 200, token.token.Length: > 0 })
            {
                inFinish(PlayerSceneName.Authentication);
                return;
            }
            Models.parentUser = result.parent;
            Host.Settings.SetSecret(TokenKey, result.token.token);
            DataBaseManager.SetToken(result.token.token, "Bearer");
            inFinish(PlayerSceneName.ParentHomeLoading);
        }, _ => inFinish(PlayerSceneName.Authentication), true);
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
        request.isSignIn = true;
        DataBaseManager.SendRequestGeneric<UserModel>(request, reply =>
        {
            if (reply.data != null) Models.parentUser = reply.data;
            inFinish(reply.data != null ? PlayerSceneName.ParentHomeLoading : PlayerSceneName.Authentication);
        }, (_, _) => inFinish(PlayerSceneName.Authentication), true);
    }
}
