using Norvel.Data;

namespace Norvel.Backend.Chat;

/// <summary>The user who chats with support: a pupil, a parent, or a device without a signed-in user.</summary>
sealed record Talker(int UserId, string? DeviceId)
{
    public static Talker Of(User inUser) => new(inUser.id, null);
}

/// <summary>The stored conversations of the support chat.</summary>
static class Conversations
{
    const int PerPage = 50;

    /// <summary>Returns the conversation, newest message first, and creates it at the first request.</summary>
    public static Conversation Open(Call inCall, Talker inTalker, bool inWithMessages = true)
    {
        var db = inCall.Db;
        var row = Find(db, inTalker) ?? Create(db, inTalker);
        var messages = db.Query<Row>("SELECT * FROM messages WHERE conversationId = @id ORDER BY id DESC LIMIT @PerPage", new { row.id, PerPage });
        var unseen = db.First<int>("SELECT count(*) FROM messages WHERE conversationId = @id AND fromSupport AND seenAt = ''", new { row.id });
        var total = db.First<int>("SELECT count(*) FROM messages WHERE conversationId = @id", new { row.id });
        return new()
        {
            id = row.id, supportId = SupportId(db), roomId = row.roomId,
            unSeenMessagesCount = unseen.ToString(CultureInfo.InvariantCulture),
            messages = inWithMessages ? [.. messages.Select(message => message.ToMessage(SupportId(db), row))] : [],
            pagination = new() { perPage = PerPage, total = total, lastPage = Math.Max(1, (total + PerPage - 1) / PerPage) },
        };
    }

    /// <summary>Stores a message. False when it was stored before: the device got no response and has sent it again.</summary>
    public static bool Write(Call inCall, Talker inTalker, string inText, string inNumber)
    {
        if (inText.Trim() == "" || inText.Length > ChatLimits.MessageLength)
            throw Refused.Value();
        var id = Open(inCall, inTalker, inWithMessages: false).id;
        if (inNumber != "" && inCall.Db.Execute("INSERT OR IGNORE INTO arrivals (conversationId, number) VALUES (@id, @inNumber)", new { id, inNumber }) == 0)
            return false;
        Add(inCall.Db, id, false, inText, inCall.Now);
        return true;
    }

    /// <summary>Stores support's answer and returns the room to send it to.</summary>
    public static (Room Room, int Support) Answer(Db inDb, Talker inTalker, string inText, string inNow)
    {
        var row = Find(inDb, inTalker) ?? Create(inDb, inTalker);
        inDb.Execute("UPDATE messages SET seenAt = @inNow WHERE conversationId = @id AND NOT fromSupport AND seenAt = ''", new { row.id, inNow });
        Add(inDb, row.id, true, inText, inNow);
        return (row.Room, SupportId(inDb));
    }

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
            DELETE FROM messages WHERE conversationId IN (SELECT id FROM conversations WHERE deviceId IS NOT NULL AND NOT EXISTS
                (SELECT 1 FROM messages WHERE conversationId = conversations.id AND sentAt BETWEEN @oldest AND @latest))
            """, new { oldest = Clock.Text(inNow.AddMonths(-1)), latest = Clock.Text(inNow.AddMonths(1)) }) > 0;

    public static Talker? OfRoom(Db inDb, int inRoom) =>
        inDb.First<string>("SELECT deviceId FROM conversations WHERE roomId = @inRoom AND roomId > 0", new { inRoom }) is { } device ? new(0, device) : null;

    public static int SupportId(Db inDb) => inDb.First<int>("SELECT id FROM users WHERE role = 4 ORDER BY id");

    public static Room RoomOf(Db inDb, Talker inTalker) => (Find(inDb, inTalker) ?? Create(inDb, inTalker)).Room;

    static void Add(Db inDb, int inConversation, bool inFromSupport, string inText, string inNow) => inDb.Execute(
        "INSERT INTO messages (conversationId, fromSupport, message, sentAt, seenAt) VALUES (@inConversation, @inFromSupport, @inText, @inNow, '')",
        new { inConversation, inFromSupport, inText, inNow });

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
        public string message = "", sentAt = "", seenAt = "";

        public ChatMessage ToMessage(int inSupport, ConversationRow inConversation) => new()
        {
            senderId = !fromSupport && inConversation.deviceId is { } device ? device
                : (fromSupport ? inSupport : inConversation.userId).ToString(CultureInfo.InvariantCulture),
            senderType = fromSupport ? "support" : "user", message = message, seenAt = seenAt, sentDate = sentAt[..10], sentTime = sentAt[11..16],
        };
    }
}
