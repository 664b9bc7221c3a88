using Norvel.App;
using Norvel.Rewards;
using Norvel.Server;

namespace Norvel.Shell.EntryPoints;

/// <summary>Tells the back-end where this parent's messages go, and what the children have done here that it doesn't know yet.</summary>
public sealed class ParentHomeEP : AppEntry
{
    public override void Execute()
    {
        base.Execute();
        GetSystem<UserProgressTracker>()?.SendKept(Application.GetPlayerModel()?.parentChildren ?? []);
        GetSystem<PushNotificationsSystem>()?.GetTokenAsync(SetParentToken, _ => Host.Log.Error("//. Failed To Receive Token..."));
    }

    void SetParentToken(string inResult)
    {
        Host.Log.Info("Push token received");
        if (string.IsNullOrEmpty(inResult)) return;
        var request = DataBaseManager.CreatePostRequest(ApiList.PushNotificationSubscribe());
        request.form.Add("token", inResult);
        request.isSilent = true;
        DataBaseManager.SendRequest(request, _ => Host.Log.Info("Registered User Token Successfully"), _ => Host.Log.Error("Failed to Register Token"), skipLock: true);
    }
}
