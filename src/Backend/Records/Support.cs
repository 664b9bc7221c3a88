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

sealed class Pagination
{
    public int currentPage = 1, lastPage = 1, perPage = 50, total;
    public string path = "", nextPageUrl = "";
}
