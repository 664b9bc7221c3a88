using System.Globalization;
using Norvel.Server;

namespace Norvel.Messages.Chat;

/// <summary>A message that the user has written and whose arrival isn't confirmed yet. It is stored on the device and survives a restart.</summary>
public sealed class UnsentMessage
{
    public string text = "";
    /// <summary>Identifies the message, so that the back-end stores it only once, however often it is sent.</summary>
    public string number = Guid.NewGuid().ToString("N");
    public string time = "";

    /// <summary>True after the last attempt to send the message has failed.</summary>
    internal bool IsNotSent { get; set; }
}

/// <summary>
/// The chat with support: its history, the messages that are being sent, and the answers. It sends one request at a time, so that messages
/// arrive in order. It outlives the scenes, so a message is sent even if the user has moved on to another scene.
/// </summary>
sealed class SupportChat
{
    const string Day = "yyyy-MM-dd", Minute = "HH:mm";
    /// <summary>Seconds until the history is requested again after a failure.</summary>
    const float Pause = 5;

    readonly GameHost host;
    readonly List<UnsentMessage> unsent;
    readonly Func<bool> isSamePerson = DataBaseManager.IsSamePerson();
    ChatTalker talker;
    SupportSocket? socket;
    Tween? nextTry;
    bool isBusy, mustRead, isOpen;

    SupportChat(GameHost inHost, ChatTalker inTalker)
    {
        (host, talker) = (inHost, inTalker);
        unsent = host.Settings.ReadList<UnsentMessage>(talker.UnsentKey);
    }

    /// <summary>Returns the one chat that this user has on this device.</summary>
    public static SupportChat Of(GameHost inHost, ChatTalker inTalker)
    {
        var talks = inHost.Service<Dictionary<string, SupportChat>>();
        // After a sign-out the callbacks of open requests never run, so the old chat would wait for them forever.
        if (!talks.TryGetValue(inTalker.UnsentKey, out var talk) || !talk.isSamePerson()) talk = talks[inTalker.UnsentKey] = new(inHost, inTalker);
        // In another scene or after another sign-in, the history may have changed.
        if (talk.talker != inTalker) (talk.talker, talk.HasHistory) = (inTalker, false);
        return talk;
    }

    /// <summary>Raised when the history was loaded, also again after a lost connection, and when the back-end refuses to send it.</summary>
    public event Action? OnHistory;
    public event Action<MessagesModel>? OnAnswer;
    public event Action<bool>? OnTyping;
    /// <summary>Raised when a message could not be sent, or is being sent again.</summary>
    public event Action<UnsentMessage>? OnMarked;

    public bool HasHistory { get; private set; }
    /// <summary>The messages of the history, oldest first.</summary>
    public IEnumerable<MessagesModel> Messages => Enumerable.Reverse(talker.Conversation?.messages ?? []);
    public IReadOnlyList<UnsentMessage> Unsent => unsent;

    public bool IsOwn(MessagesModel inMessage) => inMessage.senderId == talker.Id;

    /// <summary>Loads the history and then opens the real-time connection.</summary>
    public void Open()
    {
        isOpen = true;
        Synchronize();
    }

    /// <summary>Sends the messages that haven't arrived, and then loads the history.</summary>
    public void Synchronize()
    {
        SendAgain();
        mustRead = true;
        GoOn();
    }

    /// <summary>The text that the user has typed but not sent. It is available in every scene and after a restart.</summary>
    public string Begun
    {
        get => host.Settings.Get(talker.BegunKey);
        set => Keep(talker.BegunKey, value);
    }

    void SendAgain()
    {
        foreach (var message in unsent) Mark(message, false);
    }

    /// <summary>Sends a message. It is returned to be shown at once, and stored until it has arrived.</summary>
    public UnsentMessage Send(string inText)
    {
        // Earlier messages that could not be sent come first. Otherwise support would read them after this one.
        SendAgain();
        socket?.Send(inText);
        var message = new UnsentMessage { text = inText, time = Now };
        unsent.Add(message);
        Keep();
        GoOn();
        return message;
    }

    /// <summary>The current time in UTC, like all stored times of the chat.</summary>
    public static string Now => DateTime.UtcNow.ToString(Minute, CultureInfo.InvariantCulture);

    /// <summary>The time of a message in the reader's time zone.</summary>
    public static string TimeOf(MessagesModel inMessage, TimeZoneInfo inZone)
    {
        var time = inMessage.sentTime.Length > 0 ? inMessage.sentTime : Now;
        // A message that was just written or received has no date until the history is loaded again.
        var date = inMessage.sentDate.Length > 0 ? inMessage.sentDate : DateTime.UtcNow.ToString(Day, CultureInfo.InvariantCulture);
        return DateTime.TryParseExact(date + time, Day + Minute, CultureInfo.InvariantCulture, DateTimeStyles.None, out var moment)
            ? TimeZoneInfo.ConvertTimeFromUtc(moment, inZone).ToString(Minute, CultureInfo.InvariantCulture) : time;
    }

