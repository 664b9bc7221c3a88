using System.ComponentModel;
using System.Diagnostics;

namespace Norvel.Engine;

/// <summary>Hands a web address to the user's browser. Such addresses come from outside: anything but http and https could start a program.</summary>
public static class ExternalAddress
{
    /// <summary>Whether it is the whole address of something on the web.</summary>
    public static bool IsWeb(string inText) => CommandFor(inText) != null;

    /// <summary>False when the address is refused or this computer has nothing to open it with.</summary>
    public static bool Open(string inText)
    {
        if (CommandFor(inText) is not { } command) return false;
        try
        {
            using var opener = Process.Start(command);
            return opener is not null;
        }
        catch (Win32Exception) { return false; }
    }

    /// <summary>The address is one argument of its own; no shell reads it.</summary>
    internal static ProcessStartInfo? CommandFor(string inText)
    {
        if (!Uri.TryCreate(inText, UriKind.Absolute, out var address)) return null;
        if (address.Scheme != Uri.UriSchemeHttp && address.Scheme != Uri.UriSchemeHttps) return null;
        var command = new ProcessStartInfo { UseShellExecute = false };
        if (OperatingSystem.IsWindows())
        {
            command.FileName = Path.Combine(Environment.SystemDirectory, "rundll32.exe");
            command.ArgumentList.Add("url.dll,FileProtocolHandler");
        }
        else command.FileName = OperatingSystem.IsMacOS() ? "/usr/bin/open" : "xdg-open";
        command.ArgumentList.Add(address.AbsoluteUri);
        return command;
    }
}
