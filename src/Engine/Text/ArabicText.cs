using System.Text;

namespace Norvel.Engine;

/// <summary>What the program asks of Arabic texts as strings. They always stay in logical order.</summary>
public static class ArabicText
{
    /// <summary>Marks without a width. At the beginning of a text they say from which side it is read.</summary>
    public const char FromLeft = '\u200E', FromRight = '\u200F';

    /// <summary>Marks without a width around a text within another one, such as a quotation: it reads as it does alone.</summary>
    public const char ApartFromLeft = '\u2066', ApartFromRight = '\u2067', EndApart = '\u2069';

    public static bool HasArabic(string? inText)
    {
        foreach (var letter in inText ?? "")
            if (IsArabicLetter(letter)) return true;
        return false;
    }

    /// <summary>The text without what says from which side it is read.</summary>
    public static string WithoutSide(string inText) => inText.TrimStart(FromLeft).TrimStart(FromRight);

    public static bool HasMarks(string? inText)
    {
        foreach (var letter in inText ?? "")
            if (IsMark(letter)) return true;
        return false;
    }

    /// <summary>The text without vowel marks, tanween, shadda, sukun and small signs.</summary>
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
