namespace Norvel.Data;

/// <summary>The log that records write to: that of the running program. Without one, as in tools, they are silent.</summary>
static class DataLog
{
    public static void Info(string inText) => Target?.Info(inText);
    public static void Error(string inText) => Target?.Error(inText);

    /// <summary>For lines that only help to find a fault.</summary>
    public static void Debug(string inText)
    {
        if (IsDebugging) Info(inText);
    }

    public static bool IsDebugging => GameHost.HasCurrent && GameHost.Current.Service<AppParameters>().enableDebug;

    static Log? Target => GameHost.HasCurrent ? GameHost.Current.Log : null;
}
