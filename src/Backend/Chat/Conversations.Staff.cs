namespace Norvel.Backend.Chat;

// The conversations as teachers read and answer them.
partial class Conversations
{
    const int MostTalks = 100, LongestExcerpt = 200;
    /// <summary>Answered conversations are looked up only among the newest messages, so that the list stays quick, however much one family has written.</summary>
    const int NewestMessages = 10_000;

    const string SelectTalks = """
        SELECT conversations.id, ifnull(talker.fullName, '') AS name, parent.id NOT NULL AS isPupil, ifnull(parent.fullName, '') AS parentName,
            coalesce(parent.fullPhone, talker.fullPhone, '') AS phone, substr(shown.message, 1, @LongestExcerpt) AS message, shown.sentAt, shown.id AS shownId, userId,
            (SELECT max(id) FROM messages WHERE conversationId = conversations.id) AS lastMessage
        FROM messages AS shown JOIN conversations ON conversations.id = shown.conversationId
            LEFT JOIN users AS talker ON talker.id = userId LEFT JOIN users AS parent ON parent.id = talker.parentId
        """;

    /// <summary>
    /// Returns the conversations that wait for an answer, the oldest question first, and then the others, the newest message first. If too many
    /// wait, those without an account are left out first, then children who were added to a family later: a classmate who knows its password can add some.
    /// </summary>
    public static List<Talk> Talks(Db inDb) =>
    [
        .. inDb.Query<Talk>($"""
            SELECT *, 1 AS isWaiting FROM (
                {SelectTalks} WHERE shown.id IN (SELECT min(id) FROM messages WHERE NOT fromSupport AND seenAt = '' GROUP BY conversationId)
                ORDER BY userId IS NULL, row_number() OVER (PARTITION BY ifnull(parent.id, userId) ORDER BY userId), shown.id LIMIT @MostTalks)
            ORDER BY shownId
            """, new { LongestExcerpt, MostTalks }),
        .. inDb.Query<Talk>($"""
            {SelectTalks} WHERE shown.id > (SELECT max(id) FROM messages) - @NewestMessages AND (shown.fromSupport OR shown.seenAt <> '')
                AND shown.id = (SELECT max(id) FROM messages WHERE conversationId = shown.conversationId)
                AND NOT EXISTS (SELECT 1 FROM messages WHERE conversationId = shown.conversationId AND NOT fromSupport AND seenAt = '')
            ORDER BY shown.id DESC LIMIT @MostTalks
            """, new { LongestExcerpt, MostTalks, NewestMessages }),
    ];

    /// <summary>
    /// Returns the newest messages of a conversation. The number of a device and its room are left out: with these, teachers could read and write as
    /// that device.
    /// </summary>
    public static Conversation OpenForStaff(Call inCall) => Read(inCall.Db, Get(inCall).id, inWithMessages: true, static message => message.author);

    /// <summary>
    /// Stores a teacher's answer, and sends it to the open chats of the family after the commit. Messages that the teacher hasn't seen go on waiting.
    /// </summary>
    public static void AnswerAsStaff(Call inCall)
    {
        var row = Get(inCall);
        var (text, last) = (inCall.Form.Text("message"), inCall.Form.Number("lastMessage"));
        RequireText(text);
        inCall.Once(() =>
        {
            Settle(inCall.Db, row.id, last, inCall.Now);
            Add(inCall.Db, row.id, true, text, inCall.Now, inCall.User.username);
            var support = SupportId(inCall.Db);
            inCall.Afterwards = () => _ = inCall.Site.Chat.Support.Send(row.Room, support, text);
            return row.id;
        });
    }

    /// <summary>Marks the family's messages that the teacher has seen as settled, without an answer.</summary>
    public static void SettleAsStaff(Call inCall) => Settle(inCall.Db, Get(inCall).id, inCall.Form.Number("lastMessage"), inCall.Now);

    static void Settle(Db inDb, int inId, int inLast, string inNow) => inDb.Execute(
        "UPDATE messages SET seenAt = @inNow WHERE conversationId = @inId AND NOT fromSupport AND seenAt = '' AND id <= @inLast", new { inId, inLast, inNow });

    static ConversationRow Get(Call inCall) =>
        inCall.Db.First<ConversationRow>("SELECT * FROM conversations WHERE id = @id", new { id = inCall.Id("id") }) ?? throw Refused.NotFound();
}
