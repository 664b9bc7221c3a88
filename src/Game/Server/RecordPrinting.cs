using System.Text.RegularExpressions;

namespace Norvel.Server;

/// <summary>Writes records to the log while debugging. Passwords and other secrets are masked.</summary>
public static partial class RecordPrinting
{
    public static void PrintJson(this AppModel inRecord)
    {
        if (!DataLog.IsDebugging) return;
        var text = TextPair.Replace(inRecord.ToJson(), pair => $"\"{pair.Groups[1]}\":\"{Debugger.Masked(pair.Groups[1].Value, pair.Groups[2].Value)}\"");
        DataLog.Info("JSON= " + text);
    }

    /// <summary>Writes the record's form to the log. For an <see cref="AchievementsModel"/>, this resets the gained donuts, cakes and coins.</summary>
    public static void PrintForm(this AppModel inRecord) => Debugger.PrintDictionary(inRecord.ToForm(), $"Form {inRecord.GetType().Name} Model");

    [GeneratedRegex(@"""(\w+)""\s*:\s*""((?:[^""\\]|\\.)*)""")]
    private static partial Regex TextPair { get; }
}
