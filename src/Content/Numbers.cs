using System.Globalization;

namespace Norvel.Content;

static class Numbers
{
    static readonly char[] between = [' ', ',', '\t', '\r', '\n'];

    /// <summary>Blanks and commas part them, in lessons as in drawings.</summary>
    /// <returns>Null where anything else stands there.</returns>
    public static double[]? Read(string inText)
    {
        var numbers = new List<double>();
        foreach (var part in inText.Split(between, StringSplitOptions.RemoveEmptyEntries))
        {
            if (!double.TryParse(part, NumberStyles.Float, CultureInfo.InvariantCulture, out var number) || !double.IsFinite(number))
                return null;
            numbers.Add(number);
        }

        return [.. numbers];
    }
}
