using System.Globalization;
using System.Text.RegularExpressions;

namespace Norvel.Engine;

/// <summary>
/// Finds the places at which a line may end, with Unicode's rules (Annex 14), which the comments name. In addition, lines don't end at the
/// spaces of <see cref="FirmBlanks"/>, before a short ending, as in "aide-la" and "km/h", or after a sign that begins a word.
/// </summary>
public static partial class LineBreaks
{
    /// <summary>Unicode's classes of characters, as far as the rules treat them differently in our languages.</summary>
    enum Kind : byte { Letter, Number, Blank, Gap, Firm, Mark, Open, Close, Quote, End, Comma, Stroke, Hyphen, Dash, Dots, Unit, Picture }

    /// <summary>Returns for each character whether a line may begin with it.</summary>
    /// <param name="inParagraph">A paragraph in which <see cref="FirmBlanks"/> has replaced spaces.</param>
    internal static bool[] In(string inParagraph)
    {
        var result = new bool[inParagraph.Length];
        var before = Kind.Blank;
        bool isAfterBlank = true, beginsWord = true;
        for (var i = 0; i < inParagraph.Length; i++)
        {
            var kind = KindOf(inParagraph, i);
            // LB9 and LB10: a mark belongs to the character before it. After a blank, it counts as a letter.
            if (kind == Kind.Mark && !isAfterBlank) continue;
            if (kind == Kind.Mark) kind = Kind.Letter;
            if (kind == Kind.Blank)
            {
                isAfterBlank = true;
                continue;
            }
            if (isAfterBlank) result[i] = i > 0 && MayBreakAtBlank(before, kind, i + 1 < inParagraph.Length && !IsBlank(inParagraph[i + 1]));
            else result[i] = MayBreak(before, kind) && !(beginsWord && before is Kind.Hyphen or Kind.Stroke or Kind.Dash or Kind.Dots) && !IsBeforeEnding(inParagraph, i);
            beginsWord = isAfterBlank || beginsWord && before is Kind.Open or Kind.Quote;
            (before, isAfterBlank) = (kind, false);
        }
        return result;
    }

    // LB7 to LB18
    static bool MayBreakAtBlank(Kind inBefore, Kind inNext, bool inBeginsWord) => inNext switch
    {
        Kind.Close or Kind.End or Kind.Comma => false,
        Kind.Stroke => inBeginsWord,
        _ => inBefore != Kind.Open,
    };

    static bool MayBreak(Kind inBefore, Kind inNext) => (inBefore, inNext) switch
    {
        // LB7 and LB8
        (_, Kind.Gap) => false,
        (Kind.Gap, _) => true,
        // LB11 to LB14, LB19, LB21 and LB22
        (Kind.Firm or Kind.Open or Kind.Quote, _) => false,
        (_, Kind.Firm or Kind.Close or Kind.End or Kind.Comma or Kind.Stroke or Kind.Quote or Kind.Hyphen or Kind.Dash or Kind.Dots) => false,
        // LB23 to LB30
        (Kind.Letter or Kind.Number or Kind.Unit or Kind.Close, Kind.Letter or Kind.Number or Kind.Unit) => false,
        (Kind.Letter or Kind.Number or Kind.Unit, Kind.Open) => false,
        (Kind.Comma, Kind.Letter or Kind.Number) => false,
        (Kind.Hyphen or Kind.Stroke, Kind.Number) => false,
        _ => true,
    };

    internal static bool IsBlank(char inLetter) => inLetter is ' ' or '\t' || char.GetUnicodeCategory(inLetter) == UnicodeCategory.SpaceSeparator && !IsFirm(inLetter);

    // LB11 and LB12: a line never ends beside these characters.
    static bool IsFirm(char inLetter) => inLetter is '\u00A0' or '\u2007' or '\u202F' or '\u2011' or '\u2060' or '\uFEFF';

