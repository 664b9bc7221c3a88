using System.Buffers;
using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;
using Norvel.Templates;

namespace Norvel.Exercises;

/// <summary>Compares what pupils type with what authors wrote. What nobody can see, or find on a keyboard, makes no difference.</summary>
public static partial class TypedText
{
    /// <summary>All that the keyboard on the screen has, and the signs for which it comes by itself.</summary>
    static readonly SearchValues<char> keys = SearchValues.Create("0123456789 +-*:/=<>.,"), signs = SearchValues.Create("<>=:*+.,-");
    static readonly SearchValues<char> vowels = SearchValues.Create("\u064B\u064C\u064D\u064E\u064F\u0650\u0652");

    /// <summary>Many keyboards don't have it: its name is as good.</summary>
    const char Euro = '€';

    public static bool FitsKeys(string inAnswer) => !Plain(inAnswer).AsSpan().ContainsAnyExcept(keys);
    public static bool NeedsSigns(string inAnswer) => Plain(inAnswer).AsSpan().ContainsAny(signs);
    /// <summary>Not so a lone °: many keyboards have nothing for it.</summary>
    public static bool CanBeTyped(string inAnswer) => !string.IsNullOrWhiteSpace(ArabicText.StripMarks(Plain(inAnswer)));

    /// <summary>Arabic texts bring signs of direction along when they are copied: alone, they are nothing.</summary>
    public static bool CanBeSeen(string inText) => inText.Any(static sign => !char.IsWhiteSpace(sign) && char.GetUnicodeCategory(sign) != UnicodeCategory.Format);

    /// <summary>Whether one key writes it, as a square of a crossword needs: Œ is typed as O and E.</summary>
    public static bool FitsSquare(char inLetter) => char.IsLetterOrDigit(inLetter) && Plain(inLetter.ToString()).Length == 1;

    /// <summary>"2 000" is 2000, and 3,5 is 3.5; what else is written differently is another answer, also 3.50.</summary>
    /// <param name="inLanguage">In which the chapter is taught: in English a comma may part the thousands.</param>
    public static bool IsSame(string inTyped, string inExpected, ContentLanguage inLanguage = ContentLanguage.None)
    {
        if (inExpected.Contains(Euro)) inTyped = Euros().Replace(inTyped, Euro.ToString());
        return HasSameLetters(Bare(inTyped, inLanguage), Bare(inExpected, inLanguage))
            || Plain(inExpected).Contains(", ") && HasSameLetters(List(inTyped), List(inExpected));

        // "2, 4, 6" may be typed 2,4,6.
        static string List(string inText) => Bare(Plain(inText).Replace(", ", ","));
    }

    /// <summary>An Arabic mark counts only where both sides have a vowel on that letter.</summary>
    static bool HasSameLetters(string inTyped, string inExpected)
    {
        var (typed, expected) = (Letters.Of(inTyped).ToList(), Letters.Of(inExpected).ToList());
        return typed.Count == expected.Count && typed.Zip(expected).All(static pair => pair.First == pair.Second
            || ArabicText.StripMarks(pair.First) == ArabicText.StripMarks(pair.Second) && !(HasVowel(pair.First) && HasVowel(pair.Second)));

        static bool HasVowel(string inLetter) => inLetter.AsSpan().ContainsAny(vowels);
    }

    /// <summary>For words in a sentence, where capitals and a sign behind the last word say nothing.</summary>
    public static bool IsSameWord(string inTyped, string inExpected, ContentLanguage inLanguage = ContentLanguage.None) =>
        IsSame(LastSigns().Replace(inTyped, "").ToLowerInvariant(), LastSigns().Replace(inExpected, "").ToLowerInvariant(), inLanguage);

    /// <summary>For crosswords, where É is E. Of two letters in one square, such as Œ, either counts. Arabic letters are never the same as others.</summary>
    public static bool IsSameLetter(string inTyped, string inExpected)
    {
        var (typed, expected) = (Base(inTyped), Base(inExpected));
        return IsSameWord(typed, expected) || Plain(expected) is [_, _] two && two.Any(letter => IsSameWord(typed, letter.ToString()));

        static string Base(string inLetter) => inLetter.Normalize(NormalizationForm.FormD) is [< '\u0250' and var letter, ..] ? letter.ToString() : inLetter;
    }

