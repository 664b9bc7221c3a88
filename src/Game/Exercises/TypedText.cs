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
    static readonly SearchValues<char> vowels = SearchValues.Create("\u064E\u064F\u0650\u0652"), tanween = SearchValues.Create("\u064B\u064C\u064D");

    /// <summary>Parts two numbers for good, whatever they look like together.</summary>
    const char BlankInRow = '\n';

    public static bool FitsKeys(string inAnswer) => !Plain(inAnswer).AsSpan().ContainsAnyExcept(keys);
    public static bool NeedsSigns(string inAnswer) => Plain(inAnswer).AsSpan().ContainsAny(signs);
    /// <summary>Not so a lone °: many keyboards have nothing for it.</summary>
    public static bool CanBeTyped(string inAnswer) => !string.IsNullOrWhiteSpace(Plain(inAnswer));

    /// <summary>Marks count only where both sides have vowels. "2 000" is 2000, and 3,5 is 3.5; what else is written differently is another answer, also 3.50.</summary>
    /// <param name="inLanguage">In which the chapter is taught: in English a comma may part the thousands.</param>
    public static bool IsSame(string inTyped, string inExpected, ContentLanguage inLanguage = ContentLanguage.None)
    {
        if (IsSameList(Plain(inTyped), Plain(inExpected), inLanguage)) return true;
        // "10 000 100 000" may be one number, or two.
        return IsSameLine(false) || IsSameLine(true);

        bool IsSameLine(bool inHasSeveral)
        {
            var (typed, expected) = (Bare(inTyped, inLanguage, inExpected, inHasSeveral), Bare(inExpected, inLanguage, inExpected, inHasSeveral));
            // In 7:30 a stroke would be wrong.
            if (Division().IsMatch(inExpected)) (typed, expected) = (typed.Replace('/', ':'), expected.Replace('/', ':'));
            if (typed.AsSpan().ContainsAny(vowels) && expected.AsSpan().ContainsAny(vowels)) return typed == expected;
            return ArabicText.StripMarks(typed) == ArabicText.StripMarks(expected) && HasNoOtherEnding(typed, expected);
        }
    }

    /// <summary>Whatever stands between the commas may be written as if it stood alone: "8, 9 et 10.5" is "8, 9 et 10,5".</summary>
    static bool IsSameList(string inTyped, string inExpected, ContentLanguage inLanguage)
    {
        var expected = inExpected.Split(", ");
        return expected.Length > 1 && (IsSamePart(inTyped.Split(", ")) || IsSamePart(inTyped.Split(',')));

        bool IsSamePart(string[] inParts) => inParts.Length == expected.Length && inParts.Zip(expected).All(part => IsSame(part.First, part.Second, inLanguage));
    }

    /// <summary>
    /// What counts of an answer: without blanks, but for those that part two words or two numbers, with a point in decimals, and with
    /// the sign of multiplication where an x stands for it. A blank between numbers parts thousands where one to three digits, the
    /// first no 0, stand before groups of exactly three.
    /// </summary>
    /// <param name="inExpected">The right answer, if this is not it: it says whether there are several numbers.</param>
    /// <param name="inHasSeveral">Where another number may begin behind thousands, it does.</param>
    public static string Bare(string inText, ContentLanguage inLanguage = ContentLanguage.None, string? inExpected = null, bool inHasSeveral = false)
    {
        var (text, expected) = (Plain(inText).Trim(), Plain(inExpected ?? inText));
        if (Row().Matches(expected).Any(IsRow)) text = Row().Replace(text, static row => IsRow(row) ? row.Value.Replace(' ', BlankInRow) : row.Value);
        if (inHasSeveral) text = NextThousands().Replace(text, "${number}" + BlankInRow);
        text = Thousands().Replace(text, static number => number.Value.Replace(" ", ""));
        text = Litre().Replace(IdleBlank().Replace(Times().Replace(text, "*"), ""), "L").Replace(BlankInRow, ' ');
        // The commas of "2, 4" stand between numbers, however close to each other a pupil writes them.
        if (NumberList().IsMatch(expected)) return text;
        if (inLanguage == ContentLanguage.English) text = EnglishThousands().Replace(text, static number => number.Value.Replace(",", ""));
        return DecimalComma().Replace(text, ".");
    }

    /// <summary>Whether its blanks part numbers, not thousands: "98 99 100" and "100 200 300" count on, while 123 456 789 is one number.</summary>
    static bool IsRow(Match inRow)
    {
        var numbers = inRow.Value.Split(' ');
        var steps = numbers.Zip(numbers.Skip(1), static (one, next) => int.Parse(next) - int.Parse(one)).ToList();
        var canBeOne = numbers.Skip(1).All(static number => number.Length == 3);
        if (!canBeOne) return steps.TrueForAll(static step => step > 0) || steps.TrueForAll(static step => step < 0);
        // The neighbours of a full hundred, such as "99 101". Any other two may well be one number.
        if (steps is [var only]) return Math.Abs(only) <= 2 && numbers[0][..^2] != numbers[1][..^2];
        return steps[0] != 0 && steps.TrueForAll(step => step == steps[0]) && (Math.Abs(steps[0]) <= 100 || steps[0] % 25 == 0);
    }

    /// <summary>For answers that can't be several numbers: 99 101 is 99101 there.</summary>
    public static string OneNumber(string inText, ContentLanguage inLanguage) => Bare(inText, inLanguage, "");

    /// <summary>The value of a number or fraction, such as 2 1/2.</summary>
    public static double? Number(string inText, ContentLanguage inLanguage)
    {
        if (Value().Match(OneNumber(inText, inLanguage)) is not { Success: true } number) return null;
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

    /// <summary>For crosswords, where É is E. Arabic letters are never the same as others.</summary>
    public static bool IsSameLetter(string inTyped, string inExpected)
    {
        return IsSameWord(Base(inTyped), Base(inExpected));

        static string Base(string inLetter) => inLetter.Normalize(NormalizationForm.FormD) is [< '\u0250' and var letter, ..] ? letter.ToString() : inLetter;
    }

    /// <summary>The text as any keyboard would write it. A fraction is typed with a stroke.</summary>
    public static string Plain(string inText)
    {
        // Unicode's plus that nobody sees.
        const char FractionBegins = '\u2064';
        var result = new StringBuilder(inText.Length);
        foreach (var letter in Power().Replace(Fraction().Replace(inText.Normalize(NormalizationForm.FormC), FractionBegins + "${up}/${low}"), "^"))
            switch (letter)
            {
                case '’' or '‘' or 'ʼ' or '′' or '´' or '`': result.Append('\''); break;
                case '“' or '”' or '„' or '«' or '»' or '″': result.Append('"'); break;
                case '−' or '‐' or '‑' or '–' or '—': result.Append('-'); break;
                case '…': result.Append("..."); break;
                case '٫' or '،': result.Append(','); break;
                case '؛': result.Append(';'); break;
                case '؟': result.Append('?'); break;
                case '٪': result.Append('%'); break;
                // Parts the thousands.
                case '٬': result.Append(' '); break;
                case '×' or '⋅' or '·': result.Append('*'); break;
                case '⁄' or '∕': result.Append('/'); break;
                case '÷': result.Append(':'); break;
                case '≤' or '⩽': result.Append("<="); break;
                case '≥' or '⩾': result.Append(">="); break;
                case '≠': result.Append("<>"); break;
                // Many keyboards have neither: 90° is typed 90, and n° 5 no 5.
                case '°' or 'º': if (result is [.., 'n' or 'N']) result.Append('o'); break;
                // m² may be typed m2 or m^2.
                case '^' when result.Length > 0 && char.IsLetter(result[^1]): break;
                case '⁻': result.Append('-'); break;
                // H₂O
                case '¹' or '²' or '³' or '⁰' or >= '⁴' and <= '⁹' or >= '₀' and <= '₉': result.Append((char)('0' + CharUnicodeInfo.GetDigitValue(letter))); break;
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
        // "Œuf" begins with one capital. The mark of this ending may stand on the letter before it, too. The small alif of هٰذا is no key.
        var text = EndingOnLetter().Replace(SecondCapital().Replace(result.ToString(), "e"), "\u064B$1");
        return IdleAlif().Replace(text, "").Replace('\u0670', '\u064E').Normalize(NormalizationForm.FormC);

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

    [GeneratedRegex(@"(?<![0-9/] ?|[0-9][.,])[1-9][0-9]{0,2}( [1-9][0-9]{0,2})+(?! ?[0-9/]|[.,][0-9])", RegexOptions.ExplicitCapture)]
    private static partial Regex Row();

    [GeneratedRegex(@"(?<number>(?<![0-9])[1-9][0-9]{0,2}( [0-9]{3})+?) (?=[1-9][0-9]{0,2} [0-9]{3}(?![0-9])|(?<= 000 )[1-9])", RegexOptions.ExplicitCapture)]
    private static partial Regex NextThousands();

    // 2 125/1000 is no such number, but 06 12 34 56 78 is written in groups, too.
    [GeneratedRegex(@"(?<![0-9])([1-9][0-9]{0,2}( [0-9]{3})+|0[0-9]( [0-9]{2}){4})(?![0-9]| ?/ ?[0-9]{4})", RegexOptions.ExplicitCapture)]
    private static partial Regex Thousands();

    [GeneratedRegex(@"(?<![0-9.,])[1-9][0-9]{0,2}(,[0-9]{3})+(?!,?[0-9])", RegexOptions.ExplicitCapture)]
    private static partial Regex EnglishThousands();

    // The last letter of an Arabic word may bear a mark.
    [GeneratedRegex(@" (?!(?<=[\p{L}\p{M}] )\p{L}|(?<=[0-9] )[0-9])")]
    private static partial Regex IdleBlank();

    [GeneratedRegex(@"(?<=(?<![0-9.,])[0-9]+),(?=[0-9]+(?![0-9]|[.,][0-9]))")]
    private static partial Regex DecimalComma();

    [GeneratedRegex(@"(?<=[0-9])(?=[^0-9., ])|(?<=[^0-9., ])(?=[0-9])")]
    private static partial Regex BesideNumber();

    [GeneratedRegex(@"[0-9] ?, [0-9]")]
    private static partial Regex NumberList();

    // Without blanks it may be a time. That has two digits behind its colon, and no lone number beside an equals sign.
    [GeneratedRegex(@"÷|[\d)]\s+[:/]\s+[\d(]|\):|:(\(|\d(?!\d)|\d{3})|(?<![\d:])\d+\s*=|=\s*\d+(?![\d:])")]
    private static partial Regex Division();

    // 5² is 5^2, for 52 is another number. In m² the digit is one like any other.
    [GeneratedRegex(@"(?<![\p{L}\p{M}⁻⁰¹²³⁴-⁹])(?=[⁻⁰¹²³⁴-⁹])")]
    private static partial Regex Power();

    [GeneratedRegex(@"[xX](?= ?[0-9(])|(?<=[0-9)] ?)[xX](?! ?\p{L})|^x$")]
    private static partial Regex Times();

    // 2 l is 2 L.
    [GeneratedRegex(@"(?<=(?<![\p{L}\p{M}])[mcdh]?)l(?![\p{L}\p{M}'])")]
    private static partial Regex Litre();

    [GeneratedRegex(@"^-?((?<whole>[0-9]+(\.[0-9]+)?)|((?<whole>[0-9]+) )?(?<up>[0-9]+)/(?<low>[0-9]+))$", RegexOptions.ExplicitCapture)]
    private static partial Regex Value();

    [GeneratedRegex(@"(?<=\b[AO])E(?=\p{Ll})")]
    private static partial Regex SecondCapital();

    [GeneratedRegex("(?<=\u064E\u0651?|ى)\u0670")]
    private static partial Regex IdleAlif();

    [GeneratedRegex("([اى])\u064B")]
    private static partial Regex EndingOnLetter();

    // Texts that are read from the right have the lower number first, and a blank on each side that isn't theirs.
    [GeneratedRegex(@"\\frac ?\{(?<up>[^{}]*)\} ?\{(?<low>[^{}]*)\}| ?\{(?<low>[^{}]*)\} ?\{(?<up>[^{}]*)\} ?\\frac ?|[()](?<up>[0-9]+)/(?<low>[0-9]+)[()]", RegexOptions.ExplicitCapture)]
    private static partial Regex Fraction();
}
