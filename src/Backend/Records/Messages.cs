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

/// <summary>One entry in a device's log. All values are texts, stored as the device sent them.</summary>
sealed class LogRecord
{
    public string className = "", functionName = "", gameObjectName = "", message = "";
    public string loggedAt = "", errorThrownAt = "", logType = "", scene = "", action = "";
}
