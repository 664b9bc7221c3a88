/*
 * Holds a support chat as plain records: an envelope with a message and the chat, the chat with
 * its messages, and the state of its paging. Json reads and writes such classes by the names of
 * their public fields, so renaming a field changes the JSON key. The forms list their keys
 * separately and have to be changed along with the fields.
 */
namespace Norvel.Data;

public sealed class ConversationModelParent
{
    public string message = "";
    /// <summary>
    /// Stays null when the JSON has no such key, or null under it.
    /// </summary>
    public ConversationModel? data;
}

/// <summary>A chat with support, newest message first. It belongs to a pupil, to a parent, or to a device on which no user is signed in.</summary>
public sealed class ConversationModel
{
    public int id;
    public int supportId;
    /// <summary>A number, sent as text.</summary>
    public string unSeenMessagesCount = "";
    /// <summary>The chat room of a device that is not signed in; 0 for users.</summary>
    public int roomId;
    public List<MessagesModel> messages = [];
    public PaginationChatModel? pagination;

    /// <summary>
    /// Reading JSON needs this constructor, because JsonShape creates records without arguments.
    /// The one below would otherwise suppress the implicit one.
    /// </summary>
    public ConversationModel() { }

    /// <summary>
    /// Keeps the caller's list instead of copying it, so later changes to that list show up here.
    /// The room id stays 0.
    /// </summary>
    public ConversationModel(int id, int supportId, List<MessagesModel> messages, string unSeenMessagesCount, PaginationChatModel? pagination)
    {
        this.id = id;
        this.supportId = supportId;
        this.messages = messages;
        this.unSeenMessagesCount = unSeenMessagesCount;
        this.pagination = pagination;
    }
}

public sealed class MessagesModel : AppModel
{
    public string senderId = "";
    public string senderType = "";
    public string message = "";
    public string attachment = "";
    public string seenAt = "";
    public string sentDate = "";
    public string sentTime = "";

    public override string ToJson() => Json.WriteIndented(this);
    public override Form ToForm() => new()
    {
        { "senderId", senderId }, { "senderType", senderType }, { "message", message }, { "attachment", attachment },
        { "seenAt", seenAt }, { "sentDate", sentDate }, { "sentTime", sentTime },
    };
    public override int GetId() => 0;
    public override string GetUri(bool includeBase) => senderId;
}

public sealed class PaginationChatModel : AppModel
{
    public int currentPage;
    public int lastPage;
    public int perPage;
    public int total;
    public string path = "";
    public string nextPageUrl = "";

    public override string ToJson() => Json.WriteIndented(this);
    public override Form ToForm() => new()
    {
        { "currentPage", currentPage }, { "lastPage", lastPage }, { "perPage", perPage }, { "total", total },
        { "path", path }, { "nextPageUrl", nextPageUrl },
    };
    public override int GetId() => 0;
    public override int GetIndex() => currentPage;
    /// <summary>
    /// The address comes from ApiList; path and nextPageUrl play no part in it.
    /// </summary>
    public override string GetUri(bool includeBase) => ApiList.GetParentConversation(includeBase);
}
