/*
 * Tests, converts, cuts and filters texts, and returns new strings because strings can't change.
 * Methods whose receiver may be null give a fixed answer for it, while the others need a text. The
 * tests that ignore case share one comparison, the methods that extract or remove letters and
 * numbers go through Keep, and each address test has its own generated regex. Only AnimateText
 * depends on the running game, whose tweens it uses.
 */
using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using System.Security.Cryptography;
using System.Text.RegularExpressions;

namespace Norvel.Presentation.Extensions;

/// <summary>Small tests and operations for texts. Some of them accept null.</summary>
public static partial class StringExtensions
{
    const string Letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz", Digits = "0123456789";

    /// <summary>
    /// Ordinal comparison gives the same result in every culture, whatever language the device is
    /// set to.
    /// </summary>
    const StringComparison IgnoreCase = StringComparison.OrdinalIgnoreCase;

    public static bool IsNullOrEmpty([NotNullWhen(false)] this string? inText) => string.IsNullOrEmpty(inText);

    /// <summary>
    /// The default is returned for null, for text that isn't a whole number and for overflow.
    /// Spaces around the number and a leading sign are accepted: " -7 " gives -7, but "1.5" and
    /// "3000000000" give the default.
    /// </summary>
    public static int ToInt(this string? inText, int inDefault = 0) =>
        int.TryParse(inText, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) ? number : inDefault;

    /// <summary>
    /// Draws each character from a cryptographic random source, out of 52 letters or, with digits,
    /// 62 characters. A negative length throws.
    /// </summary>
    public static string GenerateString(int inLength, bool inIncludeDigits = false) =>
        RandomNumberGenerator.GetString(inIncludeDigits ? Letters + Digits : Letters, inLength);

    /// <summary>Two spaces in a row create an empty part between them.</summary>
    public static List<string> SplitWhitespace(this string inText) => [.. inText.Split(' ', '\t', '\n', '\r')];