    /// <summary>
    /// What counts of an answer: without blanks, but for those that part two words or two numbers, with a point in decimals, and with
    /// the sign of multiplication where an x stands for it.
    /// </summary>
    public static string Bare(string inText, ContentLanguage inLanguage = ContentLanguage.None)
    {
        var text = Litre().Replace(Times().Replace(Plain(inText), "*"), "L");
        if (inLanguage == ContentLanguage.English) text = EnglishThousands().Replace(text, static number => number.Value.Replace(",", ""));
        text = Groups().Replace(text, static number => number.Value.Replace(" ", ""));
        return IdleBlank().Replace(DecimalComma().Replace(text, "."), "").Replace(':', '/');
    }

    /// <summary>The value of a number or fraction, such as 2 1/2.</summary>
    public static double? Number(string inText, ContentLanguage inLanguage)
    {
        if (Value().Match(Bare(inText, inLanguage)) is not { Success: true } number) return null;
        double Part(string inName, double inElse) => number.Groups[inName] is { Success: true } part ? double.Parse(part.ValueSpan, CultureInfo.InvariantCulture) : inElse;
        var value = Part("whole", 0) + Part("up", 0) / Part("low", 1);
        return !double.IsFinite(value) ? null : number.Value[0] == '-' ? -value : value;
    }

    /// <summary>Signs of arithmetic as they are written by hand. Words keep their hyphens.</summary>
    public static string Drawn(string inText) => inText.Any(char.IsLetter) ? inText : inText.Replace('*', '×').Replace('-', '−');

    public const string Digits = "1234567890";

    /// <summary>How many letters somebody needs who leaves blanks around numbers and signs.</summary>
    public static int LongestLength(string inAnswer)
    {
        var plain = Plain(inAnswer);
        return plain.Length + BesideNumber().Count(plain) + (plain.Contains(Euro) ? "euros".Length : 0);
    }

    public static string Sample(IReadOnlyCollection<string> inAnswers) =>
        Sample(inAnswers, inAnswers.Any(static answer => answer.Any(char.IsNumber)) ? Digits : inAnswers.Any(ArabicText.HasArabic) ? "أبجدهوزحطيكلمن" : "abcdefghijklmnopqrstuvwxyz");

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

    [GeneratedRegex(@"(?<!\p{L})(euros?|eur|أورو|يورو)(?!\p{L})", RegexOptions.IgnoreCase | RegexOptions.ExplicitCapture)]
    private static partial Regex Euros();

    [GeneratedRegex(@"(?<=[\p{L}\p{M}\p{N}]\s*)[.,;:!?…،؛؟]+\s*$")]
    private static partial Regex LastSigns();

    // Of thousands, and of telephone numbers: 06 12 34 56 78 and +216 71 234 567.
    [GeneratedRegex(@"(?<![0-9])([1-9][0-9]{0,2}( [0-9]{3})+|[+0][0-9]+( [0-9]+)+)(?![0-9])", RegexOptions.ExplicitCapture)]
    private static partial Regex Groups();

    [GeneratedRegex(@"(?<![0-9.,])[1-9][0-9]{0,2}(,[0-9]{3})+(?!,?[0-9])", RegexOptions.ExplicitCapture)]
    private static partial Regex EnglishThousands();

    // The last letter of an Arabic word may bear a mark.
    [GeneratedRegex(@" (?!(?<=[\p{L}\p{M}] )\p{L}|(?<=[0-9] )[0-9])")]
    private static partial Regex IdleBlank();

    [GeneratedRegex(@"(?<=(?<![0-9.,])[0-9]+),(?=[0-9]+(?![0-9]|[.,][0-9]))")]
    private static partial Regex DecimalComma();

    [GeneratedRegex(@"(?<=[0-9])(?=[^0-9., ])|(?<=[^0-9., ])(?=[0-9])")]
    private static partial Regex BesideNumber();

    [GeneratedRegex(@"[xX](?= ?[0-9(])|(?<=[0-9)] ?)[xX](?! ?\p{L})|^x$")]
    private static partial Regex Times();

    // 2 l is 2 L.
    [GeneratedRegex(@"(?<=(?<![\p{L}\p{M}])[mcdh]?)l(?![\p{L}\p{M}'])")]
    private static partial Regex Litre();

    [GeneratedRegex(@"^-?((?<whole>[0-9]+(\.[0-9]+)?)|((?<whole>[0-9]+) )?(?<up>[0-9]+)/(?<low>[0-9]+))$", RegexOptions.ExplicitCapture)]
    private static partial Regex Value();
}
