namespace Norvel.Data;

/// <summary>A conversation with support, in the list that teachers see.</summary>
public sealed class Talk
{
    public int id;
    public string name = "";
    public bool isPupil;
    /// <summary>Only for a pupil.</summary>
    public string parentName = "";
    /// <summary>Empty only for a device on which no user is signed in. A family that has just signed up may have no names yet.</summary>
    public string phone = "";
    /// <summary>The beginning of the first message that waits for an answer, otherwise of the last message.</summary>
    public string message = "";
    public string sentAt = "";
    public bool isWaiting;
    /// <summary>The id of the newest message.</summary>
    public int lastMessage;
}
