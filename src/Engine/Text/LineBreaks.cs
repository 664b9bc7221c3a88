namespace Norvel.Engine;

/// <summary>Where a line must not end, although there is a blank, a hyphen or a stroke.</summary>
public static class LineBreaks
{
    /// <summary>Drawn as a stroke, but doesn't end a line.</summary>
    internal const char FirmStroke = '\u2215';

    /// <summary>The hyphen or stroke before a short ending stays with its word, too, as in "aide-la" and "km/h".</summary>
    internal static string KeepTogether(string inParagraph)
    {
        var paragraph = FirmBlanks(inParagraph);
        char[]? letters = null;
        for (var i = paragraph.AsSpan().IndexOfAny('-', '/'); i >= 0 && i + 1 < paragraph.Length; i = paragraph.IndexOfAny(['-', '/'], i + 1))
            if (i > 0 && char.IsLetter(paragraph[i - 1]) && EndsSoon(paragraph, i + 1)) (letters ??= paragraph.ToCharArray())[i] = paragraph[i] == '-' ? Fonts.FirmHyphen : FirmStroke;
        return letters == null ? paragraph : new string(letters);
    }

    /// <summary>French puts blanks before ? ! : ; % and inside « », and between the thousands of a number: those become firm ones.</summary>
    public static string FirmBlanks(string inText)
    {
        char[]? letters = null;
        for (var i = inText.IndexOf(' ', Math.Min(1, inText.Length)); i > 0 && i + 1 < inText.Length; i = inText.IndexOf(' ', i + 1))
            if (inText[i - 1] == '«' || inText[i + 1] is '?' or '!' or ':' or ';' or '%' or '»' || PartsThousands(inText, i))
                (letters ??= inText.ToCharArray())[i] = '\u00A0';
        return letters == null ? inText : new string(letters);
    }

    static bool EndsSoon(string inText, int inStart)
    {
        var end = inStart;
        while (end < inText.Length && char.IsLetter(inText[end])) end++;
        return end - inStart is > 0 and < 4;
    }

    static bool PartsThousands(string inText, int inBlank)
    {
        if (!char.IsAsciiDigit(inText[inBlank - 1])) return false;
        var digits = 0;
        while (inBlank + 1 + digits < inText.Length && char.IsAsciiDigit(inText[inBlank + 1 + digits])) digits++;
        return digits == 3;
    }
}
