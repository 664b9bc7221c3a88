using System.Text.RegularExpressions;

namespace Norvel.Engine;

/// <summary>
/// Finds what has to keep its left-to-right order inside a right-to-left text: sums and comparisons, long numbers
/// written in groups, quantities with a Latin unit. Left alone, "12 - 5" would be shown as "5 - 12".
/// </summary>
static partial class Expressions
{
    const string Blank = @"[ \u00A0]";
    const string Number = @"[0-9]+(?:[.,][0-9]+)*(?:[ \u00A0\u202F][0-9]{3}(?![0-9]))*";
    const string Operand = @"[(√+−-]*(?:" + Number + @"|[A-Za-z](?![A-Za-z]))[%°²³)]*";
    const string Sign = @"[-+−×÷*/:=<>≤≥≠≈±]";
    const string Phone = @"\+[0-9](?:[ \u00A0.-]?[0-9]){6,}";
    const string Unknown = @"(?:…|\.{2,}|_+|[?؟□])";
    // Somebody is still typing: the sum must not turn round with its next digit.
    const string Unfinished = Blank + "?[-+−×÷*=<>]" + Blank + "*$";

    public static MatchCollection In(string inText) => Pattern().Matches(inText);

    [GeneratedRegex(
        @"(?<![\w.,])(?:" + Phone
        + "|" + Operand + "(?:(?:" + Sign + "|" + Blank + Sign + Blank + ")" + Operand + ")+(?:" + Unfinished + "|" + Blank + "?=(?:" + Blank + "?" + Unknown + ")?)?"
        + "|" + Operand + "(?:" + Unfinished + "|" + Blank + "?=" + Blank + "?" + Unknown + ")"
        + "|" + Number + Blank + "?(?:%|[A-Za-z]{1,4}[²³]?(?:/[A-Za-z]{1,3})?(?![A-Za-z]))"
        + "|[0-9]{1,3}(?:[ \u00A0\u202F][0-9]{3}(?![0-9]))+"
        + ")")]
    private static partial Regex Pattern();
}
