using System.Buffers;
using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;
using Norvel.Templates;
using Norvel.Ui.Keyboard;

namespace Norvel.Exercises;

/// <summary>Compares what pupils type with what authors wrote. Differences that pupils can't see or can't type don't count.</summary>
public static partial class TypedText
{
    /// <summary>keys: all characters of the screen keyboard. signs: those for which it opens by itself.</summary>
    static readonly SearchValues<char> keys = SearchValues.Create("0123456789 +-*:/=<>.,"), signs = SearchValues.Create("<>=:*+.,-");
    static readonly SearchValues<char> vowels = SearchValues.Create("\u064B\u064C\u064D\u064E\u064F\u0650\u0652");

    /// <summary>Many keyboards lack this sign, so pupils may type its name instead.</summary>
    const char Euro = '€';

    public static bool FitsKeys(string inAnswer) => !Plain(inAnswer).AsSpan().ContainsAnyExcept(keys);
    public static bool NeedsSigns(string inAnswer) => Plain(inAnswer).AsSpan().ContainsAny(signs);
    /// <summary>Whether the answer contains anything that every keyboard can write. A single ° doesn't.</summary>
    public static bool CanBeTyped(string inAnswer) => !string.IsNullOrWhiteSpace(ArabicText.StripMarks(Plain(inAnswer)));

    /// <summary>Whether the text contains anything visible. A copied Arabic text may consist only of invisible direction marks.</summary>
    public static bool CanBeSeen(string inText) => inText.Any(static sign => !char.IsWhiteSpace(sign) && char.GetUnicodeCategory(sign) != UnicodeCategory.Format);

    /// <summary>Whether a single key writes the letter, as a square of a crossword requires. Œ doesn't fit, because it is typed as O and E.</summary>
    public static bool FitsSquare(char inLetter) => char.IsLetterOrDigit(inLetter) && Plain(inLetter.ToString()).Length == 1;

    /// <summary>Returns the script of the letters in a text; null if it contains none, or letters of both scripts.</summary>
    public static Script? ScriptOf(string inText)
    {
        var letters = Plain(inText).Where(char.IsLetter).ToList();
        var arabic = letters.Count(static letter => ArabicText.HasArabic(letter.ToString()));
        return letters.Count == 0 || arabic > 0 && arabic < letters.Count ? null : arabic > 0 ? Script.Arabic : Script.Latin;
    }

    /// <summary>
    /// Compares whole answers as they are written, not by their value. "2 000" equals 2000, and 3,5 equals 3.5, but 3.50 is wrong for 3.5.
    /// </summary>
    /// <param name="inLanguage">The language in which the chapter is taught. In English, a comma may separate thousands.</param>
    public static bool IsSame(string inTyped, string inExpected, ContentLanguage inLanguage = ContentLanguage.None)
    {
        if (inExpected.Contains(Euro)) inTyped = Euros().Replace(inTyped, Euro.ToString());
        return HasSameLetters(Bare(inTyped, inLanguage), Bare(inExpected, inLanguage))
            || Plain(inExpected).Contains(", ") && HasSameLetters(List(inTyped), List(inExpected));

        // "2, 4, 6" may also be typed as 2,4,6.
        static string List(string inText) => Bare(Plain(inText).Replace(", ", ","));
    }

    /// <summary>Like <see cref="IsSame"/>, but the sign of a currency before the number, as in £10, may be left out.</summary>
    public static bool IsSameResult(string inTyped, string inExpected, ContentLanguage inLanguage = ContentLanguage.None) =>
        IsSame(inTyped, inExpected, inLanguage) || IsSame(inTyped, WithoutCurrency(inExpected), inLanguage);

    public static string WithoutCurrency(string inResult) => Currency().Replace(inResult, "");

    /// <summary>Compares letter by letter. An Arabic vowel mark counts only if both texts have one on that letter.</summary>
    static bool HasSameLetters(string inTyped, string inExpected)
    {
        var (typed, expected) = (Letters.Of(inTyped).ToList(), Letters.Of(inExpected).ToList());
        return typed.Count == expected.Count && typed.Zip(expected).All(static pair => pair.First == pair.Second
            || ArabicText.StripMarks(pair.First) == ArabicText.StripMarks(pair.Second) && !(HasVowel(pair.First) && HasVowel(pair.Second)));

        static bool HasVowel(string inLetter) => inLetter.AsSpan().ContainsAny(vowels);
    }

    /// <summary>Compares words in a sentence, where capitals and punctuation after the last word don't count.</summary>
    public static bool IsSameWord(string inTyped, string inExpected, ContentLanguage inLanguage = ContentLanguage.None) =>
        IsSame(LastSigns().Replace(inTyped, "").ToLowerInvariant(), LastSigns().Replace(inExpected, "").ToLowerInvariant(), inLanguage);

    /// <summary>
    /// Compares letters of a crossword, where É equals E. If a square stands for two letters, such as Œ, either of them is right. Accents are ignored
    /// only on Latin letters.
    /// </summary>
    public static bool IsSameLetter(string inTyped, string inExpected)
    {
        var (typed, expected) = (Base(inTyped), Base(inExpected));
        return IsSameWord(typed, expected) || Plain(expected) is [_, _] two && two.Any(letter => IsSameWord(typed, letter.ToString()));

        static string Base(string inLetter) => inLetter.Normalize(NormalizationForm.FormD) is [< '\u0250' and var letter, ..] ? letter.ToString() : inLetter;
    }

