using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;

namespace Norvel.Exercises;

partial class TypedText
{
    /// <summary>The text as any keyboard would write it. A fraction is typed with a stroke.</summary>
    public static string Plain(string inText)
    {
        // Unicode's plus that nobody sees.
        const char FractionBegins = '\u2064';
        var result = new StringBuilder(inText.Length);
        // A field asks for each character alone, and half an emoji can't be normalized.
        var text = string.Concat(inText.EnumerateRunes()).Normalize(NormalizationForm.FormC);
        foreach (var letter in Power().Replace(Fraction().Replace(text, FractionBegins + "${up}/${low}"), "^"))
            switch (letter)
            {
                case '’' or '‘' or 'ʼ' or '′' or '´' or '`': result.Append('\''); break;
                case '“' or '”' or '„' or '«' or '»' or '″': result.Append('"'); break;
                case '−' or '‐' or '‑' or '–' or '—' or '⁻': result.Append('-'); break;
                case '٫' or '،': result.Append(','); break;
                case '؛': result.Append(';'); break;
                case '؟': result.Append('?'); break;
                case '٪': result.Append('%'); break;
                // Parts the thousands.
                case '٬': result.Append(' '); break;
                case '×' or '⋅' or '·': result.Append('*'); break;
                case '∕': result.Append('/'); break;
                case '÷': result.Append(':'); break;
                case '≤' or '⩽': result.Append("<="); break;
                case '≥' or '⩾': result.Append(">="); break;
                case '≠': result.Append("<>"); break;
                // Many keyboards have neither: 90° is typed 90, 12°30 isn't 1230, and n° 5 is no 5.
                case '°' or 'º': if (result.Length > 0 && result[^1] != ' ') result.Append(result[^1] is 'n' or 'N' ? 'o' : ' '); break;
                // m² may be typed m2 or m^2.
                case '^' when result.Length > 0 && char.IsLetter(result[^1]): break;
                case 'œ': result.Append("oe"); break;
                case 'Œ': result.Append("OE"); break;
                case 'æ': result.Append("ae"); break;
                case 'Æ': result.Append("AE"); break;
                // French keyboards have these as small letters only. Their accent counts: "où" isn't "ou".
                case >= 'À' and <= 'Ý': result.Append(char.ToLowerInvariant(letter)); break;
                // Letters and marks of names and verses that no keyboard has.
                case 'ڨ': result.Append('ق'); break;
                case 'ٱ': result.Append('ا'); break;
                case 'ک': result.Append('ك'); break;
                case 'ی': result.Append('ي'); break;
                case '\u06E1': result.Append('\u0652'); break;
                // Lengthens the line between two Arabic letters.
                case 'ـ': break;
                // 2½ is not 21/2.
                case FractionBegins or '¼' or '½' or '¾' or >= '⅐' and <= '⅞':
                    if (result.Length > 0 && char.IsNumber(result[^1])) result.Append(' ');
                    if (letter != FractionBegins) result.Append(letter);
                    break;
                case var _ when char.IsWhiteSpace(letter): if (result.Length == 0 || result[^1] != ' ') result.Append(' '); break;
                case var _ when char.GetUnicodeCategory(letter) == UnicodeCategory.Format: break;
                case var _ when CharUnicodeInfo.GetDecimalDigitValue(letter) is >= 0 and var digit: result.Append((char)('0' + digit)); break;
                default: result.Append(letter); break;
            }
        // What is only another shape of usual signs: H₂O, 1ᵉʳ, ½, …, and the joined letters that are copied out of documents.
        text = result.ToString().Normalize(NormalizationForm.FormKC).Replace('⁄', '/');
        // "Œuf" begins with one capital. The mark of this ending may stand on the letter before it, too. The small alif of هٰذا is no key.
        text = EndingOnLetter().Replace(SecondCapital().Replace(text, "e"), "\u064B$1");
        return IdleAlif().Replace(text, "").Replace('\u0670', '\u064E').Normalize(NormalizationForm.FormC);
    }

    // Texts that are read from the right have the lower number first, and a blank on each side that isn't theirs.
    [GeneratedRegex(@"\\frac ?\{(?<up>[^{}]*)\} ?\{(?<low>[^{}]*)\}| ?\{(?<low>[^{}]*)\} ?\{(?<up>[^{}]*)\} ?\\frac ?|[()](?<up>[0-9]+)/(?<low>[0-9]+)[()]", RegexOptions.ExplicitCapture)]
    private static partial Regex Fraction();

    // 5² is 5^2, for 52 is another number. In m² the digit is one like any other.
    [GeneratedRegex(@"(?<![\p{L}\p{M}⁻⁰¹²³⁴-⁹])(?=[⁻⁰¹²³⁴-⁹])")]
    private static partial Regex Power();

    [GeneratedRegex(@"(?<=\b[AO])E(?=\p{Ll})")]
    private static partial Regex SecondCapital();

    [GeneratedRegex("(?<=\u064E\u0651?|ى)\u0670")]
    private static partial Regex IdleAlif();

    [GeneratedRegex("([اى])\u064B")]
    private static partial Regex EndingOnLetter();
}
