using System.Globalization;
using Norvel.Exercises;

namespace Norvel.Templates;

public enum ExpressionPart { Exp1, Operator, Exp2, Result, Unit }

/// <summary>One part of a sum, as its author wrote it, and whether the pupil types it.</summary>
public readonly record struct ExpressionData(string correctValue, bool toggleValue)
{
    public bool IsMissing => string.IsNullOrWhiteSpace(correctValue);

    /// <summary>Blanks say nothing, and a comma is as good as a point.</summary>
    public static string RemoveSpaces(string inText) => TypedText.Plain(inText).Replace(" ", "").Replace(',', '.');

    /// <summary>The many ways to write times and divided by.</summary>
    public static string SignOf(string inText) => RemoveSpaces(inText) switch { "x" or "X" => "*", ":" or "÷" => "/", var sign => sign };

    public static double? Number(string inText) =>
        double.TryParse(RemoveSpaces(inText), NumberStyles.Float, CultureInfo.InvariantCulture, out var number) ? number : null;

    /// <summary>Whether two other numbers give the same result.</summary>
    public static bool IsTrue(string inFirst, string inSign, string inSecond, string inResult)
    {
        if (SignOf(inSign) is not ("+" or "-" or "*" or "/")) return true;
        if (Number(inFirst) is not { } first || Number(inSecond) is not { } second || Number(inResult) is not { } result) return false;
        var given = SignOf(inSign) switch { "+" => first + second, "-" => first - second, "*" => first * second, _ => first / second };
        // 0.1 + 0.6 is not quite 0.7 to a computer.
        return Math.Abs(given - result) <= 1e-9 * Math.Max(1, Math.Abs(result));
    }
}
