using Norvel.Engine;

namespace Norvel.Data;

/// <summary>The log that records write to: that of the running program.</summary>
static class DataLog
{
    [ThreadStatic] internal static Log? Target;

    public static void Info(string inText) => Target?.Info(inText);
    public static void Error(string inText) => Target?.Error(inText);
}
