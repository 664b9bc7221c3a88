using System.Globalization;
using Norvel.App;

namespace Norvel.Server;

/// <summary>Messages that reach this device: the user is asked, and may be led to the screen that the message is about.</summary>
public sealed class PushNotificationsSystem : AppSystem
{
    /// <summary>Where a message leads.</summary>
    public enum NotificationAction { LoadParentHome = 0, LoadNavigation = 1, OpenURL = 2 }

    const string DeviceTokenKey = "pushToken";

    PushChannel? channel;

    public string _action = "", _redirectTo = "", _studentId = "", _authToken = "", _pushNotificationTitle = "";
    public LoginResult? loginData;

    /// <summary>A message has come: its words, and what leads to the screen that it is about.</summary>
    public event Action<string, Action>? OnMessage;

    /// <summary>This device's address for messages. From now on it listens.</summary>
    public void GetTokenAsync(Action<string> inOnCompleteCallback, Action<Exception>? inOnFailCallback)
    {
        try
        {
            var token = DeviceToken();
            var address = new UriBuilder(Application.Parameters.database.BaseUrl + "/push") { Query = "token=" + token };
            address.Scheme = address.Scheme == Uri.UriSchemeHttps ? "wss" : "ws";
            if (channel == null)
            {
                channel = new PushChannel(Host, address.Uri.AbsoluteUri, OnMessageReceived);
                channel.Open();
            }
            inOnCompleteCallback(token);
        }
        catch (UriFormatException error)
        {
            Host.Log.Error("<color=#f5a742>//PushNotification. Error Occurred: " + error.Message + "</color>");
            inOnFailCallback?.Invoke(error);
        }
    }

    /// <summary>Nobody is signed in here any more. An address that the back-end still knows leads nowhere from now on.</summary>
    public void StopListening()
    {
        channel?.Dispose();
        channel = null;
        Host.Settings.Delete(DeviceTokenKey);
        _action = _redirectTo = _studentId = _authToken = _pushNotificationTitle = "";
    }

    /// <summary>Where the back-end sends this device's messages; made when it is first asked for.</summary>
    public string DeviceToken() => Host.Settings.GetOwnNumber(DeviceTokenKey);

    void OnMessageReceived(PushChannel.Message inMessage)
    {
        Host.Log.Warning("<color=#f5a742>//. Message Received</color>");
        // What a message leaves out stays as the last one set it.
        Take(ref _action, inMessage.action);
        Take(ref _redirectTo, inMessage.redirectTo);
        Take(ref _studentId, inMessage.studentId);
        Take(ref _authToken, inMessage.authToken);
        Take(ref _pushNotificationTitle, inMessage.pushNotificationTitle);
        var (action, redirectTo, pupil, token) = (_action, _redirectTo, _studentId, _authToken);
        OnMessage?.Invoke(_pushNotificationTitle, () =>
        {
            // Another one may have come before the answer.
            (_action, _redirectTo, _studentId) = (action, redirectTo, pupil);
            LoginWithAuthToken(token);
        });
    }

    static void Take(ref string inField, string inValue)
    {
        if (inValue.Length > 0) inField = inValue;
    }

    /// <summary>Signs the parent in with the message's token, which counts once, and goes where the message leads.</summary>
    /// <param name="inElse">What follows when the token is worth nothing, as after ten minutes; else whoever is signed in goes there all the same.</param>
    public void LoginWithAuthToken(string inAuthToken, Action? inElse = null)
    {
        // Kept any longer, it would send the parent to the sign-in at the next intro.
        _authToken = "";
        LoginHelper.SignIn(inAuthToken, result =>
        {
            loginData = result;
            CheckActionNotification();
        }, inElse ?? GoOn);
    }

    void GoOn()
    {
        if (DataBaseManager.GetToken() != null) CheckActionNotification();
        else Application.LoadPlayerSceneAnyway(PlayerSceneName.Authentication);
    }

    void CheckActionNotification()
    {
        var action = int.TryParse(_action, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) ? (NotificationAction)number : 0;
        if (action == NotificationAction.OpenURL && !ExternalAddress.Open(_redirectTo)) Host.Log.Error("The address of a message was refused");
        Application.LoadPlayerScene(action switch
        {
            NotificationAction.LoadNavigation => PlayerSceneName.NavigationScene,
            NotificationAction.LoadParentHome or NotificationAction.OpenURL => PlayerSceneName.ParentHomeLoading,
            _ => PlayerSceneName.Authentication
        });
    }

    public override void ReleaseReferences()
    {
        OnMessage = null;
        channel?.Dispose();
        _action = _redirectTo = _studentId = _authToken = _pushNotificationTitle = "";
    }
}