    static Kind KindOf(string inText, int inPlace)
    {
        var letter = inText[inPlace];
        if (IsBlank(letter)) return Kind.Blank;
        if (IsFirm(letter)) return Kind.Firm;
        switch (letter)
        {
            case '\u200B': return Kind.Gap;
            case '!' or '?' or '؟' or '؛' or '۔': return Kind.End;
            case ',' or '.' or ':' or ';' or '،': return Kind.Comma;
            case '/': return Kind.Stroke;
            case '-' or '\u2010': return Kind.Hyphen;
            case '\u00AD' or '|': return Kind.Dash;
            case '…' or '‥': return Kind.Dots;
            case '"' or '\'': return Kind.Quote;
            case '¿' or '¡': return Kind.Open;
            case '٫' or '٬': return Kind.Number;
            case '%' or '‰' or '٪' or '°' or '+' or '±' or '−' or '′' or '″': return Kind.Unit;
            // Chinese, Japanese and Korean
            case >= '\u2E80' and <= '\uA4CF' or >= '\uAC00' and <= '\uD7A3' or >= '\uF900' and <= '\uFAFF' when char.IsLetter(letter): return Kind.Picture;
        }
        return CharUnicodeInfo.GetUnicodeCategory(inText, inPlace) switch
        {
            // A surrogate is the second half of a character.
            UnicodeCategory.NonSpacingMark or UnicodeCategory.EnclosingMark or UnicodeCategory.SpacingCombiningMark
                or UnicodeCategory.Format or UnicodeCategory.Control or UnicodeCategory.Surrogate => Kind.Mark,
            UnicodeCategory.DecimalDigitNumber => Kind.Number,
            UnicodeCategory.OpenPunctuation => Kind.Open,
            UnicodeCategory.ClosePunctuation => Kind.Close,
            UnicodeCategory.InitialQuotePunctuation or UnicodeCategory.FinalQuotePunctuation => Kind.Quote,
            UnicodeCategory.DashPunctuation => Kind.Dash,
            UnicodeCategory.CurrencySymbol => Kind.Unit,
            UnicodeCategory.OtherSymbol when letter >= '\u2600' => Kind.Picture,
            _ => Kind.Letter,
        };
    }

    // Counts the letters to the end of the whole word: seven after the first hyphen of "soixante-dix-sept", but three after that of "a-t-il".
    static bool IsBeforeEnding(string inText, int inStart)
    {
        if (inStart < 2 || inText[inStart - 1] is not ('-' or '/') || !char.IsLetter(inText[inStart - 2])) return false;
        var letters = 0;
        for (var i = inStart; i < inText.Length && letters < 4 && (char.IsLetter(inText[i]) || inText[i] == '-'); i++) letters += inText[i] == '-' ? 0 : 1;
        return letters is > 0 and < 4;
    }

    /// <summary>
    /// Replaces spaces by non-breaking ones: before ? ! : ; % and inside « », where French has
    /// them, between the thousands of a number, before its unit, and between a digit and × or ÷.
    /// </summary>
    public static string FirmBlanks(string inText)
    {
        char[]? letters = null;
        for (var i = inText.IndexOf(' ', Math.Min(1, inText.Length)); i > 0 && i + 1 < inText.Length; i = inText.IndexOf(' ', i + 1))
            if (inText[i - 1] == '«' || inText[i + 1] is '?' or '!' or ':' or ';' or '%' or '٪' or '»' || PartsThousands(inText, i) || IsBeforeUnit(inText, i) || IsInProduct(inText, i))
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

    static bool PartsThousands(string inText, int inBlank)
    {
        if (!char.IsDigit(inText[inBlank - 1])) return false;
        var digits = 0;
        while (inBlank + 1 + digits < inText.Length && char.IsDigit(inText[inBlank + 1 + digits])) digits++;
        return digits == 3;
    }

    static bool IsBeforeUnit(string inText, int inBlank) => char.IsDigit(inText[inBlank - 1]) && Unit().IsMatch(inText, inBlank + 1);

    // A line may end before the second sign of a longer product, and before each later one. Otherwise its letters would shrink, or a number would be cut in two.
    static bool IsInProduct(string inText, int inBlank) => inText[inBlank - 1] is '×' or '÷' ? char.IsDigit(inText[inBlank + 1])
        : inText[inBlank + 1] is '×' or '÷' && char.IsDigit(inText[inBlank - 1]) && inText.AsSpan(0, inBlank).TrimEnd(" 0123456789٠١٢٣٤٥٦٧٨٩.,٫٬") is not [.., '×' or '÷'];

    // The Arabic units are those of length, weight, volume, time, temperature and money.
    [GeneratedRegex($@"\G(?:{SetApart.Unit}|(?:°?[كسمد]?م|[كم]?غ|كلغ|[كم]?ل|[دسث])(?![{SetApart.Arabic}]))")]
    private static partial Regex Unit();
}
