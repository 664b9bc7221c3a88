using System.Buffers;
using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;

namespace Norvel.Exercises;

/// <summary>Compares what pupils type with what authors wrote. What nobody can see, or find on a keyboard, makes no difference.</summary>
public static partial class TypedText
{
    /// <summary>All that the keyboard on the screen has, and the signs for which it comes by itself.</summary>
    static readonly SearchValues<char> keys = SearchValues.Create("0123456789 +-*:/=<>.,"), signs = SearchValues.Create("<>=:*+.,-");
    static readonly SearchValues<char> vowels = SearchValues.Create("\u064E\u064F\u0650\u0652\u0670"), tanween = SearchValues.Create("\u064B\u064C\u064D");

    public static bool FitsKeys(string inAnswer) => !Plain(inAnswer).AsSpan().ContainsAnyExcept(keys);
    public static bool NeedsSigns(string inAnswer) => Plain(inAnswer).AsSpan().ContainsAny(signs);

    /// <summary>Marks count only where both sides have vowels. "2 000" is 2000, and 3,5 is 3.5; what else is written differently is another answer, also 3.50.</summary>
    /// <param name="inLanguage">In which the chapter is taught: in English a comma may part the thousands.</param>
    public static bool IsSame(string inTyped, string inExpected, ContentLanguage inLanguage = ContentLanguage.None)
    {
        // "2, 4" are two numbers, however close to each other a pupil writes them.
        var hasList = NumberList().IsMatch(Plain(inExpected));
        var (typed, expected) = (Bare(inTyped, inLanguage, hasList), Bare(inExpected, inLanguage, hasList));
        if (typed.AsSpan().ContainsAny(vowels) && expected.AsSpan().ContainsAny(vowels)) return typed == expected;
        return ArabicText.StripMarks(typed) == ArabicText.StripMarks(expected) && HasNoOtherEnding(typed, expected);
    }

    /// <summary>
    /// What counts of an answer: without blanks, but for those that part two words or two numbers, with a point in decimals, and with
    /// the sign of multiplication where an x stands for it.
    /// </summary>
    /// <param name="inHasList">Its commas stand between numbers, not in them.</param>
    public static string Bare(string inText, ContentLanguage inLanguage = ContentLanguage.None, bool inHasList = false)
    {
        var text = Thousands().Replace(Plain(inText).Trim(), static number => number.Value.Replace(" ", ""));
        text = Times().Replace(IdleBlank().Replace(text, ""), "*");
        if (inHasList) return text;
        if (inLanguage == ContentLanguage.English) text = EnglishThousands().Replace(text, static number => number.Value.Replace(",", ""));
        return DecimalComma().Replace(text, ".");
    }

    /// <summary>The value of a number or fraction, such as 2 1/2.</summary>
    public static double? Number(string inText, ContentLanguage inLanguage)
    {
        if (Value().Match(Bare(inText, inLanguage)) is not { Success: true } number) return null;
        double Part(string inName, double inElse) => number.Groups[inName] is { Success: true } part ? double.Parse(part.ValueSpan, CultureInfo.InvariantCulture) : inElse;
        var value = Part("whole", 0) + Part("up", 0) / Part("low", 1);
        return !double.IsFinite(value) ? null : number.Value[0] == '-' ? -value : value;
    }

    /// <summary>An ending may be left out, but not be another one.</summary>
    static bool HasNoOtherEnding(string inTyped, string inExpected) =>
        !inExpected.AsSpan().ContainsAny(tanween) || inTyped.All(letter => !tanween.Contains(letter) || inExpected.Contains(letter));

    /// <summary>For words in a sentence, where capitals say nothing.</summary>
    public static bool IsSameWord(string inTyped, string inExpected, ContentLanguage inLanguage = ContentLanguage.None) =>
        IsSame(inTyped.ToLowerInvariant(), inExpected.ToLowerInvariant(), inLanguage);

