using System.Text.RegularExpressions;

namespace Norvel.Data;

/// <summary>Converts fractions typed as "(1/2)" to the commands that the renderer of school mathematics draws.</summary>
public static partial class FractionText
{
    [GeneratedRegex(@"\( ?[0-9]+ ?/ ?[0-9]+ ?\)|\\frac")]
    private static partial Regex Fraction();

    public static bool IsIn(string? inText) => inText != null && Fraction().IsMatch(inText);

    public static string ConvertFractions(string inText, LayoutType inLayout)
    {
        while (inText.Contains('(') && inText.Contains(')'))
        {
            var piece = GetStringBetween(inText);
            if (!piece.Contains('/') || piece[1..^1].Split('/') is not [var above, var below, ..]) break;
            (above, below) = (above.Trim(' '), below.Trim(' '));
            // When reading from the right, the lower number comes first and the command last.
            var fraction = inLayout == LayoutType.LTR ? $"\\frac {{{above}}} {{{below}}}" : $" {{{below}}} {{{above}}} \\frac ";
            inText = inText.Replace(piece, fraction);
            DataLog.Debug("//Fix. New Fraction: " + fraction);
        }
        return inText;
    }

    /// <summary>
    /// Returns the bracketed part that ends first, with its brackets, or an empty text if <paramref name="inText"/> contains no slash.
    /// If no bracket closes, or none was opened before the first that closes, returns the first two characters.
    /// </summary>
    public static string GetStringBetween(string inText)
    {
        if (!inText.Contains('/')) return "";
        var end = inText.IndexOf(')');
        var start = end < 0 ? -1 : inText.LastIndexOf('(', end);
        var piece = start < 0 ? inText[..Math.Min(2, inText.Length)] : inText[start..(end + 1)];
        DataLog.Debug("//Fix. " + piece);
        return piece;
    }
}
