using System.Globalization;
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
    /// <summary>By which the back-end knows it, should it come twice.</summary>
    public string number = Guid.NewGuid().ToString("N");
    /// <summary>How many messages of the talk came before this one for certain; -1 until it was sent.</summary>
    public int known = -1;
    public string time = "";
    /// <summary>Its writer has seen that it was not sent, and decides what becomes of it.</summary>
    public bool isGivenBack;

    internal SendingState State { get; set; }
}

/// <summary>
/// A talk with support: its history, what is being sent, and the answers. One request at a time, so that none can overtake
/// another. What may have got lost is looked up in the history before it is sent again: nothing arrives twice. It outlives
/// the scenes: what somebody wrote goes out, wherever they are by then.
/// </summary>
sealed class SupportChat
{
    const string Day = "yyyy-MM-dd", Minute = "HH:mm";
    /// <summary>Seconds until the history is asked for again.</summary>
    const float Pause = 5;

    readonly GameHost host;
    readonly List<UnsentMessage> unsent;
    ChatTalker talker;
    SupportSocket? socket;
    Tween? nextTry;
    bool isBusy, mustRead, isOpen, isWatched;

    SupportChat(GameHost inHost, ChatTalker inTalker)
    {
        (host, talker) = (inHost, inTalker);
        unsent = host.Settings.ReadList<UnsentMessage>(talker.UnsentKey);
        foreach (var message in unsent) message.State = SendingState.NotSent;
    }

    /// <summary>The one talk of a person on this device.</summary>
    public static SupportChat Of(GameHost inHost, ChatTalker inTalker)
    {
        var talks = inHost.Service<Dictionary<string, SupportChat>>();
        if (!talks.TryGetValue(inTalker.UnsentKey, out var talk)) talk = talks[inTalker.UnsentKey] = new(inHost, inTalker);
        // Whoever signs in again may find another history.
        if (talk.talker != inTalker) (talk.talker, talk.HasHistory) = (inTalker, false);
        return talk;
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

    /// <summary>Somebody looks at the talk, or no longer. Whoever sees that a message was not sent sends it again by hand.</summary>
    public bool IsWatched
    {
        get => isWatched;
        set
        {
            isWatched = value;
            if (value) Resume();
        }
    }

    /// <summary>Reads the history and opens the line.</summary>
    public void Open()
    {
        (isOpen, HasHistory) = (true, false);
        Read();
    }

    /// <summary>What got lost while nobody looked on is tried once more.</summary>
    public void Resume()
    {
        foreach (var message in unsent)
        {
            if (message.isGivenBack || message.State is SendingState.Waiting || message.State == SendingState.OnItsWay && isBusy) continue;
            Set(message, SendingState.Waiting);
            mustRead |= message.known >= 0;
        }
        GoOn();
    }

    bool IsAnybodyWaiting => unsent.Exists(static message => message.State == SendingState.Waiting);

    /// <summary>What its writer has typed and not sent. It waits in every scene, and for the next start.</summary>
    public string Begun
    {
        get => host.Settings.Get(talker.BegunKey);
        set => Keep(talker.BegunKey, value);
    }

    /// <summary>The returned message can be shown at once; the talk keeps it until it has arrived.</summary>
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
        inMessage.isGivenBack = false;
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
        if (isBusy || !talker.IsStillHere) return;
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
        isBusy = false;
        // The answer came too late for its writer, who will find out from the history.
        if (!talker.IsStillHere) return;
        inTake();
        GoOn();
    }

    void Fail(string inError)
    {
        host.Log.Error("//.. Request Failed :" + inError);
        // Nobody can say whether these have arrived, and new ones wouldn't.
        foreach (var message in unsent) Set(message, SendingState.NotSent);
        Keep();
        // A line that is down asks for the history once it is there again.
        if (!isOpen || HasHistory && socket is not { IsConnected: true }) return;
        // Who is refused won't be let in later.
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

    /// <summary>How many messages there ever were in this talk. The history holds only the newest.</summary>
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
        request.form.Add("number", inMessage.number);
        request.isSilent = request.isImpatient = true;
        DataBaseManager.SendRequest(request, _ => End(() =>
        {
            Add(new MessagesModel { senderId = talker.Id, message = inMessage.text, sentTime = inMessage.time });
            unsent.Remove(inMessage);
            // The others are still missing: what has just arrived is none of them.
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
        inMessage.isGivenBack |= inState == SendingState.NotSent && isWatched;
        OnStateChanged?.Invoke(inMessage);
    }

    void Keep() => Keep(talker.UnsentKey, unsent.Count == 0 ? "" : Json.Write(unsent));

    // Stored as a secret: what somebody writes to support is nobody else's business.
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
        // Whatever was said without a connection stands in the history.
        socket.OnConnected += Read;
        socket.Open();
    }

    void Hear(MessageReceiver inMessage, string inOwnId)
    {
        if (inMessage.message.Length == 0 || inMessage.senderId.ToString(CultureInfo.InvariantCulture) == inOwnId) return;
        if (talker.Conversation is not { } talk) return;
        // It may stand in the history already, or in the one that is on its way: only the history tells one answer from another with the same words.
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

    /// <summary>Its scene has gone. What is still to be sent goes on.</summary>
    public void Close()
    {
        isOpen = isWatched = false;
        nextTry?.Kill();
        socket?.Dispose();
        socket = null;
        OnHistory = null;
        OnAnswer = null;
        OnTyping = null;
        OnStateChanged = null;
    }
}
