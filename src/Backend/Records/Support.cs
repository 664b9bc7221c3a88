namespace Norvel.Backend.Records;

sealed class Conversation
{
    public int id, supportId;
    public string unSeenMessagesCount = "0";
    public int roomId;
    public List<ChatMessage> messages = [];
    public Pagination pagination = new();
}

sealed class ChatMessage
{
    public string senderId = "", senderType = "", message = "", attachment = "";
    public string seenAt = "", sentDate = "", sentTime = "";
}

/// <summary>A conversation in the list that teachers see.</summary>
sealed class Talk
{
    public int id;
    public string name = "";
    public bool isPupil;
    /// <summary>Only for a pupil.</summary>
    public string parentName = "";
    /// <summary>Empty only for a device without a signed-in user. A family that has just signed up may have no names yet.</summary>
    public string phone = "";
    /// <summary>The beginning of the first message that waits for an answer, otherwise of the last message.</summary>
    public string message = "";
    public string sentAt = "";
    public bool isWaiting;
    /// <summary>The id of the newest message.</summary>
    public int lastMessage;
}

sealed class Pagination
{
    public int currentPage = 1, lastPage = 1, perPage = 50, total;
    public string path = "", nextPageUrl = "";
}
