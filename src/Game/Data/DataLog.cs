namespace Norvel.Data;

/// <summary>Writes to the running program's log. Without a program, as in tools, nothing is logged.</summary>
static class DataLog
{
    public static void Info(string inText) => Target?.Info(inText);
    public static void Error(string inText) => Target?.Error(inText);

    /// <summary>Logs a line only while debugging.</summary>
    public static void Debug(string inText)
    {
        if (IsDebugging) Info(inText);
    }

    public static bool IsDebugging => GameHost.HasCurrent && GameHost.Current.Service<AppParameters>().enableDebug;

    static Log? Target => GameHost.HasCurrent ? GameHost.Current.Log : null;
}
