/*
 * Keeps log entries with real dates for the program and turns them into a twin class with only
 * texts for JSON. ToJson goes through that twin, since Json would write a DateTime as an empty
 * object, and ToLogsModel leads back. A new field has to be added to both classes, both
 * conversions and the form.
 */
using System.Globalization;

namespace Norvel.Data;

/// <summary>A step of the user in the program, with the last error that followed it, if any.</summary>
public sealed class LogsModel : AppModel
{
    public string className = "";
    public string functionName = "";
    public string gameObjectName = "";
    public string message = "";
    public DateTime loggedAt;
    public DateTime errorThrownAt;
    public string logType = "";
    public string scene = "";
    public string action = "";

    public override string ToJson() => Json.Write(new LogsModelSerialized(this));
    /// <summary>
    /// The form calls the object's name "instanceName", while the JSON uses the field name
    /// gameObjectName.
    /// </summary>
    public override Form ToForm() => new()
    {
        { "message", message }, { "loggedAt", loggedAt }, { "logType", logType }, { "scene", scene },
        { "instanceName", gameObjectName }, { "className", className }, { "functionName", functionName },
        { "action", action }, { "errorThrownAt", errorThrownAt },
    };
    public override int GetId() => 0;
    public override string GetUri(bool includeBase) => throw new NotSupportedException("Logs are sent many at a time");
}

/// <summary>A <see cref="LogsModel"/> as it is stored and sent, with all values as texts.</summary>
public sealed class LogsModelSerialized
{
    /// <summary>
    /// Month first, as the invariant culture reads it back: 03/04 is the 4th of March. Fractions of
    /// a second are lost. Both directions must use that culture, because others may replace the
    /// separators.
    /// </summary>
    const string DateFormat = "MM/dd/yyyy HH:mm:ss";

    public string className = "";
    public string functionName = "";
    public string gameObjectName = "";
    public string message = "";
    public string loggedAt = "";
    public string errorThrownAt = "";
    public string logType = "";
    public string scene = "";
    public string action = "";

    /// <summary>
    /// Needed for reading JSON, which creates the record before it fills the fields.
    /// </summary>
    public LogsModelSerialized() { }

    public LogsModelSerialized(LogsModel log)
    {
        className = log.className;
        functionName = log.functionName;
        gameObjectName = log.gameObjectName;
        message = log.message;
        loggedAt = log.loggedAt.ToString(DateFormat, CultureInfo.InvariantCulture);
        errorThrownAt = log.errorThrownAt.ToString(DateFormat, CultureInfo.InvariantCulture);
        logType = log.logType;
        scene = log.scene;
        action = log.action;
    }

    /// <summary>
    /// Throws a FormatException if a date is empty, as it is when its key was missing. A date that
    /// was never set survives the round trip as 01/01/0001 00:00:00.
    /// </summary>
    public LogsModel ToLogsModel() => new()
    {
        className = className,
        functionName = functionName,
        gameObjectName = gameObjectName,
        message = message,
        loggedAt = DateTime.Parse(loggedAt, CultureInfo.InvariantCulture),
        errorThrownAt = DateTime.Parse(errorThrownAt, CultureInfo.InvariantCulture),
        logType = logType,
        scene = scene,
        action = action,
    };
}

/// <summary>A part of an error text. Errors that contain it are not reported.</summary>
public struct IgnoredError
{
    public int id;
    public string name = "";

    /// <summary>
    /// C# demands a declared constructor in a struct with field initializers. They don't run for
    /// default or for the elements of a new array, where name is null.
    /// </summary>
    public IgnoredError() { }
}

/// <summary>An error in the list of crash reports.</summary>
public struct Reports
{
    public string crashReportType = "";
    public string log = "";
    public string loggedAt = "";

    /// <summary>
    /// JsonShape runs this constructor too, so a key that is missing in a report leaves an empty
    /// text and not null.
    /// </summary>
    public Reports() { }
}
