using System.Globalization;
using Norvel.Server;

namespace Norvel.Messages.Chat;

/// <summary>What somebody wrote, until it is certain that it has arrived. It outlives the program.</summary>
public sealed class UnsentMessage
{
    public string text = "";
    /// <summary>By which the back-end takes it once, however often it comes.</summary>
    public string number = Guid.NewGuid().ToString("N");
    public string time = "";

    /// <summary>As far as anybody knows.</summary>
    internal bool IsNotSent { get; set; }
}

/// <summary>
/// A talk with support: its history, what is being sent, and the answers. One request at a time, so that none can overtake
/// another. It outlives the scenes: what somebody wrote goes out, wherever they are by then.
/// </summary>
sealed class SupportChat
{
    const string Day = "yyyy-MM-dd", Minute = "HH:mm";
    /// <summary>Seconds until the history is asked for again.</summary>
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

    /// <summary>The one talk of a person on this device.</summary>
    public static SupportChat Of(GameHost inHost, ChatTalker inTalker)
    {
        var talks = inHost.Service<Dictionary<string, SupportChat>>();
        // Nobody hears how it ended what was under way when its writer signed out.
        if (!talks.TryGetValue(inTalker.UnsentKey, out var talk) || !talk.isSamePerson()) talk = talks[inTalker.UnsentKey] = new(inHost, inTalker);
        // Whoever signs in again may find another history.
        if (talk.talker != inTalker) (talk.talker, talk.HasHistory) = (inTalker, false);
        return talk;
    }

    /// <summary>The history is another one, as after a lost connection.</summary>
    public event Action? OnHistory;
    public event Action<MessagesModel>? OnAnswer;
    public event Action<bool>? OnTyping;
    /// <summary>It was not sent, or is on its way again.</summary>
    public event Action<UnsentMessage>? OnMarked;

    public bool HasHistory { get; private set; }
    /// <summary>The oldest first.</summary>
    public IEnumerable<MessagesModel> Messages => Enumerable.Reverse(talker.Conversation?.messages ?? []);
    public IReadOnlyList<UnsentMessage> Unsent => unsent;

    public bool IsOwn(MessagesModel inMessage) => inMessage.senderId == talker.Id;

    /// <summary>Opens the line as well.</summary>
    public void Open()
    {
        isOpen = true;
        Renew();
    }

    /// <summary>Sends what has not arrived, and then reads the history.</summary>
    public void Renew()
    {
        foreach (var message in unsent) Mark(message, false);
        mustRead = true;
        GoOn();
    }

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
        DataBaseManager.SendRequestGeneric<ConversationModel>(request, reply => End(() => Take(reply.data ?? new())), (error, _) => End(() => Fail(error)), skipLock: true);
    }

    void End(Action inTake)
    {
        isBusy = false;
        // The answer came too late for its writer, whose message goes out again with the next visit.
        if (!talker.IsStillHere) return;
        inTake();
        GoOn();
    }

    void Fail(string inError)
    {
        host.Log.Error("//.. Request Failed :" + inError);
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
        }), skipLock: true);
    }

    void Mark(UnsentMessage inMessage, bool inIsNotSent)
    {
        if (inMessage.IsNotSent == inIsNotSent) return;
        inMessage.IsNotSent = inIsNotSent;
        OnMarked?.Invoke(inMessage);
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
        socket.OnConnected += Renew;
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
        isOpen = false;
        nextTry?.Kill();
        socket?.Dispose();
        socket = null;
        OnHistory = null;
        OnAnswer = null;
        OnTyping = null;
        OnMarked = null;
    }
}
