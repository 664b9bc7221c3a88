using Norvel.Exercises;

namespace Norvel.Templates;

public enum ExpressionPart { Exp1, Operator, Exp2, Result, Unit }

/// <summary>A part of a calculation as its author wrote it, and whether the pupil types it.</summary>
public readonly record struct ExpressionData(string correctValue, bool toggleValue)
{
    public bool IsMissing => string.IsNullOrWhiteSpace(correctValue);
    public bool IsTyped => toggleValue && TypedText.CanBeTyped(correctValue);

    /// <summary>Returns the same sign for all ways to write an operation or a comparison, such as * for x and ×.</summary>
    public static string SignOf(string inText) => TypedText.Plain(inText).Replace(" ", "") switch
    {
        "x" or "X" => "*",
        ":" => "/",
        "=<" => "<=",
        "=>" => ">=",
        "><" => "<>",
        var sign => sign,
    };

    /// <summary>Whether the calculation is true with these numbers, which needn't be the author's.</summary>
    /// <param name="inLanguage">The language in which the chapter is taught.</param>
    public static bool IsTrue(string inFirst, string inSign, string inSecond, string inResult, ContentLanguage inLanguage)
    {
        if (TypedText.Number(inFirst, inLanguage) is not { } first || TypedText.Number(inSecond, inLanguage) is not { } second) return false;
        return SignOf(inSign) switch
        {
            "+" => IsResult(first + second),
            "-" => IsResult(first - second),
            "*" => IsResult(first * second),
            "/" => IsResult(first / second),
            "=" => IsSame(first, second),
            "<>" => !IsSame(first, second),
            "<" => first < second && !IsSame(first, second),
            ">" => first > second && !IsSame(first, second),
            "<=" => first < second || IsSame(first, second),
            ">=" => first > second || IsSame(first, second),
            _ => false,
        };

        bool IsResult(double inValue) => TypedText.Number(inResult, inLanguage) is { } result && IsSame(inValue, result);
    }

    // Compares with a tolerance, because 0.1 + 0.6 isn't exactly 0.7 for a computer.
    static bool IsSame(double inOne, double inOther) => Math.Abs(inOne - inOther) <= 1e-9 * Math.Max(1, Math.Abs(inOther));
}