    /// <summary>
    /// Reduces an answer to what counts. Blanks remain only between two words or two numbers, decimals get a point, and an x that means
    /// multiplication becomes an asterisk.
    /// </summary>
    public static string Bare(string inText, ContentLanguage inLanguage = ContentLanguage.None)
    {
        var text = Litre().Replace(Times().Replace(Plain(inText), "*"), "L");
        if (inLanguage == ContentLanguage.English) text = EnglishThousands().Replace(text, static number => number.Value.Replace(",", ""));
        text = Groups().Replace(text, static number => number.Value.Replace(" ", ""));
        return IdleBlank().Replace(DecimalComma().Replace(text, "."), "").Replace(':', '/');
    }

    /// <summary>Returns the value of a number or fraction, such as 2 1/2; null for any other text.</summary>
    public static double? Number(string inText, ContentLanguage inLanguage)
    {
        if (Value().Match(Bare(inText, inLanguage)) is not { Success: true } number) return null;
        double Part(string inName, double inElse) => number.Groups[inName] is { Success: true } part ? double.Parse(part.ValueSpan, CultureInfo.InvariantCulture) : inElse;
        var value = Part("whole", 0) + Part("up", 0) / Part("low", 1);
        return !double.IsFinite(value) ? null : number.Value[0] == '-' ? -value : value;
    }

    /// <summary>
    /// Returns a calculation with the signs that people write by hand, such as ×. Texts with letters stay unchanged, because they may contain
    /// hyphens.
    /// </summary>
    public static string Drawn(string inText) => inText.Any(char.IsLetter) ? inText : inText.Replace('*', '×').Replace('-', '−');

    public const string Digits = "1234567890";

    /// <summary>Returns how many characters pupils need if they type blanks around numbers and signs.</summary>
    public static int LongestLength(string inAnswer)
    {
        var plain = Plain(inAnswer);
        return plain.Length + BesideNumber().Count(plain) + (plain.Contains(Euro) ? "euros".Length : 0);
    }

    public static string Sample(IReadOnlyCollection<string> inAnswers) =>
        Sample(inAnswers, inAnswers.Any(static answer => answer.Any(char.IsNumber)) ? Digits : inAnswers.Any(ArabicText.HasArabic) ? "أبجدهوزحطيكلمن" : "abcdefghijklmnopqrstuvwxyz");

    /// <summary>Returns a sample text that a tutorial types letter by letter. No part of it is a right answer.</summary>
    /// <returns>Empty if there is no such text.</returns>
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

    [GeneratedRegex(@"^[£$€]\s*(?=[\d\s.,٫٬]+$)")]
    private static partial Regex Currency();

    [GeneratedRegex(@"(?<=[\p{L}\p{M}\p{N}]\s*)[.,;:!?…،؛؟]+\s*$")]
    private static partial Regex LastSigns();

    // Finds numbers whose digits are grouped by blanks: thousands, and telephone numbers such as 06 12 34 56 78 and +216 71 234 567.
    [GeneratedRegex(@"(?<![0-9])([1-9][0-9]{0,2}( [0-9]{3})+|[+0][0-9]+( [0-9]+)+)(?![0-9])", RegexOptions.ExplicitCapture)]
    private static partial Regex Groups();

    [GeneratedRegex(@"(?<![0-9.,])[1-9][0-9]{0,2}(,[0-9]{3})+(?!,?[0-9])", RegexOptions.ExplicitCapture)]
    private static partial Regex EnglishThousands();

    // Finds blanks that separate neither two words nor two numbers. \p{M} is needed because the last letter of an Arabic word may have a mark.
    [GeneratedRegex(@" (?!(?<=[\p{L}\p{M}] )\p{L}|(?<=[0-9] )[0-9])")]
    private static partial Regex IdleBlank();

    [GeneratedRegex(@"(?<=(?<![0-9.,])[0-9]+),(?=[0-9]+(?![0-9]|[.,][0-9]))")]
    private static partial Regex DecimalComma();

    [GeneratedRegex(@"(?<=[0-9])(?=[^0-9., ])|(?<=[^0-9., ])(?=[0-9])")]
    private static partial Regex BesideNumber();

    [GeneratedRegex(@"[xX](?= ?[0-9(])|(?<=[0-9)] ?)[xX](?! ?\p{L})|^x$")]
    private static partial Regex Times();

    // The sign for litre may be a small or a capital letter: 2 l equals 2 L.
    [GeneratedRegex(@"(?<=(?<![\p{L}\p{M}])[mcdh]?)l(?![\p{L}\p{M}'])")]
    private static partial Regex Litre();

    [GeneratedRegex(@"^-?((?<whole>[0-9]+(\.[0-9]+)?)|((?<whole>[0-9]+) )?(?<up>[0-9]+)/(?<low>[0-9]+))$", RegexOptions.ExplicitCapture)]
    private static partial Regex Value();
}
