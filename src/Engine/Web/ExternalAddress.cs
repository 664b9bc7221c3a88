using System.ComponentModel;
using System.Diagnostics;

namespace Norvel.Engine;

/// <summary>
/// Opens a web address in the user's browser. Such addresses come from outside the program, and
/// with anything but http and https they could start another program.
/// </summary>
public static class ExternalAddress
{
    /// <summary>Whether the text is a complete http or https address.</summary>
    public static bool IsWeb(string inText) => CommandFor(inText) != null;

    /// <summary>Returns false when the address is refused, or this computer has no program to open it.</summary>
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

    /// <summary>Returns the command that opens the address. The address is an argument of its own, which no shell reads.</summary>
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
