using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;

namespace Norvel.Exercises;

partial class TypedText
{
    /// <summary>What is printed, and what is typed for it.</summary>
    static readonly Dictionary<char, string> typedFor = new (string Printed, string Typed)[]
    {
        ("’‘ʼ′´`", "'"), ("“”„«»″", "\""), ("−‐‑–—⁻", "-"), ("٫،", ","), ("؛", ";"), ("؟", "?"), ("٪", "%"),
        ("×⋅·", "*"), ("∕", "/"), ("÷", ":"), ("≤⩽", "<="), ("≥⩾", ">="), ("≠", "<>"),
        ("œ", "oe"), ("Œ", "Oe"), ("æ", "ae"), ("Æ", "Ae"), ("ڨ", "ق"), ("ٱ", "ا"), ("ک", "ك"), ("ی", "ي"),
        // 90° is typed 90, but 12°30 isn't 1230. The next one parts Arabic thousands.
        ("°º٬", " "),
        // The line between two Arabic letters, and the small alif of هٰذا.
        ("ـ\u0670", ""),
    }.SelectMany(static signs => signs.Printed.Select(sign => (sign, signs.Typed))).ToDictionary();

    /// <summary>The text as any keyboard would write it. A fraction is typed with a stroke.</summary>
    public static string Plain(string inText)
    {
        var result = new StringBuilder(inText.Length);
        // A field asks for each character alone, and half an emoji can't be normalized.
        var text = string.Concat(inText.EnumerateRunes());
        foreach (var letter in Power().Replace(Fraction().Replace(text, " ${up}/${low}"), "^"))
        {
            if (typedFor.TryGetValue(letter, out var typed)) result.Append(typed);
            else if (CharUnicodeInfo.GetDecimalDigitValue(letter) is >= 0 and var digit) result.Append(digit);
            // 2½ is not 21/2.
            else if (letter is >= '¼' and <= '¾' or >= '⅐' and <= '⅞') result.Append(' ').Append(letter);
            // French keyboards have these as small letters only. Their accent counts: "où" isn't "ou".
            else if (letter is >= 'À' and <= 'Ý') result.Append(char.ToLowerInvariant(letter));
            else if (char.GetUnicodeCategory(letter) != UnicodeCategory.Format) result.Append(letter);
        }
        // What is only another shape of usual signs: H₂O, 1ᵉʳ, ½, …, and the joined letters that are copied out of documents.
        text = result.ToString().Normalize(NormalizationForm.FormKC).Replace('⁄', '/');
        return string.Join(' ', text.Split(default(char[]), StringSplitOptions.RemoveEmptyEntries));
    }

    // Texts that are read from the right have the lower number first, and a blank on each side that isn't theirs.
    [GeneratedRegex(@"\\frac ?\{(?<up>[^{}]*)\} ?\{(?<low>[^{}]*)\}| ?\{(?<low>[^{}]*)\} ?\{(?<up>[^{}]*)\} ?\\frac ?|[()](?<up>[0-9]+)/(?<low>[0-9]+)[()]", RegexOptions.ExplicitCapture)]
    private static partial Regex Fraction();

    // 5² is 5^2, for 52 is another number. In m² the digit is one like any other.
    [GeneratedRegex(@"(?<![\p{L}\p{M}⁻⁰¹²³⁴-⁹])(?=[⁻⁰¹²³⁴-⁹])")]
    private static partial Regex Power();
}
