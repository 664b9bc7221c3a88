using System.Text;
using System.Text.RegularExpressions;

namespace Norvel.Content.Sources;

/// <summary>What somebody typed wrongly between the texts of a file, told by the signs around the place where reading ended.</summary>
static partial class SignSlip
{
    /// <summary>A whole text with its quotation marks, a word, or a sign.</summary>
    [GeneratedRegex(@"^\s*(""[^""\n]*""|[^\s""{}\[\],:]+|\S)")]
    private static partial Regex Next();

    // A text that went on up to the opening mark of the next one: what should have closed it is the mark of another keyboard.
    [GeneratedRegex(@"""(?<text>[^""\n]*)(?<mark>[“”„«»])\s*[,،:}\]][^""\n]*""$")]
    private static partial Regex ClosedOtherwise();

    [GeneratedRegex(@"^[}\]]\s*""")]
    private static partial Regex Turned();

    [GeneratedRegex(@"^[٠-٩۰-۹]+")]
    private static partial Regex ArabicDigits();

    // Other keyboards type them with the blank; texts that run to the left bring the others along.
    [GeneratedRegex(@"^[\u00a0\u202f\u200b-\u200f\u202a-\u202e\u2066-\u2069\ufeff]")]
    private static partial Regex Unseen();

    /// <param name="inLine">From 0, as the place in it.</param>
    /// <returns>The line to look at, from 1, and what to write there.</returns>
    public static (int Line, string Sentence) Find(ReadOnlySpan<byte> inFile, int inLine, int inColumn, bool isAfterKey)
    {
        var start = 0;
        for (var line = 0; line < inLine; line++)
            start = inFile[start..].IndexOf((byte)'\n') + start + 1;
        var at = Math.Min(start + inColumn, inFile.Length);
        var whole = Encoding.UTF8.GetString(inFile[..at]);
        var (before, rest) = (whole.TrimEnd(), Encoding.UTF8.GetString(inFile[at..]));
        var next = Next().Match(Unseen().Replace(rest, "")).Value.Trim() switch
        {
            ['"', .. var text, '"'] => $"\"{Faults.Short(text)}\"",
            [var sign] when !char.IsLetterOrDigit(sign) => $"the {sign}",
            var word => Faults.Short(word),
        };
        var (last, first) = (before is [.., var end] ? end : ' ', rest is [var begin, ..] ? begin : ' ');
        var endsValue = last is '"' or '}' or ']' or (>= '0' and <= '9') or 'e' or 'l';
        if (endsValue && !isAfterKey && first is '"' or '{' or '[' && whole.AsSpan(before.Length).Contains('\n'))
            return (before.AsSpan().Count('\n') + 1, "a comma is missing at the end of this line");
        return (inLine + 1, (last, first) switch
        {
            _ when rest.Trim() == "" => "the file ends too early: a } or ] is missing",
            (_, '\n' or '\r') when before[(before.LastIndexOf('"') + 1)..] is var text => text.IndexOfAny(['“', '”', '„', '«', '»']) is >= 0 and var mark && text[(mark + 1)..].Trim(' ', ',', '}', ']') == ""
                ? Straight(text[mark])
                : $"the text \"{Faults.Short(text)}\" has no closing quotation mark on its line. Where a text should go on in a new line, write \\n",
            (_, '\t') => $"there is a tab behind \"{Faults.Short(before[(before.LastIndexOf('"') + 1)..])}\": write a blank instead",
            _ when Unseen().IsMatch(rest) => $"a sign that nobody sees stands before {next}: delete what is before it and type an ordinary blank",
            (_, '“' or '”' or '„' or '«' or '»' or '‘' or '’' or '\'') => Straight(first),
            (_, '،' or '؛' or ';' or '=') when isAfterKey => $"write a colon instead of {first}",
            (_, '،' or '؛' or ';') => $"write the ordinary comma , instead of {first}",
            _ when ArabicDigits().Match(rest) is { Success: true } digits => $"numbers are written with the digits 0 to 9: {string.Concat(digits.Value.Select(char.GetNumericValue))} instead of {digits.Value}",
            (_, '(') => "write [ instead of ( around a list",
            (_, ')') => "write ] instead of ) around a list",
            ('\\', _) => "a \\ in a text is written \\\\",
            (':' or ',' or '[' or '{', '}' or ']') when last == ':' || Turned().IsMatch(rest) => $"this bracket is turned round: write {(first == '}' ? '{' : '[')} instead of {first}",
            (_, ',' or '}') when isAfterKey => $"{Last(before)} has no value: write a colon and the value behind it. A list stands between [ and ], not {{ and }}",
            (_, '}') => "there is a } too many, or a ] is missing before it or in its place",
            (_, ']') => "there is a ] too many, or a } is missing before it or in its place",
            (_, ',') => "there is a comma too many",
            ('"', ':') => $"a {{ is missing before {Last(before)}",
            (',', >= '0' and <= '9') => "a number has no comma in it: write 1200, or 2.5",
            _ when isAfterKey => $"a colon is missing before {next}",
            ('"', not ('"' or '{' or '[' or ':' or '-') and not (>= '0' and <= '9')) => ClosedOtherwise().Match(before) is { Success: true } other ? $"{Straight(other.Groups["mark"].Value[0])} behind \"{Faults.Short(other.Groups["text"].Value)}\""
                : $"a quotation mark is missing or too many before {next}. One that belongs to the text itself is written \\\"",
            _ when endsValue => $"a comma is probably missing before {next}",
            _ when next.ToLowerInvariant() is "true" or "false" => $"write {next.ToLowerInvariant()} instead of {next}",
            _ => $"a quotation mark is missing before {next}",
        });
    }

    static string Straight(char inMark) => $"texts need straight quotation marks: write \" instead of {inMark}";

    static string Last(string inBefore) => $"\"{inBefore.Split('"')[^2]}\"";
}
