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

    /// <summary>The last one that somebody has agreed to. Others may have come since.</summary>
    internal PushChannel.Message? Followed { get; private set; }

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
        Take(ref _action, ref inMessage.action);
        Take(ref _redirectTo, ref inMessage.redirectTo);
        Take(ref _studentId, ref inMessage.studentId);
        Take(ref _authToken, ref inMessage.authToken);
        Take(ref _pushNotificationTitle, ref inMessage.pushNotificationTitle);
        Ask(inMessage);
    }

    /// <summary>What a message leaves out stays as the last one set it.</summary>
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
                // The token counts for ten minutes only. Whoever is signed in goes there all the same.
                CheckActionNotification(inMessage);
                return;
            }
            // The message comes again as soon as the back-end can be reached.
            var gate = Need<InternetCheckSystem>();
            gate.ConnectionLost(gate.NextTurn(), end =>
            {
                if (isSamePerson()) Ask(inMessage);
                end();
            });
        }));
    }

    /// <summary>Signs the parent in with the token of the last message, and goes where that leads.</summary>
    public void LoginWithAuthToken(string inAuthToken, Action inElse) =>
        Follow(new() { action = _action, redirectTo = _redirectTo, studentId = _studentId, authToken = inAuthToken }, DataBaseManager.IsSamePerson(), _ => inElse());

    /// <summary>The message's token signs the parent in. Whoever opens something else before the answer is there, or agrees to another message, isn't led away by it.</summary>
    void Follow(PushChannel.Message inMessage, Func<bool> inIsSamePerson, Action<bool> inElse)
    {
        // Kept any longer, it would send the parent to the sign-in at the next intro.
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
