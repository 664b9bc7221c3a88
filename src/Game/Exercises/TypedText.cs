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

    /// <summary>Many keyboards don't have it: its name is as good.</summary>
    const char Euro = '€';

    /// <summary>Stands for a blank behind which another number begins, whatever both look like together.</summary>
    const char NextNumber = '\n';

    public static bool FitsKeys(string inAnswer) => !Plain(inAnswer).AsSpan().ContainsAnyExcept(keys);
    public static bool NeedsSigns(string inAnswer) => Plain(inAnswer).AsSpan().ContainsAny(signs);
    /// <summary>Not so a lone °: many keyboards have nothing for it.</summary>
    public static bool CanBeTyped(string inAnswer) => !string.IsNullOrWhiteSpace(ArabicText.StripMarks(Plain(inAnswer)));

    /// <summary>Arabic texts bring signs of direction along when they are copied: alone, they are nothing.</summary>
    public static bool CanBeSeen(string inText) => inText.Any(static sign => !char.IsWhiteSpace(sign) && char.GetUnicodeCategory(sign) != UnicodeCategory.Format);

    /// <summary>Whether one key writes it, as a square of a crossword needs: Œ is typed as O and E.</summary>
    public static bool FitsSquare(char inLetter) => char.IsLetterOrDigit(inLetter) && Plain(inLetter.ToString()).Length == 1;

    /// <summary>Marks count only where both sides have vowels. "2 000" is 2000, and 3,5 is 3.5; what else is written differently is another answer, also 3.50.</summary>
    /// <param name="inLanguage">In which the chapter is taught: in English a comma may part the thousands.</param>
    public static bool IsSame(string inTyped, string inExpected, ContentLanguage inLanguage = ContentLanguage.None)
    {
        if (inExpected.Contains(Euro)) inTyped = Euros().Replace(inTyped, Euro.ToString());
        var (typed, expected) = (Plain(inTyped).Trim(), Plain(inExpected).Trim());
        // Two marks and a blank for each letter are as much as can be too many. A whole page that somebody pastes needs no closer look.
        if (typed.Length > 4 * expected.Length) return false;
        var isQuotient = Quotient().IsMatch(inExpected);
        expected = Row().Replace(expected, static row => IsRow(row) ? row.Value.Replace(' ', NextNumber) : row.Value);
        // "10 000 100 000" may be one number, or two. A phone number has the groups that its author knows, or none.
        return IsSameList(typed, expected) || IsSameList(typed, NumberBeforeNext().Replace(expected, "${number}" + NextNumber))
            || IsSameList(typed, Phone().Replace(expected, static phone => CountsOn(phone) ? phone.Value : phone.Value.Replace(" ", "")));

        // Whatever stands between commas, or between numbers in a row, is compared as if it stood alone.
        bool IsSameList(string inText, string inList)
        {
            if (ListSign().Match(inList) is not { Success: true } end) return IsSamePart(inText, inList);
            var sign = end.Value[0] == NextNumber ? ' ' : ',';
            for (var i = inText.IndexOf(sign); i >= 0; i = inText.IndexOf(sign, i + 1))
                if (IsSamePart(inText[..i], inList[..end.Index]) && IsSameList(inText[(i + 1)..], inList[(end.Index + end.Length)..])) return true;
            return false;
        }

        bool IsSamePart(string inText, string inPart)
        {
            var (text, part) = (Bare(inText, inLanguage), Bare(inPart, inLanguage));
            if (isQuotient) (text, part) = (text.Replace('/', ':'), part.Replace('/', ':'));
            if (text.AsSpan().ContainsAny(vowels) && part.AsSpan().ContainsAny(vowels)) return text == part;
            return ArabicText.StripMarks(text) == ArabicText.StripMarks(part) && HasNoOtherEnding(text, part);
        }
    }

    /// <summary>An ending may be left out, but not be another one.</summary>
    static bool HasNoOtherEnding(string inTyped, string inExpected) =>
        !inExpected.AsSpan().ContainsAny(tanween) || inTyped.All(letter => !tanween.Contains(letter) || inExpected.Contains(letter));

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

    /// <summary>Whether these are several numbers, each as far from the one before: "011 012 013".</summary>
    static bool CountsOn(Match inGroups)
    {
        var numbers = inGroups.Value.Split(' ');
        return numbers.Length > 2 && numbers.Zip(numbers.Skip(1), static (one, next) => int.Parse(next) - int.Parse(one)).Distinct().Count() == 1;
    }

    /// <summary>For words in a sentence, where capitals say nothing.</summary>
    public static bool IsSameWord(string inTyped, string inExpected, ContentLanguage inLanguage = ContentLanguage.None) =>
        IsSame(inTyped.ToLowerInvariant(), inExpected.ToLowerInvariant(), inLanguage);

    /// <summary>For crosswords, where É is E. Of two letters in one square, such as Œ, either counts. Arabic letters are never the same as others.</summary>
    public static bool IsSameLetter(string inTyped, string inExpected)
    {
        var (typed, expected) = (Base(inTyped), Base(inExpected));
        return IsSameWord(typed, expected) || Plain(expected) is [_, _] two && two.Any(letter => IsSameWord(typed, letter.ToString()));

        static string Base(string inLetter) => inLetter.Normalize(NormalizationForm.FormD) is [< '\u0250' and var letter, ..] ? letter.ToString() : inLetter;
    }

    /// <summary>
    /// What counts of an answer: without blanks, but for those that part two words or two numbers, with a point in decimals, and with
    /// the sign of multiplication where an x stands for it. A blank between numbers parts thousands where one to three digits, the
    /// first no 0, stand before groups of exactly three.
    /// </summary>
    public static string Bare(string inText, ContentLanguage inLanguage = ContentLanguage.None)
    {
        var text = Thousands().Replace(Plain(inText).Trim(), static number => number.Value.Replace(" ", ""));
        text = Litre().Replace(IdleBlank().Replace(Times().Replace(text, "*"), ""), "L");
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

    /// <summary>Signs of arithmetic as they are written by hand. Words keep their hyphens.</summary>
    public static string Drawn(string inText) => inText.Any(char.IsLetter) ? inText : inText.Replace('*', '×').Replace('-', '−');

    public const string Digits = "1234567890";

    /// <summary>How many letters somebody needs who leaves blanks around numbers and signs.</summary>
    public static int LongestLength(string inAnswer)
    {
        var plain = Plain(inAnswer);
        return plain.Length + BesideNumber().Count(plain) + (plain.Contains(Euro) ? "euros".Length : 0);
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

    // Not behind the plus that begins a phone number.
    [GeneratedRegex(@"(?<![0-9/] ?|[0-9][.,]|(?<![0-9])\+(?=( ?[0-9]){8}))[1-9][0-9]{0,2}( [1-9][0-9]{0,2})+(?! ?[0-9/]|[.,][0-9])", RegexOptions.ExplicitCapture)]
    private static partial Regex Row();

    // Behind "12 500" another one with thousands, behind 000 whatever is no 0, and any two of which one is written like 1000 or 1,000.
    [GeneratedRegex(@"(?<number>(?<![0-9])[1-9][0-9]{0,2}( [0-9]{3})+?) (?=[1-9][0-9]{0,2} [0-9]{3}(?![0-9])|(?<= 000 )[1-9])|(?<=[0-9,][0-9]{3}) (?=[0-9])|(?<=[0-9]) (?=[0-9]{4}|[0-9]+,[0-9]{3})", RegexOptions.ExplicitCapture)]
    private static partial Regex NumberBeforeNext();

    [GeneratedRegex(@"(?<!\p{L})(euros?|eur|أورو|يورو)(?!\p{L})", RegexOptions.IgnoreCase | RegexOptions.ExplicitCapture)]
    private static partial Regex Euros();

    [GeneratedRegex(@", |\n")]
    private static partial Regex ListSign();

    // 2 125/1000 is no such number, but 06 12 34 56 78 and +216 71 234 567 are written in groups, too.
    [GeneratedRegex(@"(?<![0-9])([1-9][0-9]{0,2}( [0-9]{3})+|0[0-9]( [0-9]{2}){4}|\+(?=( ?[0-9]){8})[1-9][0-9]{0,2}( [0-9]+)+)(?![0-9]| ?/ ?[0-9]{4})", RegexOptions.ExplicitCapture)]
    private static partial Regex Thousands();

    // Nine to eleven digits, the first a 0 that no other number has.
    [GeneratedRegex(@"(?<![0-9/] ?|[0-9][.,])0(?=[1-9]( ?[0-9]){7,9}(?! ?[0-9/]|[.,][0-9]))[0-9]{1,4}( [0-9]{2,7})+", RegexOptions.ExplicitCapture)]
    private static partial Regex Phone();

    [GeneratedRegex(@"(?<![0-9.,])[1-9][0-9]{0,2}(,[0-9]{3})+(?!,?[0-9])", RegexOptions.ExplicitCapture)]
    private static partial Regex EnglishThousands();

    // The last letter of an Arabic word may bear a mark.
    [GeneratedRegex(@" (?!(?<=[\p{L}\p{M}] )\p{L}|(?<=[0-9] )[0-9])")]
    private static partial Regex IdleBlank();

    [GeneratedRegex(@"(?<=(?<![0-9.,])[0-9]+),(?=[0-9]+(?![0-9]|[.,][0-9]))")]
    private static partial Regex DecimalComma();

    [GeneratedRegex(@"(?<=[0-9])(?=[^0-9., ])|(?<=[^0-9., ])(?=[0-9])")]
    private static partial Regex BesideNumber();

    // A stroke is as good as ÷. Without blanks a colon may part hours and minutes: these have two digits, and no lone number beside an equals sign.
    [GeneratedRegex(@"÷|[\d)]\s+[:/]\s+[\d(]|\):|:(\(|\d(?!\d)|\d{3})|(?<![\d:])\d+\s*=|=\s*\d+(?![\d:])")]
    private static partial Regex Quotient();

    [GeneratedRegex(@"[xX](?= ?[0-9(])|(?<=[0-9)] ?)[xX](?! ?\p{L})|^x$")]
    private static partial Regex Times();

    // 2 l is 2 L.
    [GeneratedRegex(@"(?<=(?<![\p{L}\p{M}])[mcdh]?)l(?![\p{L}\p{M}'])")]
    private static partial Regex Litre();

    [GeneratedRegex(@"^-?((?<whole>[0-9]+(\.[0-9]+)?)|((?<whole>[0-9]+) )?(?<up>[0-9]+)/(?<low>[0-9]+))$", RegexOptions.ExplicitCapture)]
    private static partial Regex Value();
}
