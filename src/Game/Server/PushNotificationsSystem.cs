using System.Globalization;
using Norvel.App;

namespace Norvel.Server;

/// <summary>Receives push messages. The user is asked about each, and may open the screen that the message is about.</summary>
public sealed class PushNotificationsSystem : AppSystem
{
    /// <summary>What a push message opens.</summary>
    public enum NotificationAction { LoadParentHome = 0, LoadNavigation = 1, OpenURL = 2 }

    const string DeviceTokenKey = "pushToken";

    PushChannel? channel;

    public string _action = "", _redirectTo = "", _studentId = "", _authToken = "", _pushNotificationTitle = "";
    public LoginResult? loginData;

    /// <summary>The message that the user accepted last. Newer ones may have arrived since.</summary>
    internal PushChannel.Message? Followed { get; private set; }

    /// <summary>Raised when a message has arrived, with its text and the action that opens its screen.</summary>
    public event Action<string, Action>? OnMessage;

    /// <summary>Passes on the token that the back-end sends this device's messages to, and starts to listen for them.</summary>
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

    /// <summary>Called when the user signs out. Deletes the device's token, so that messages for that user no longer arrive here.</summary>
    public void StopListening()
    {
        channel?.Dispose();
        channel = null;
        Host.Settings.Delete(DeviceTokenKey);
        _action = _redirectTo = _studentId = _authToken = _pushNotificationTitle = "";
    }

    /// <summary>The token that the back-end sends this device's messages to. It is created at the first call.</summary>
    public string DeviceToken() => Host.Settings.GetOwnNumber(DeviceTokenKey);

    void OnMessageReceived(PushChannel.Message inMessage)
    {
        Host.Log.Warning("<color=#f5a742>//. Message Received</color>");
        Take(ref _action, ref inMessage.action);
        Take(ref _redirectTo, ref inMessage.redirectTo);
        Take(ref _studentId, ref inMessage.studentId);
        Take(ref _authToken, ref inMessage.authToken);
        Take(ref _pushNotificationTitle, ref inMessage.pushNotificationTitle);
        Ask(inMessage);
    }

    /// <summary>Stores a field of a message. A field that the message leaves out keeps the value of the last message.</summary>
    static void Take(ref string inLast, ref string inValue)
    {
        if (inValue.Length > 0) inLast = inValue;
        else inValue = inLast;
    }

    void Ask(PushChannel.Message inMessage)
    {
        var isSamePerson = DataBaseManager.IsSamePerson();
        OnMessage?.Invoke(inMessage.pushNotificationTitle, () => Follow(inMessage, isSamePerson, isRefused =>
        {
            if (isRefused)
            {
                // The token has expired, or another device has used it. A parent who is still signed in gets to the screen without it.
                CheckActionNotification(inMessage);
                return;
            }
            // The message is shown again as soon as the back-end can be reached.
            var gate = Need<InternetCheckSystem>();
            gate.ConnectionLost(gate.NextTurn(), end =>
            {
                if (isSamePerson()) Ask(inMessage);
                end();
            });
        }));
    }

    /// <summary>Signs the parent in with a message's token, and opens the screen that the last message named.</summary>
    public void LoginWithAuthToken(string inAuthToken, Action inElse) =>
        Follow(new() { action = _action, redirectTo = _redirectTo, studentId = _studentId, authToken = inAuthToken }, DataBaseManager.IsSamePerson(), _ => inElse());

    /// <summary>
    /// Signs the parent in with the message's token, and opens its screen. The response is
    /// ignored if the user has opened something else or accepted another message meanwhile.
    /// </summary>
    void Follow(PushChannel.Message inMessage, Func<bool> inIsSamePerson, Action<bool> inElse)
    {
        // The token can be used only once, so the next intro must not send it again.
        _authToken = "";
        Followed = inMessage;
        var place = Place;
        LoginHelper.SignIn(inMessage.authToken, () => inIsSamePerson() && Followed == inMessage && Place == place, result =>
        {
            loginData = result;
            CheckActionNotification(inMessage);
        }, inElse);
    }

    static (Application?, int?) Place => (Application.Instance, Application.FindSystem<IAsksQuestions>()?.OpenedQuestions);

    void CheckActionNotification(PushChannel.Message inMessage)
    {
        var action = int.TryParse(inMessage.action, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) ? (NotificationAction)number : 0;
        if (action == NotificationAction.OpenURL && !ExternalAddress.Open(inMessage.redirectTo)) Host.Log.Error("The address of a message was refused");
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
