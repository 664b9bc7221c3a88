using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;

namespace Norvel.Exercises;

partial class TypedText
{
    /// <summary>Printed characters, and what pupils type for them.</summary>
    static readonly Dictionary<char, string> typedFor = new (string Printed, string Typed)[]
    {
        ("’‘ʼ′´`", "'"), ("“”„«»″", "\""), ("−‐‑–—⁻", "-"), ("٫،", ","), ("؛", ";"), ("؟", "?"), ("٪", "%"),
        ("×⋅·", "*"), ("∕", "/"), ("÷", ":"), ("≤⩽", "<="), ("≥⩾", ">="), ("≠", "<>"),
        ("œ", "oe"), ("Œ", "Oe"), ("æ", "ae"), ("Æ", "Ae"), ("ڨ", "ق"), ("ٱ", "ا"), ("ک", "ك"), ("ی", "ي"),
        // The blank lets pupils type 90 for 90°, while 12°30 doesn't become 1230. The last sign separates thousands in Arabic numbers.
        ("°º٬", " "),
        // The line that stretches Arabic words, and the small alif as in هٰذا, needn't be typed.
        ("ـ\u0670", ""),
    }.SelectMany(static signs => signs.Printed.Select(sign => (sign, signs.Typed))).ToDictionary();

    /// <summary>Returns the text as any keyboard can write it. Fractions are written with a slash.</summary>
    public static string Plain(string inText)
    {
        var result = new StringBuilder(inText.Length);
        // Some fields check each typed character alone, and an emoji consists of two. Normalize fails for half an emoji, so it is replaced here.
        var text = string.Concat(inText.EnumerateRunes());
        foreach (var letter in Power().Replace(Fraction().Replace(text, " ${up}/${low}"), "^"))
        {
            if (typedFor.TryGetValue(letter, out var typed)) result.Append(typed);
            else if (CharUnicodeInfo.GetDecimalDigitValue(letter) is >= 0 and var digit) result.Append(digit);
            // The blank keeps 2½ from becoming 21/2.
            else if (letter is >= '¼' and <= '¾' or >= '⅐' and <= '⅞') result.Append(' ').Append(letter);
            // French keyboards have these letters only as small ones. The accent still counts: "où" isn't "ou".
            else if (letter is >= 'À' and <= 'Ý') result.Append(char.ToLowerInvariant(letter));
            else if (char.GetUnicodeCategory(letter) != UnicodeCategory.Format) result.Append(letter);
        }
        // Replaces other forms of usual characters, as in H₂O, 1ᵉʳ, ½ and …, and joined letters that were copied from documents.
        text = result.ToString().Normalize(NormalizationForm.FormKC).Replace('⁄', '/');
        return string.Join(' ', text.Split(default(char[]), StringSplitOptions.RemoveEmptyEntries));
    }

    // In texts that are read from the right, the denominator comes first, and the blanks on both sides belong to the fraction.
    [GeneratedRegex(@"\\frac ?\{(?<up>[^{}]*)\} ?\{(?<low>[^{}]*)\}| ?\{(?<low>[^{}]*)\} ?\{(?<up>[^{}]*)\} ?\\frac ?|[()](?<up>[0-9]+)/(?<low>[0-9]+)[()]", RegexOptions.ExplicitCapture)]
    private static partial Regex Fraction();

    // 5² becomes 5^2, because 52 is another number. After a letter, as in m², the digit is treated like any other.
    [GeneratedRegex(@"(?<![\p{L}\p{M}⁻⁰¹²³⁴-⁹])(?=[⁻⁰¹²³⁴-⁹])")]
    private static partial Regex Power();
}
