namespace Norvel.App;

/// <summary>The copies of reported errors that stay on the device for a day.</summary>
public sealed class LogsContainer
{
    public List<LogData> logs = [];
}

public sealed class LogData
{
    public string logTime = "";
    public LogsModelSerialized log = new();
}
