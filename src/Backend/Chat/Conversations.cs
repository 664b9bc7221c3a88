using Norvel.Data;

namespace Norvel.Backend.Chat;

/// <summary>The user who chats with support: a pupil, a parent, or a device without a signed-in user.</summary>
sealed record Talker(int UserId, string? DeviceId)
{
    public static Talker Of(User inUser) => new(inUser.id, null);
}

/// <summary>The stored conversations of the support chat.</summary>
static partial class Conversations
{
    const int PerPage = 50;
    /// <summary>What the first waiting question of a device costs the <see cref="Allowance"/> of its network address, which allows about 50 a day.</summary>
    const int QuestionCost = 1_000_000;

    /// <summary>Returns the conversation, newest message first, and creates it at the first request.</summary>
    public static Conversation Open(Call inCall, Talker inTalker, bool inWithMessages = true)
    {
        var row = Find(inCall.Db, inTalker) ?? Create(inCall.Db, inTalker);
        var support = SupportId(inCall.Db);
        var conversation = Read(inCall.Db, row.id, inWithMessages, message => message.fromSupport ? support.ToString(CultureInfo.InvariantCulture)
            : row.deviceId ?? row.userId.ToString(CultureInfo.InvariantCulture));
        (conversation.supportId, conversation.roomId) = (support, row.roomId);
        return conversation;
    }

    static Conversation Read(Db inDb, int inId, bool inWithMessages, Func<Row, string> inSender)
    {
        var messages = inDb.Query<Row>("SELECT * FROM messages WHERE conversationId = @inId ORDER BY id DESC LIMIT @most", new { inId, most = inWithMessages ? PerPage : 0 });
        var unseen = inDb.First<int>("SELECT count(*) FROM messages WHERE conversationId = @inId AND fromSupport AND seenAt = ''", new { inId });
        var total = inDb.First<int>("SELECT count(*) FROM messages WHERE conversationId = @inId", new { inId });
        return new()
        {
            id = inId, unSeenMessagesCount = unseen.ToString(CultureInfo.InvariantCulture),
            messages = messages.ConvertAll(message => message.ToMessage(inSender(message))),
            pagination = new() { perPage = PerPage, total = total, lastPage = Math.Max(1, (total + PerPage - 1) / PerPage) },
        };
    }

    /// <summary>Stores a message. False when it was stored before: the device got no response and has sent it again.</summary>
    public static bool Write(Call inCall, Talker inTalker, string inText, string inNumber)
    {
        RequireText(inText);
        var id = Open(inCall, inTalker, inWithMessages: false).id;
        if (inNumber != "" && inCall.Db.Execute("INSERT OR IGNORE INTO arrivals (conversationId, number) VALUES (@id, @inNumber)", new { id, inNumber }) == 0)
            return false;
        // A stranger can invent any number of devices, and each would add a line to the list of questions that teachers read.
        if (inTalker.DeviceId is not null && !inCall.Db.First<bool>("SELECT EXISTS (SELECT 1 FROM messages WHERE conversationId = @id AND NOT fromSupport AND seenAt = '')", new { id }))
            inCall.Site.Allowance?.Take(inCall.Sender, QuestionCost);
        Add(inCall.Db, id, false, inText, inCall.Now);
        return true;
    }

    static void RequireText(string inText)
    {
        if (inText.Trim() == "" || inText.Length > ChatLimits.MessageLength)
            throw Refused.Value();
    }

    /// <summary>Stores an answer of support and returns the room to send it to.</summary>
    /// <param name="inSettles">False when the user's messages still wait for an answer.</param>
    public static (Room Room, int Support) Answer(Db inDb, Talker inTalker, string inText, string inNow, bool inSettles = true)
    {
        var row = Find(inDb, inTalker) ?? Create(inDb, inTalker);
        if (inSettles)
            Settle(inDb, row.id, int.MaxValue, inNow);
        Add(inDb, row.id, true, inText, inNow);
        return (row.Room, SupportId(inDb));
    }

    /// <summary>The time of support's last message to this user; "" if there is none.</summary>
    public static string AnsweredAt(Db inDb, Talker inTalker) => Find(inDb, inTalker) is not { } row ? ""
        : inDb.First<string>("SELECT sentAt FROM messages WHERE conversationId = @id AND fromSupport ORDER BY id DESC LIMIT 1", new { row.id }) ?? "";

