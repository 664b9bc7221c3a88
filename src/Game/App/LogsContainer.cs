namespace Norvel.App;

/// <summary>The latest errors, which are stored on this device until the newest is a day old.</summary>
public sealed class LogsContainer
{
    public List<LogData> logs = [];
}

public sealed class LogData
{
    public string logTime = "";
    public LogsModelSerialized log = new();
}
