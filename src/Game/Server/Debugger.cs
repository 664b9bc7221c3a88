using System.Text.RegularExpressions;
using Norvel.App;

namespace Norvel.Server;

public enum DebugColor { None, Red, Green, Blue, Yellow, Black, Violet, SlateBlue, Tomato, Orange, DodgerBlue, MediumSeaGreen }

/// <summary>Marks helper classes, which have a debug switch of their own.</summary>
public interface IHelper;

/// <summary>Writes debug lines for the kinds of callers that the parameters allow.</summary>
public static partial class Debugger
{
    static readonly HashSet<string> secretKeys =
    [
        "password", "token", "code", "verificationCode", "accessCode",
        "username", "phone", "newPhone", "fullName", "birthDate", "school", "email", "address", "message",
    ];

    /// <summary>Returns a form's value as it may appear in the log.</summary>
    public static string Masked(string inKey, string? inValue) => secretKeys.Contains(inKey) ? "********" : inValue ?? "";

    [GeneratedRegex("(?<=/devices/)[^/]+")]
    private static partial Regex DeviceId();

    /// <summary>
    /// Returns an address as it may appear in the log. The device id is masked, because it gives access to the device's chat with support.
    /// </summary>
    public static string Masked(string inAddress) => DeviceId().Replace(inAddress, "********");

    public static void Print(string inText, Type? inType = null)
    {
        if (Application.CanDebug(inType)) GameHost.Current.Log.Info(inText);
    }

    public static void Print(string inText, DebugColor inColor, string inPrefix, DebugColor inPrefixColor, Type? inType = null)
    {
        var text = Coloured(inText, inColor);
        Print(inPrefix.Length == 0 ? text : "[" + Coloured(inPrefix, inPrefixColor) + "] > " + text, inType);
    }

    static string Coloured(string inText, DebugColor inColor) => inColor == DebugColor.None ? inText : $"<color={inColor}>{inText}</color>";

    public static void PrintDictionary<TKey, TValue>(IEnumerable<KeyValuePair<TKey, TValue>> inEntries, string inTitle, Type? inType = null)
    {
        if (!Application.CanDebug(inType)) return;
        Print("-------- Dictionary [" + inTitle + "] -------", DebugColor.Yellow, "", DebugColor.None, inType);
        foreach (var (key, value) in inEntries)
        {
            Print($"--> Object List value TypeOf{Masked(key?.ToString() ?? "", value?.ToString())} - Key : {key} [", inType);
            Print("]", DebugColor.Red, "", DebugColor.None, inType);
        }
        Print(new string('_', 43), inType);
    }

    public static void PrintList<T>(IReadOnlyList<T> inList, string inTitle, Type? inType = null)
    {
        if (!Application.CanDebug(inType)) return;
        Print("-------- List [" + inTitle + "] -------", DebugColor.Yellow, "", DebugColor.None, inType);
        for (var i = 0; i < inList.Count; i++) Print($"index [{i}] - Value [{inList[i]}]", inType);
        Print(new string('_', 43), inType);
    }
}
