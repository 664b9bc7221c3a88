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
    /// <summary>How many messages of the talk came before this one for certain; -1 until it was sent.</summary>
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
    const string Day = "yyyy-MM-dd", Minute = "HH:mm";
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

    /// <summary>The talk is kept in universal time.</summary>
    public static string Now => DateTime.UtcNow.ToString(Minute, CultureInfo.InvariantCulture);

    /// <summary>When something was said, on the clock of whoever reads it.</summary>
    public static string TimeOf(MessagesModel inMessage, TimeZoneInfo inZone)
    {
        var time = inMessage.sentTime.Length > 0 ? inMessage.sentTime : Now;
        // What was said just now has no date yet.
        var date = inMessage.sentDate.Length > 0 ? inMessage.sentDate : DateTime.UtcNow.ToString(Day, CultureInfo.InvariantCulture);
        return DateTime.TryParseExact(date + time, Day + Minute, CultureInfo.InvariantCulture, DateTimeStyles.None, out var moment)
            ? TimeZoneInfo.ConvertTimeFromUtc(moment, inZone).ToString(Minute, CultureInfo.InvariantCulture) : time;
    }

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
        var found = new HashSet<MessagesModel>();
        foreach (var message in unsent.ToArray())
        {
            if (message.known < 0) continue;
            // The same words, written twice, arrive twice.
            if (inNow.messages.Take(Count - message.known).LastOrDefault(other => IsOwn(other) && other.message == message.text && !found.Contains(other)) is { } arrived)
            {
                found.Add(arrived);
                unsent.Remove(message);
                Set(message, SendingState.Sent);
                continue;
            }
            message.known = Count;
            if (message.State == SendingState.Doubtful) Set(message, SendingState.NotSent);
        }
        Keep();
        OnHistory?.Invoke();
        Connect();
    }

    /// <summary>Of all that was ever said here. A history holds only the newest.</summary>
    int Count => talker.Conversation is { } talk ? Math.Max(talk.pagination?.total ?? 0, talk.messages.Count) : 0;

    void Add(MessagesModel inMessage)
    {
        if (talker.Conversation is not { } talk) return;
        (talk.pagination ??= new()).total = Count + 1;
        talk.messages.Insert(0, inMessage);
    }

    void Save(UnsentMessage inMessage)
    {
        isBusy = true;
        inMessage.known = Count;
        Set(inMessage, SendingState.OnItsWay);
        Keep();
        var request = DataBaseManager.CreatePostRequest(talker.Address);
        request.form.Add("message", inMessage.text);
        request.isSilent = request.isImpatient = true;
        DataBaseManager.SendRequest(request, _ => End(() =>
        {
            Add(new MessagesModel { senderId = talker.Id, message = inMessage.text, sentTime = inMessage.time });
            unsent.Remove(inMessage);
            // It is none of those that got lost.
            foreach (var other in unsent)
                if (other.known >= 0) other.known++;
            Set(inMessage, SendingState.Sent);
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
        var answer = new MessagesModel { senderId = inMessage.senderId.ToString(CultureInfo.InvariantCulture), message = inMessage.message, seenAt = Now, sentTime = Now };
        Add(answer);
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
