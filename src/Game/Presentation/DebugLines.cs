/*
 * Forwards text to the log only while enableDebug is set; without an application instance, nothing
 * is written.
 */
using Norvel.App;

namespace Norvel.Presentation;

/// <summary>Log lines that only developers need.</summary>
static class DebugLines
{
    public static bool IsOn => Application.Instance?.parameters is { enableDebug: true };

    public static void Write(string inText)
    {
        if (IsOn) GameHost.Current.Log.Info(inText);
    }
}
