namespace Norvel.App;

/// <summary>The reported errors, which are stored on this device for a day.</summary>
public sealed class LogsContainer
{
    public List<LogData> logs = [];
}

public sealed class LogData
{
    public string logTime = "";
    public LogsModelSerialized log = new();
}
