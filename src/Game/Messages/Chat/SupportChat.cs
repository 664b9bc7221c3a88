using System.Globalization;
using Norvel.App;
using Norvel.Server;

namespace Norvel.Messages.Chat;

public enum SendingState
{
    /// <summary>Its turn will come.</summary>
    Waiting,
    OnItsWay,
    /// <summary>No answer came. The history will tell.</summary>
    Doubtful,
    NotSent,
    Sent
}

/// <summary>What somebody wrote, until it is certain that it has arrived. It outlives the program.</summary>
public sealed class UnsentMessage
{
    public string text = "";
    /// <summary>How often the talk held the same words before they were sent; -1 until then.</summary>
    public int known = -1;
    public string time = "";

    internal SendingState State { get; set; }
}

/// <summary>
/// A talk with support: its history, what is being sent, and the answers. One request at a time, so that none can overtake
/// another. What may have got lost is looked up in the history before it is sent again: nothing arrives twice.
/// </summary>
sealed class SupportChat : IDisposable
{
    /// <summary>As many messages as a history holds.</summary>
    const int Page = 50;
    /// <summary>Seconds until the history is asked for again, and those in which a message may come by both ways.</summary>
    const float Pause = 5, Overlap = 3;

    readonly GameHost host;
    readonly ChatTalker talker;
    readonly List<UnsentMessage> unsent;
    SupportSocket? socket;
    Tween? nextTry;
    double readAt = double.NegativeInfinity;
    bool isBusy, mustRead, isOver;

    public SupportChat(GameHost inHost, ChatTalker inTalker)
    {
        (host, talker) = (inHost, inTalker);
        unsent = host.Settings.Get(talker.UnsentKey) is { Length: > 0 } kept ? Json.Read<List<UnsentMessage>>(kept) : [];
        foreach (var message in unsent) message.State = message.known < 0 ? SendingState.NotSent : SendingState.Doubtful;
    }

    /// <summary>The history is another one, as after a lost connection.</summary>
    public event Action? OnHistory;
    public event Action<MessagesModel>? OnAnswer;
    public event Action<bool>? OnTyping;
    public event Action<UnsentMessage>? OnStateChanged;

    public bool HasHistory { get; private set; }
    /// <summary>The oldest first.</summary>
    public IEnumerable<MessagesModel> Messages => Enumerable.Reverse(talker.Conversation?.messages ?? []);
    public IReadOnlyList<UnsentMessage> Unsent => unsent;

    public bool IsOwn(MessagesModel inMessage) => inMessage.senderId == talker.Id;

    public void Start() => Read();

    bool IsAnybodyWaiting => unsent.Exists(static message => message.State == SendingState.Waiting);

    /// <summary>Shown at once; the talk keeps it until it has arrived.</summary>
    public UnsentMessage Send(string inText)
    {
        socket?.Send(inText);
        var message = new UnsentMessage { text = inText, time = Now };
        unsent.Add(message);
        Keep();
        GoOn();
        return message;
    }

    public void SendAgain(UnsentMessage inMessage)
    {
        if (inMessage.State != SendingState.NotSent) return;
        Set(inMessage, SendingState.Waiting);
        // A slow network may have brought it meanwhile.
        mustRead |= inMessage.known >= 0;
        GoOn();
    }

    public static string Now => DateTime.UtcNow.ToString("HH:mm", CultureInfo.InvariantCulture);

    void GoOn()
    {
        if (isBusy || isOver) return;
        if (mustRead || !HasHistory && IsAnybodyWaiting) Read();
        else if (unsent.Find(static message => message.State == SendingState.Waiting) is { } next) Save(next);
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
        request.isSilent = request.isImpatient = true;
        DataBaseManager.SendRequestGeneric<ConversationModel>(request, reply => End(() => Take(reply.data ?? new())), (error, _) => End(() => Fail(error)), skipLock: true);
    }

    void End(Action inTake)
    {
        if (isOver || !talker.IsStillHere) return;
        isBusy = false;
        inTake();
        GoOn();
    }

