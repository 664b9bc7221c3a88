using System.Globalization;
using System.Text.RegularExpressions;

namespace Norvel.Engine;

/// <summary>Keeps lines from being broken at certain spaces, hyphens and slashes.</summary>
public static partial class LineBreaks
{
    /// <summary>Drawn as a slash, but no line is broken at it.</summary>
    internal const char FirmStroke = '\u2215';

    /// <summary>
    /// Replaces the spaces, hyphens and slashes at which no line may be broken: those of
    /// <see cref="FirmBlanks"/>, and a hyphen or slash before a short ending, as in "aide-la" and "km/h".
    /// </summary>
    internal static string KeepTogether(string inParagraph)
    {
        var paragraph = FirmBlanks(inParagraph);
        char[]? letters = null;
        for (var i = paragraph.AsSpan().IndexOfAny('-', '/'); i >= 0 && i + 1 < paragraph.Length; i = paragraph.IndexOfAny(['-', '/'], i + 1))
            if (i > 0 && char.IsLetter(paragraph[i - 1]) && EndsSoon(paragraph, i + 1)) (letters ??= paragraph.ToCharArray())[i] = paragraph[i] == '-' ? Fonts.FirmHyphen : FirmStroke;
        return letters == null ? paragraph : new string(letters);
    }

    /// <summary>
    /// Replaces spaces by non-breaking ones: before ? ! : ; % and inside « », where French has
    /// them, between the thousands of a number, and before its unit.
    /// </summary>
    public static string FirmBlanks(string inText)
    {
        char[]? letters = null;
        for (var i = inText.IndexOf(' ', Math.Min(1, inText.Length)); i > 0 && i + 1 < inText.Length; i = inText.IndexOf(' ', i + 1))
            if (inText[i - 1] == '«' || inText[i + 1] is '?' or '!' or ':' or ';' or '%' or '٪' or '»' || PartsThousands(inText, i) || IsBeforeUnit(inText, i))
                (letters ??= inText.ToCharArray())[i] = '\u00A0';
        return letters == null ? inText : new string(letters);
    }

    /// <summary>Returns whether two pieces of a text must stand in the same line, by rules like those of <see cref="FirmBlanks"/>.</summary>
    /// <param name="inBefore">Empty for a gap. Before a unit, a gap counts as a number.</param>
    public static bool BelongTogether(string inBefore, string inNext) =>
        (inBefore.Length == 0 || char.IsDigit(inBefore[^1])) && Unit().IsMatch(inNext)
        || inBefore.Length > 0 && char.GetUnicodeCategory(inBefore[^1]) is UnicodeCategory.OpenPunctuation or UnicodeCategory.InitialQuotePunctuation
        || inNext.TrimStart(ArabicText.FromLeft, ArabicText.FromRight) is [var first, ..]
        && (".,;:!?…%٪؟،؛".Contains(first) || char.GetUnicodeCategory(first) is UnicodeCategory.ClosePunctuation or UnicodeCategory.FinalQuotePunctuation);

    // Counts the letters to the end of the whole word: seven after the first hyphen of "soixante-dix-sept", but three after that of "a-t-il".
    static bool EndsSoon(string inText, int inStart)
    {
        var letters = 0;
        for (var i = inStart; i < inText.Length && (char.IsLetter(inText[i]) || inText[i] == '-'); i++) letters += inText[i] == '-' ? 0 : 1;
        return letters is > 0 and < 4;
    }

    static bool PartsThousands(string inText, int inBlank)
    {
        if (!char.IsDigit(inText[inBlank - 1])) return false;
        var digits = 0;
        while (inBlank + 1 + digits < inText.Length && char.IsDigit(inText[inBlank + 1 + digits])) digits++;
        return digits == 3;
    }

    static bool IsBeforeUnit(string inText, int inBlank) => char.IsDigit(inText[inBlank - 1]) && Unit().IsMatch(inText, inBlank + 1);

    // The Arabic units are those of length, weight, volume, time, temperature and money.
    [GeneratedRegex($@"\G(?:{SetApart.Unit}|(?:°?[كسمد]?م|[كم]?غ|كلغ|[كم]?ل|[دسث])(?![{SetApart.Arabic}]))")]
    private static partial Regex Unit();
}