    public static void MarkSeen(Call inCall, Talker inTalker, int? inConversation)
    {
        var row = Find(inCall.Db, inTalker);
        if (row is null || (inConversation is { } id && id != row.id))
            throw Refused.NotFound();
        inCall.Db.Execute("UPDATE messages SET seenAt = @Now WHERE conversationId = @id AND fromSupport AND seenAt = ''", new { row.id, inCall.Now });
    }

    /// <summary>
    /// Deletes what was written without a signed-in user, a month after the last message. True when there was any. A message that is further ahead
    /// than a month was stored while the clock was wrong. The conversation itself stays, because a program may still be connected to its room.
    /// </summary>
    public static bool DeleteOld(Db inDb, DateTime inNow) =>
        inDb.Execute("""
            -- This jumps from one conversation with messages to the next: strangers can open millions without any.
            DELETE FROM messages WHERE conversationId IN (
                WITH RECURSIVE written(id) AS (
                    SELECT min(conversationId) FROM messages UNION SELECT (SELECT min(conversationId) FROM messages WHERE conversationId > written.id) FROM written)
                SELECT id FROM written JOIN conversations USING (id) WHERE deviceId IS NOT NULL AND NOT EXISTS
                    (SELECT 1 FROM messages WHERE conversationId = conversations.id AND sentAt BETWEEN @oldest AND @latest))
            """, new { oldest = Clock.Text(inNow.AddMonths(-1)), latest = Clock.Text(inNow.AddMonths(1)) }) > 0;

    public static Talker? OfRoom(Db inDb, int inRoom) =>
        inDb.First<string>("SELECT deviceId FROM conversations WHERE roomId = @inRoom AND roomId > 0", new { inRoom }) is { } device ? new(0, device) : null;

    public static int SupportId(Db inDb) => inDb.First<int>("SELECT id FROM users WHERE role = 4 ORDER BY id");

    public static Room RoomOf(Db inDb, Talker inTalker) => (Find(inDb, inTalker) ?? Create(inDb, inTalker)).Room;

    static void Add(Db inDb, int inConversation, bool inFromSupport, string inText, string inNow, string inAuthor = "") => inDb.Execute(
        "INSERT INTO messages (conversationId, fromSupport, message, sentAt, seenAt, author) VALUES (@inConversation, @inFromSupport, @inText, @inNow, '', @inAuthor)",
        new { inConversation, inFromSupport, inText, inNow, inAuthor });

    static ConversationRow? Find(Db inDb, Talker inTalker) => inTalker.DeviceId is null
        ? inDb.First<ConversationRow>("SELECT * FROM conversations WHERE userId = @UserId", new { inTalker.UserId })
        : inDb.First<ConversationRow>("SELECT * FROM conversations WHERE deviceId = @DeviceId", new { inTalker.DeviceId });

    static ConversationRow Create(Db inDb, Talker inTalker)
    {
        // The room number of a device works like a password for the chat, so it must not be guessable.
        var room = inTalker.DeviceId is null ? 0 : System.Security.Cryptography.RandomNumberGenerator.GetInt32(1_000_000_000, int.MaxValue);
        inDb.Execute("INSERT INTO conversations (userId, deviceId, roomId) VALUES (@user, @DeviceId, @room)",
            new { user = inTalker.DeviceId is null ? inTalker.UserId : (int?)null, inTalker.DeviceId, room });
        return Find(inDb, inTalker)!;
    }

    sealed class ConversationRow
    {
        public int id = 0, userId = 0, roomId = 0;
        public string? deviceId = null;

        public Room Room => new(deviceId is null ? userId : roomId);
    }

    sealed class Row
    {
        public bool fromSupport = false;
        public string message = "", sentAt = "", seenAt = "", author = "";

        public ChatMessage ToMessage(string inSender) => new()
        {
            senderId = inSender, senderType = fromSupport ? "support" : "user", message = message, seenAt = seenAt, sentDate = sentAt[..10], sentTime = sentAt[11..16],
        };
    }
}