    void Fail(string inError)
    {
        host.Log.Error("//.. Request Failed :" + inError);
        // Nobody can say whether these have arrived, and new ones wouldn't.
        foreach (var message in unsent) Set(message, SendingState.NotSent);
        if (HasHistory) return;
        // Who is refused won't be let in later.
        if (!DataBaseManager.GetStatusCode(inError).StartsWith('4')) nextTry = host.Tweens.After(this, Pause, Read);
        else
        {
            HasHistory = true;
            OnHistory?.Invoke();
        }
    }

    void Take(ConversationModel inNow)
    {
        talker.Conversation = inNow;
        HasHistory = true;
        readAt = host.Clock.Seconds;
        foreach (var message in unsent.ToArray())
        {
            if (message.known >= 0 && Count(message.text) > message.known) Arrive(message);
            else if (message.State == SendingState.Doubtful) Set(message, SendingState.NotSent);
        }
        Keep();
        OnHistory?.Invoke();
        Connect();
    }

    int Count(string inText) => (talker.Conversation?.messages ?? []).Take(Page).Count(message => IsOwn(message) && message.message == inText);

    void Arrive(UnsentMessage inMessage)
    {
        unsent.Remove(inMessage);
        // The same words, written twice, arrive twice.
        foreach (var other in unsent)
            if (other.text == inMessage.text && other.known >= 0) other.known++;
        Set(inMessage, SendingState.Sent);
    }

    void Save(UnsentMessage inMessage)
    {
        isBusy = true;
        inMessage.known = Count(inMessage.text);
        Set(inMessage, SendingState.OnItsWay);
        Keep();
        var request = DataBaseManager.CreatePostRequest(talker.Address);
        request.form.Add("message", inMessage.text);
        request.isSilent = request.isImpatient = true;
        DataBaseManager.SendRequest(request, _ => End(() =>
        {
            talker.Conversation?.messages.Insert(0, new MessagesModel { senderId = talker.Id, message = inMessage.text, sentTime = inMessage.time });
            Arrive(inMessage);
            Keep();
        }), error => End(() =>
        {
            host.Log.Error("Send New Message User Fail : " + error);
            Set(inMessage, SendingState.Doubtful);
            mustRead = true;
        }), skipLock: true);
    }

    void Set(UnsentMessage inMessage, SendingState inState)
    {
        if (inMessage.State == inState) return;
        inMessage.State = inState;
        OnStateChanged?.Invoke(inMessage);
    }

    // Letters to support are nobody else's business.
    void Keep()
    {
        if (unsent.Count == 0) host.Settings.Delete(talker.UnsentKey);
        else host.Settings.SetSecret(talker.UnsentKey, Json.Write(unsent));
    }

    void Connect()
    {
        if (socket != null || talker.Greeting is not var (id, token)) return;
        socket = new SupportSocket(host, ApiList.BaseAddress, id, token);
        socket.OnTyping += isTyping => OnTyping?.Invoke(isTyping);
        socket.OnMessage += message => Hear(message, id);
        // Whatever was said without a connection stands in the history.
        socket.OnConnected += Read;
        socket.Open();
    }

    void Hear(MessageReceiver inMessage, string inOwnId)
    {
        if (inMessage.message.Length == 0 || inMessage.senderId.ToString(CultureInfo.InvariantCulture) == inOwnId) return;
        if (talker.Conversation is not { } talk) return;
        // It may stand in the history already, or in the one that is on its way.
        if (isBusy || host.Clock.Seconds - readAt < Overlap)
        {
            Read();
            return;
        }
        var answer = new MessagesModel { senderId = inMessage.senderId.ToString(CultureInfo.InvariantCulture), message = inMessage.message, seenAt = Now };
        talk.messages.Insert(0, answer);
        talk.unSeenMessagesCount = (ChatSupportSystem.CountOf(talk) + 1).ToString(CultureInfo.InvariantCulture);
        OnAnswer?.Invoke(answer);
    }

    public void Dispose()
    {
        isOver = true;
        nextTry?.Kill();
        socket?.Dispose();
        OnHistory = null;
        OnAnswer = null;
        OnTyping = null;
        OnStateChanged = null;
    }
}
