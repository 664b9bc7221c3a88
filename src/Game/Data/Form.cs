using System.Globalization;

namespace Norvel.Data;

/// <summary>
/// The fields of a request's body, query or headers, in the order in which they were added. Numbers are written the same way on every device.
/// </summary>
public sealed class Form : OrderedDictionary<string, string>
{
    public void Add(string inKey, int inValue) => Add(inKey, inValue.ToString(CultureInfo.InvariantCulture));
    public void Add(string inKey, bool inValue) => Add(inKey, inValue ? "True" : "False");
    public void Add(string inKey, float inValue) => Add(inKey, Text(inValue));
    public void Add(string inKey, DateTime inValue) => Add(inKey, inValue.ToString(CultureInfo.InvariantCulture));

    /// <summary>Adds one field for each element: "scores[0]", "scores[1]", ...</summary>
    public void AddList<T>(string inName, IEnumerable<T> inValues)
    {
        var position = 0;
        foreach (var value in inValues)
            Add($"{inName}[{position++}]", Convert.ToString(value, CultureInfo.InvariantCulture) ?? "");
    }

    /// <summary>
    /// Returns only the values that the back-end doesn't have yet, so that a save doesn't overwrite what others have changed meanwhile.
    /// </summary>
    /// <param name="inStored">The record's form as the back-end last had it.</param>
    /// <param name="inSent">The values of requests under way. They count as changed, because it isn't known yet whether they arrive.</param>
    public Form ChangedFrom(Form inStored, Form? inSent = null)
    {
        var changes = new Form();
        foreach (var (key, value) in this)
            if (!inStored.TryGetValue(key, out var stored) || stored != value || inSent?.ContainsKey(key) == true) changes.Add(key, value);
        return changes;
    }

    /// <summary>Returns a decimal number without an exponent, because the back-end reads only digits and a decimal point.</summary>
    public static string Text(float inValue) => inValue.ToString("0.#######", CultureInfo.InvariantCulture);
}