    /// <summary>The text as any keyboard would write it. A fraction is typed with a stroke.</summary>
    public static string Plain(string inText)
    {
        // Unicode's plus that nobody sees.
        const char FractionBegins = '\u2064';
        var result = new StringBuilder(inText.Length);
        foreach (var letter in Fraction().Replace(inText.Normalize(NormalizationForm.FormC), FractionBegins + "${up}/${low}"))
            switch (letter)
            {
                case '’' or '‘' or 'ʼ': result.Append('\''); break;
                case '“' or '”' or '„' or '«' or '»': result.Append('"'); break;
                case '−' or '‐' or '‑' or '–' or '—': result.Append('-'); break;
                case '…': result.Append("..."); break;
                case '٫' or '،': result.Append(','); break;
                case '٪': result.Append('%'); break;
                // Parts the thousands.
                case '٬': result.Append(' '); break;
                case '×': result.Append('*'); break;
                case '÷': result.Append(':'); break;
                case '≤' or '⩽': result.Append("<="); break;
                case '≥' or '⩾': result.Append(">="); break;
                case '≠': result.Append("<>"); break;
                // Looks like the sign of a degree: nº 5.
                case 'º': result.Append('°'); break;
                // Of a unit, such as m². Behind a number it is a power.
                case '¹' or '²' or '³' when result.Length > 0 && char.IsLetter(result[^1]):
                // H₂O
                case >= '₀' and <= '₉': result.Append((char)('0' + CharUnicodeInfo.GetDigitValue(letter))); break;
                case 'œ': result.Append("oe"); break;
                case 'Œ': result.Append("OE"); break;
                case 'æ': result.Append("ae"); break;
                case 'Æ': result.Append("AE"); break;
                // French keyboards have these as small letters only. Their accent counts: "où" isn't "ou".
                case >= 'À' and <= 'Ý': result.Append(char.ToLowerInvariant(letter)); break;
                // Letters and marks of names and verses that no keyboard has.
                case 'ڨ': result.Append('ق'); break;
                case 'ٱ': result.Append('ا'); break;
                case '\u06E1': result.Append('\u0652'); break;
                // Lengthens the line between two Arabic letters.
                case 'ـ': break;
                case FractionBegins: BeginFraction(); break;
                case var _ when char.IsWhiteSpace(letter): if (result.Length == 0 || result[^1] != ' ') result.Append(' '); break;
                case var _ when char.GetUnicodeCategory(letter) == UnicodeCategory.Format: break;
                case var _ when char.GetUnicodeCategory(letter) == UnicodeCategory.OtherNumber && letter.ToString().Normalize(NormalizationForm.FormKC).Split('\u2044') is [var up, var low]:
                    BeginFraction();
                    result.Append(up).Append('/').Append(low);
                    break;
                case var _ when CharUnicodeInfo.GetDecimalDigitValue(letter) is >= 0 and var digit: result.Append((char)('0' + digit)); break;
                // Raised letters, such as 1ᵉʳ, and the joined or shaped ones that are copied out of documents.
                case >= '\uFB00' and <= '\uFEFC':
                case var _ when char.GetUnicodeCategory(letter) == UnicodeCategory.ModifierLetter: result.Append(letter.ToString().Normalize(NormalizationForm.FormKC)); break;
                default: result.Append(letter); break;
            }
        // "Œuf" begins with one capital. The mark of this ending may stand on the letter before it, too.
        return EndingOnLetter().Replace(SecondCapital().Replace(result.ToString(), "e"), "\u064B$1");

        // 2½ is not 21/2.
        void BeginFraction()
        {
            if (result.Length > 0 && char.IsAsciiDigit(result[^1])) result.Append(' ');
        }
    }

    /// <summary>Signs of arithmetic as they are written by hand. Words keep their hyphens.</summary>
    public static string Drawn(string inText) => inText.Any(char.IsLetter) ? inText : inText.Replace('*', '×').Replace('-', '−');

    public const string Digits = "1234567890";

    /// <summary>How many letters somebody needs who leaves blanks around numbers and signs.</summary>
    public static int LongestLength(string inAnswer)
    {
        var plain = Plain(inAnswer);
        return plain.Length + BesideNumber().Count(plain);
    }

    public static string Sample(IReadOnlyCollection<string> inAnswers, bool inFromRight) =>
        Sample(inAnswers, inAnswers.Any(static answer => answer.Any(char.IsNumber)) ? Digits : inFromRight ? "أبجدهوزحطيكلمن" : "abcdefghijklmnopqrstuvwxyz");

    /// <summary>Something to type for show that is no answer, not even on the way to its end.</summary>
    /// <returns>Empty when there is nothing of that sort.</returns>
    public static string Sample(IReadOnlyCollection<string> inAnswers, string inLetters)
    {
        const int Length = 4;
        for (var start = 0; start + Length <= inLetters.Length; start++)
        {
            var sample = inLetters.Substring(start, Length);
            if (inAnswers.All(answer => answer.Trim().Length > 0 && !sample.Contains(Bare(answer), StringComparison.OrdinalIgnoreCase))) return sample;
        }
        return "";
    }

    // 2 125/1000 is no such number.
    [GeneratedRegex(@"(?<![0-9])[1-9][0-9]{0,2}( [0-9]{3})+(?![0-9]| ?/ ?[0-9]{4})", RegexOptions.ExplicitCapture)]
    private static partial Regex Thousands();

    [GeneratedRegex(@"(?<![0-9.,])[1-9][0-9]{0,2}(,[0-9]{3})+(?!,?[0-9])", RegexOptions.ExplicitCapture)]
    private static partial Regex EnglishThousands();

    // The last letter of an Arabic word may bear a mark.
    [GeneratedRegex(@" (?!(?<=[\p{L}\p{M}] )\p{L}|(?<=[0-9] )[0-9])")]
    private static partial Regex IdleBlank();

    [GeneratedRegex(@"(?<=(?<![0-9.,])[0-9]+),(?=[0-9]+(?![0-9]|[.,][0-9]))")]
    private static partial Regex DecimalComma();

    [GeneratedRegex(@"(?<=[0-9])(?=[^0-9., /])|(?<=[^0-9., /])(?=[0-9])")]
    private static partial Regex BesideNumber();

    [GeneratedRegex(@"[0-9] ?, [0-9]")]
    private static partial Regex NumberList();

    [GeneratedRegex(@"(?<=[0-9)])[xX](?=[0-9(])|^x$")]
    private static partial Regex Times();

    [GeneratedRegex(@"^-?((?<whole>[0-9]+(\.[0-9]+)?)|((?<whole>[0-9]+) )?(?<up>[0-9]+)/(?<low>[0-9]+))$", RegexOptions.ExplicitCapture)]
    private static partial Regex Value();

    [GeneratedRegex(@"(?<=\b[AO])E(?=\p{Ll})")]
    private static partial Regex SecondCapital();

    [GeneratedRegex("([اى])\u064B")]
    private static partial Regex EndingOnLetter();

    // Texts that are read from the right have the lower number first, and a blank on each side that isn't theirs.
    [GeneratedRegex(@"\\frac ?\{(?<up>[^{}]*)\} ?\{(?<low>[^{}]*)\}| ?\{(?<low>[^{}]*)\} ?\{(?<up>[^{}]*)\} ?\\frac ?|[()](?<up>[0-9]+)/(?<low>[0-9]+)[()]", RegexOptions.ExplicitCapture)]
    private static partial Regex Fraction();
}
