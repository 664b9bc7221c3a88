namespace Norvel.Backend.Records;

sealed class Message
{
    public string message = "";
}

sealed class Deletion
{
    public int status = 200;
    public string message = "";
}

/// <summary>One line of a device's log: all texts, as the device wrote them.</summary>
sealed class LogRecord
{
    public string className = "", functionName = "", gameObjectName = "", message = "";
    public string loggedAt = "", errorThrownAt = "", logType = "", scene = "", action = "";
}
