using System.Text.RegularExpressions;

namespace Norvel.Engine;

/// <summary>
/// Finds what has an order of its own where Arabic and numbers meet. In an Arabic text sums run from the right, however
/// closely they are written, while each number, date and quantity stays whole. In any other text sums run from the left.
/// </summary>
static partial class Expressions
{
    const string Blank = @"[ \u00A0]";
    const string Number = @"[0-9]+(?:[.,][0-9]+)*(?:[ \u00A0\u202F][0-9]{3}(?![0-9]))*";
    const string Operand = @"[(√+−-]*(?:" + Number + @"|[A-Za-z](?![A-Za-z]))[%°²³)]*";
    const string Sign = @"[-+−×÷*/:=<>≤≥≠≈±]";
    const string Phone = @"\+[0-9](?:[ \u00A0.-]?[0-9]){6,}";
    const string Unknown = @"(?:…|\.{2,}|_+|[?؟□])";
    const string Unit = Blank + "?(?:%|[A-Za-z]{1,4}[²³]?(?:/[A-Za-z]{1,3})?(?![A-Za-z]))";
    const string Date = "(?:[0-9]{4}([-/.])[0-9]{1,2}[-/.][0-9]{1,2}|[0-9]{1,2}([-/.])[0-9]{1,2}[-/.][0-9]{4})(?![0-9])";
    const string Time = "[0-9]{1,2}:[0-9]{2}(?::[0-9]{2})?(?![0-9]|" + Blank + "?=)";
    // Somebody is still typing: the number must not turn round with its next digit.
    const string Unfinished = Blank + "?[-+−×÷*=<>]" + Blank + "*$", UnfinishedNumber = "^[-−]?[0-9]+(?:[.,:][0-9]+)*[.,:]$";
    // Neither the minus of "12 - 5" nor the plus of "12 +5".
    const string OwnSign = @"(?<![0-9%°²³)]" + Blank + "?)[-−+]";

    /// <summary>
    /// Stretches of a paragraph that run from the left. Whatever lies between two of them follows its text: a sign
    /// without blanks would else belong to its numbers.
    /// </summary>
    public static IEnumerable<(int start, int end)> In(string inText, bool inFromRight) =>
        (inFromRight ? Wholes() : Sums()).Matches(inText).Select(static match => (match.Index, match.Index + match.Length));

    /// <summary>Whether the letters of a text are nothing but units.</summary>
    public static bool HasOnlyUnits(string inText) => !Wholes().Replace(inText, "").Any(char.IsLetter);

    [GeneratedRegex(
        @"(?<![\w.,])(?:" + Phone
        + "|" + Operand + "(?:(?:" + Sign + "|" + Blank + Sign + Blank + ")" + Operand + ")+(?:" + Unfinished + "|" + Blank + "?=(?:" + Blank + "?" + Unknown + ")?)?"
        + "|" + Operand + "(?:" + Unfinished + "|" + Blank + "?=" + Blank + "?" + Unknown + ")"
        + "|" + Number + Unit
        + "|[0-9]{1,3}(?:[ \u00A0\u202F][0-9]{3}(?![0-9]))+"
        + ")")]
    private static partial Regex Sums();

    [GeneratedRegex(UnfinishedNumber + @"|(?<![\w.,])(?:" + Phone + "|" + Date + "|" + Time + ")|(?:" + OwnSign + @"|(?<![\w.,]))" + Number + "(?:/" + Number + ")?(?:" + Unit + ")?")]
    private static partial Regex Wholes();
}
