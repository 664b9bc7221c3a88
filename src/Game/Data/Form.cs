using System.Globalization;

namespace Norvel.Data;

/// <summary>The pairs of one request body, sent in the order they were added. Numbers never follow the device's culture.</summary>
public sealed class Form : OrderedDictionary<string, string>
{
    public void Add(string inKey, int inValue) => Add(inKey, inValue.ToString(CultureInfo.InvariantCulture));
    public void Add(string inKey, bool inValue) => Add(inKey, inValue ? "True" : "False");
    public void Add(string inKey, float inValue) => Add(inKey, Text(inValue));
    public void Add(string inKey, DateTime inValue) => Add(inKey, inValue.ToString(CultureInfo.InvariantCulture));

    /// <summary>One pair for each element: "scores[0]", "scores[1]", ...</summary>
    public void AddList<T>(string inName, IEnumerable<T> inValues)
    {
        var position = 0;
        foreach (var value in inValues)
            Add($"{inName}[{position++}]", Convert.ToString(value, CultureInfo.InvariantCulture) ?? "");
    }

    /// <summary>Only the pairs that the back-end doesn't have yet, so that a save leaves alone what others have changed meanwhile.</summary>
    /// <param name="inStored">The record's form when it was last seen there.</param>
    /// <param name="inSent">What is on its way: nobody knows yet whether it is there, so it counts as changed.</param>
    public Form ChangedFrom(Form inStored, Form? inSent = null)
    {
        var changes = new Form();
        foreach (var (key, value) in this)
            if (!inStored.TryGetValue(key, out var stored) || stored != value || inSent?.ContainsKey(key) == true) changes.Add(key, value);
        return changes;
    }

    /// <summary>Decimals without exponent: the back-end reads digits and a point only.</summary>
    public static string Text(float inValue) => inValue.ToString("0.#######", CultureInfo.InvariantCulture);
}