    void GoOn()
    {
        if (isBusy || !talker.IsStillHere) return;
        if (unsent.Find(static message => !message.IsNotSent) is { } next) Save(next);
        else if (mustRead) Read();
    }

    void Read()
    {
        nextTry?.Kill();
        if (isBusy)
        {
            mustRead = true;
            return;
        }
        (isBusy, mustRead) = (true, false);
        var request = DataBaseManager.CreateGetRequest(talker.Address);
        request.sort = RequestSort.Silent;
        request.isNowOrNever = true;
        request.isWanted = isSamePerson;
        DataBaseManager.SendRequestGeneric<ConversationModel>(request, reply => End(() => Take(reply.data ?? new())), (error, _) => End(() => Fail(error)));
    }

    void End(Action inTake)
    {
        isBusy = false;
        // Another user was chosen before the response arrived. An unsent message is sent again when its writer next opens a scene with the chat.
        if (!talker.IsStillHere) return;
        inTake();
        GoOn();
    }

    void Fail(string inError)
    {
        host.Log.Error("//.. Request Failed :" + inError);
        // If the real-time connection is lost, the history is loaded as soon as the connection is restored.
        if (!isOpen || HasHistory && socket is not { IsConnected: true }) return;
        // A request that the server has refused would be refused again. Only other failures are followed by a retry.
        if (!DataBaseManager.GetStatusCode(inError).StartsWith('4')) nextTry = host.Tweens.After(this, Pause, Read);
        else if (!HasHistory)
        {
            HasHistory = true;
            OnHistory?.Invoke();
        }
    }

    void Take(ConversationModel inNow)
    {
        talker.Conversation = inNow;
        HasHistory = true;
        OnHistory?.Invoke();
        Connect();
    }

    void Add(MessagesModel inMessage)
    {
        if (talker.Conversation is not { } talk) return;
        (talk.pagination ??= new()).total++;
        talk.messages.Insert(0, inMessage);
    }

    void Save(UnsentMessage inMessage)
    {
        isBusy = true;
        var request = DataBaseManager.CreatePostRequest(talker.Address);
        request.form.Add("message", inMessage.text);
        request.form.Add("number", inMessage.number);
        request.sort = RequestSort.Silent;
        request.isNowOrNever = true;
        request.isHarmlessTwice = true;
        request.isWanted = isSamePerson;
        DataBaseManager.SendRequest(request, _ => End(() =>
        {
            unsent.Remove(inMessage);
            Keep();
            Add(new MessagesModel { senderId = talker.Id, message = inMessage.text, sentTime = inMessage.time });
        }), error => End(() =>
        {
            host.Log.Error("Send New Message User Fail : " + error);
            Mark(inMessage, true);
        }));
    }

    void Mark(UnsentMessage inMessage, bool inIsNotSent)
    {
        if (inMessage.IsNotSent == inIsNotSent) return;
        inMessage.IsNotSent = inIsNotSent;
        OnMarked?.Invoke(inMessage);
    }

    void Keep() => Keep(talker.UnsentKey, unsent.Count == 0 ? "" : Json.Write(unsent));

    // Encrypted on the device, because messages to support are private.
    void Keep(string inKey, string inText)
    {
        if (inText.Length == 0) host.Settings.Delete(inKey);
        else host.Settings.SetSecret(inKey, inText);
    }

    void Connect()
    {
        if (!isOpen || socket != null || talker.Greeting is not var (id, token)) return;
        socket = new SupportSocket(host, ApiList.BaseAddress, id, token);
        socket.OnTyping += isTyping => OnTyping?.Invoke(isTyping);
        socket.OnMessage += message => Hear(message, id);
        // The history contains all messages that were sent while there was no connection.
        socket.OnConnected += Synchronize;
        socket.Open();
    }

    void Hear(MessageReceiver inMessage, string inOwnId)
    {
        if (inMessage.message.Length == 0 || inMessage.senderId.ToString(CultureInfo.InvariantCulture) == inOwnId) return;
        if (talker.Conversation is not { } talk) return;
        // This answer may be in the history already, or in a response that is still awaited. Loading the history again shows each answer exactly once.
        if (isBusy || talk.messages.Exists(other => !IsOwn(other) && other.message == inMessage.message))
        {
            Read();
            return;
        }
        var answer = new MessagesModel { senderId = inMessage.senderId.ToString(CultureInfo.InvariantCulture), message = inMessage.message, seenAt = Now, sentTime = Now };
        Add(answer);
        talk.unSeenMessagesCount = (ChatSupportSystem.CountOf(talk) + 1).ToString(CultureInfo.InvariantCulture);
        OnAnswer?.Invoke(answer);
    }

    /// <summary>Closes the connection when the scene ends. Messages that haven't arrived are still sent.</summary>
    public void Close()
    {
        isOpen = false;
        // The next panel is empty until the history was loaded again.
        HasHistory = false;
        nextTry?.Kill();
        socket?.Dispose();
        socket = null;
        OnHistory = null;
        OnAnswer = null;
        OnTyping = null;
        OnMarked = null;
    }
}