    /// <summary>Returns the text with one space between two words, and none at its ends.</summary>
    public static string WithSingleBlanks(this string inText) => string.Join(' ', inText.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries));

    /// <summary>
    /// The second text is a set of characters, not a phrase: "a-b" tested with "_-" is true because
    /// one of them occurs.
    /// </summary>
    public static bool HasSpecialChar(this string inText, string inCharacters) => inText.AsSpan().IndexOfAny(inCharacters) >= 0;
    /// <summary>Returns -1 when the text is null or empty.</summary>
    public static int CountOf(this string? inText, char inCharacter) => inText.IsNullOrEmpty() ? -1 : inText.AsSpan().Count(inCharacter);
    /// <summary>
    /// Counts only the plain space, not tabs or line breaks, and gives 0 for an empty text, where
    /// CountOf gives -1.
    /// </summary>
    public static int SpaceCount(this string inText) => inText.AsSpan().Count(' ');

    /// <summary>
    /// An empty prefix gives false here, although string.StartsWith would accept it.
    /// ContainsIgnoreCase treats an empty part the same way.
    /// </summary>
    public static bool StartsWithIgnoreCase(this string? inText, string? inPrefix) => !inText.IsNullOrEmpty() && !inPrefix.IsNullOrEmpty() && inText.StartsWith(inPrefix, IgnoreCase);
    public static bool ContainsIgnoreCase(this string? inText, string? inPart) => !inText.IsNullOrEmpty() && !inPart.IsNullOrEmpty() && inText.Contains(inPart, IgnoreCase);
    /// <summary>
    /// Null and an empty text count as equal.
    /// </summary>
    public static bool EqualsIgnoreCase(this string? inText, string? inOther) => string.Equals(inText ?? "", inOther ?? "", IgnoreCase);

    /// <summary>
    /// Compares by the rules of the current culture, so results can differ between devices; pass a
    /// comparison to the other overload to avoid that. Without parts, the result is false.
    /// </summary>
    public static bool ContainsAny(this string inText, params IEnumerable<string> inParts) => inText.ContainsAny(StringComparison.CurrentCulture, inParts);
    public static bool ContainsAny(this string inText, StringComparison inComparison, params IEnumerable<string> inParts) => inParts.Any(part => inText.Contains(part, inComparison));

    public static bool IsValidEmailFormat(this string inText) => Address().IsMatch(inText);
    /// <summary>Unlike <see cref="IsValidEmailFormat"/>, accepts only letters, digits, underscores, dots and hyphens around the @.</summary>
    public static bool IsEmailAddress(this string inText) => PlainAddress().IsMatch(inText);

    /// <summary>
    /// An empty text passes this test and the next two, because All is true when there is nothing
    /// to check. Only ASCII characters count, so accented letters fail.
    /// </summary>
    public static bool IsAlpha(this string inText) => inText.All(char.IsAsciiLetter);
    public static bool IsAlphaNumeric(this string inText) => inText.All(char.IsAsciiLetterOrDigit);
    public static bool IsNumeric(this string inText) => inText.All(char.IsAsciiDigit);

    /// <summary>Shows the text letter by letter, again and again, until the tween is killed.</summary>
    public static Tween AnimateText(this string inFinalText, Action<string> inShow) =>
        GameHost.Current.Tweens.Spell(null, inFinalText, inFinalText.Length * 0.4f, inShow).Loop();

    public static string ConcatWith(this string inText, params IEnumerable<string> inTexts) => inText + string.Concat(inTexts);
    public static string ExtractLetter(this string inText) => Keep(inText, char.IsLetter);
    /// <summary>
    /// IsNumber is wider than the ASCII test in IsNumeric: it also keeps digits of other scripts
    /// and signs such as ½.
    /// </summary>
    public static string ExtractNumber(this string inText) => Keep(inText, char.IsNumber);
    public static string RemoveLetter(this string inText) => Keep(inText, static c => !char.IsLetter(c));
    public static string RemoveNumber(this string inText) => Keep(inText, static c => !char.IsNumber(c));
    static string Keep(string inText, Func<char, bool> inWanted) => string.Concat(inText.Where(inWanted));

    // These return the text before or after a marker, or an empty text if the marker is missing.
    public static string GetAfter(this string inText, string inMarker) => inText.IndexOf(inMarker, StringComparison.Ordinal) is >= 0 and var at ? inText[(at + inMarker.Length)..] : "";
    public static string GetBefore(this string inText, string inMarker) => inText.IndexOf(inMarker, StringComparison.Ordinal) is >= 0 and var at ? inText[..at] : "";
    /// <summary>
    /// Searches for the end marker only behind the first start marker: "a]b[c]d" with "[" and "]"
    /// gives "c". If either marker is missing, the result is empty.
    /// </summary>
    public static string GetBetween(this string inText, string inBefore, string inAfter) => inText.GetAfter(inBefore).GetBefore(inAfter);

    /// <summary>
    /// The count must lie between 0 and the length, otherwise the range throws. LeftSafe shortens a
    /// count that is too large, but a negative one throws there too. Right and RightSafe differ in
    /// the same way.
    /// </summary>
    public static string Left(this string inText, int inCount) => inText[..inCount];
    public static string LeftSafe(this string inText, int inCount) => inText[..Math.Min(inCount, inText.Length)];
    public static string Right(this string inText, int inCount) => inText[^inCount..];
    public static string RightSafe(this string inText, int inCount) => inText[^Math.Min(inCount, inText.Length)..];
    public static string? FirstCharacter(this string? inText) => inText.IsNullOrEmpty() ? null : inText[..1];
    public static string? LastCharacter(this string? inText) => inText.IsNullOrEmpty() ? null : inText[^1..];

    /// <summary>
    /// The range must lie inside the text, but the new value may have another length: "abcdef" with
    /// 1, 2 and "X" gives "aXdef".
    /// </summary>
    public static string Replace(this string inText, int inStartIndex, int inLength, string inValue) => inText.Remove(inStartIndex, inLength).Insert(inStartIndex, inValue);
    /// <summary>
    /// Removes the parts one after the other, so their order matters: "abc" without "b" and then
    /// "ac" is empty, but in the reverse order "ac" remains. An empty part throws.
    /// </summary>
    public static string ReplaceByEmpty(this string inText, params IEnumerable<string> inParts) => inParts.Aggregate(inText, static (text, part) => text.Replace(part, ""));
    public static string Repeat(this string inText, int inCount) => string.Concat(Enumerable.Repeat(inText, inCount));

    public static string Reverse(this string inText)
    {
        var letters = inText.ToCharArray();
        Array.Reverse(letters);
        return new string(letters);
    }

    [GeneratedRegex("""^("([^"\r\\]|\\["\r\\])*"|[a-z0-9!#$%&'*+/=?^_`{|}~-]+(\.[a-z0-9!#$%&'*+/=?^_`{|}~-]+)*)@([a-z0-9]([\w-]*[a-z0-9])?\.)+[a-z][a-z0-9-]*[a-z0-9]$""", RegexOptions.IgnoreCase | RegexOptions.ExplicitCapture | RegexOptions.CultureInvariant, 1000)]
    private static partial Regex Address();

    [GeneratedRegex("""^[a-zA-Z][\w\.-]*[a-zA-Z0-9]@[a-zA-Z0-9][\w\.-]*[a-zA-Z0-9]\.[a-zA-Z][a-zA-Z\.]*[a-zA-Z]$""", RegexOptions.CultureInvariant, 1000)]
    private static partial Regex PlainAddress();
}
