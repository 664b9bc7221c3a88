using System.Text.RegularExpressions;
using Norvel.Server;

namespace Norvel.Data;

/// <summary>
/// A record of the back-end. Its public fields are the JSON keys, letter by letter;
/// the keys of its form are the server's names and may differ from them.
/// </summary>
public abstract partial class AppModel
{
    public abstract string ToJson();
    public abstract Form ToForm();
    public abstract int GetId();
    public virtual int GetIndex() => 0;

    /// <summary>The address of the record's collection; without the base only its path.</summary>
    public abstract string GetUri(bool includeBase);

    /// <summary>Writes the record to the log, for whoever looks for a fault. Passwords and the like are masked.</summary>
    public void PrintJson()
    {
        if (!DataLog.IsDebugging) return;
        var text = TextPair.Replace(ToJson(), pair => $"\"{pair.Groups[1]}\":\"{Debugger.Masked(pair.Groups[1].Value, pair.Groups[2].Value)}\"");
        DataLog.Info("JSON= " + text);
    }

    /// <summary>As <see cref="PrintJson"/>, with the form. Mind that counters forget their gains when their form is built.</summary>
    public void PrintForm() => Debugger.PrintDictionary(ToForm(), $"Form {GetType().Name} Model");

    [GeneratedRegex(@"""(\w+)""\s*:\s*""((?:[^""\\]|\\.)*)""")]
    private static partial Regex TextPair { get; }

    /// <summary>Of two records with one id the first counts.</summary>
    internal static Dictionary<int, T> MapById<T>(List<T> inRecords) where T : AppModel
    {
        var map = new Dictionary<int, T>(inRecords.Count);
        foreach (var record in inRecords)
            if (!map.TryAdd(record.GetId(), record))
                DataLog.Error($"Two records of the kind {typeof(T).Name} have the id {record.GetId()}: the first one counts");
        return map;
    }
}
