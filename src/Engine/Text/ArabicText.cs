using System.Text;

namespace Norvel.Engine;

/// <summary>Functions for Arabic texts, which are always stored in logical order.</summary>
public static class ArabicText
{
    /// <summary>Invisible marks. At the beginning of a text they set the direction in which it is read.</summary>
    public const char FromLeft = '\u200E', FromRight = '\u200F';

    /// <summary>Invisible marks around a text within another one, such as a quotation. The inner text is then laid out as if it stood alone.</summary>
    public const char ApartFromLeft = '\u2066', ApartFromRight = '\u2067', EndApart = '\u2069';

    public static bool HasArabic(string? inText)
    {
        foreach (var letter in inText ?? "")
            if (IsArabicLetter(letter)) return true;
        return false;
    }

    /// <summary>Removes the marks that set the reading direction from the beginning of a text.</summary>
    public static string WithoutSide(string inText) => inText.TrimStart(FromLeft).TrimStart(FromRight);

    public static bool HasMarks(string? inText)
    {
        foreach (var letter in inText ?? "")
            if (IsMark(letter)) return true;
        return false;
    }

    /// <summary>Removes vowel marks, tanween, shadda, sukun and small signs.</summary>
    public static string StripMarks(string inText)
    {
        if (!HasMarks(inText)) return inText;
        var result = new StringBuilder(inText.Length);
        foreach (var letter in inText)
            if (!IsMark(letter)) result.Append(letter);
        return result.ToString();
    }

    internal static bool IsMark(char inLetter) =>
        inLetter is >= '\u0610' and <= '\u061A' or >= '\u064B' and <= '\u065F' or '\u0670'
            or >= '\u06D6' and <= '\u06DC' or >= '\u06DF' and <= '\u06E4' or '\u06E7' or '\u06E8' or >= '\u06EA' and <= '\u06ED';

    internal static bool IsArabicLetter(char inLetter) =>
        (inLetter is >= '\u0620' and <= '\u06FF' or >= '\u0750' and <= '\u077F' or >= '\uFB50' and <= '\uFDFF' or >= '\uFE70' and <= '\uFEFC')
        && char.IsLetter(inLetter);
}
