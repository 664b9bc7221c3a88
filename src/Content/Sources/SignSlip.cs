using System.Text;
using System.Text.RegularExpressions;

namespace Norvel.Content.Sources;

/// <summary>What somebody typed wrongly between the texts of a file, told by the signs around the place where reading ended.</summary>
/// <param name="Line">Where to look, from 1.</param>
/// <param name="Spot">Where on that line; empty when the sentence says so itself.</param>
/// <param name="Mended">None where several things may be meant.</param>
sealed partial record SignSlip(int Line, string Sentence, string Spot = "", SignSlip.Mending? Mended = null)
{
    /// <summary>What to read in the place of some letters of the file.</summary>
    public sealed record Mending(int Start, int Length, string Instead);

    /// <summary>A whole text with its quotation marks, a word, or a sign.</summary>
    [GeneratedRegex(@"^\s*(""[^""\n]*""|[^\s""{}\[\],:]+|\S)")]
    private static partial Regex NextPart();

    // A text that went on up to the next one or to the end of its line: what should have closed it is the mark of another keyboard, unless that ends a quotation in it.
    [GeneratedRegex(@"""[^""\n«“„‘]*?(?<mark>[“”„«»‘’'])\s*([,،؛;:}\]][^""\n]*)?$")]
    private static partial Regex ClosedOtherwise();

    [GeneratedRegex(@"^[}\]]\s*""")]
    private static partial Regex Turned();

    [GeneratedRegex(@"^[٠-٩۰-۹]+")]
    private static partial Regex ArabicDigits();

    // Other keyboards type them with the blank; texts that run to the left bring the others along.
    [GeneratedRegex(@"^[\u00a0\u202f\u200b-\u200f\u202a-\u202e\u2066-\u2069\ufeff]")]
    private static partial Regex Unseen();

    /// <param name="inLine">From 0, as the place in it.</param>
    public static SignSlip Find(ReadOnlySpan<byte> inFile, int inLine, int inColumn, bool isAfterKey)
    {
        var start = 0;
        for (var line = 0; line < inLine; line++)
            start = inFile[start..].IndexOf((byte)'\n') + start + 1;
        var at = Math.Min(start + inColumn, inFile.Length);
        var whole = Encoding.UTF8.GetString(inFile[..at]);
        var (before, rest) = (whole.TrimEnd(), Encoding.UTF8.GetString(inFile[at..]));
        var (last, first) = (before is [.., var end] ? end : ' ', rest is [var begin, ..] ? begin : ' ');
        var text = before[(before.LastIndexOf('"') + 1)..];
        var endsValue = last is '"' or '}' or ']' or (>= '0' and <= '9') or 'e' or 'l';
        if (endsValue && !isAfterKey && first is '"' or '{' or '[' && whole.AsSpan(before.Length).Contains('\n'))
            return new(before.AsSpan().Count('\n') + 1, "a comma is missing at the end of this line", Mended: new(before.Length, 0, ","));
        // Where it is plain what is meant.
        (string Sentence, string Spot, Mending Mending)? plain = first switch
        {
            '\n' or '\r' when ClosedOtherwise().Match(before) is { Success: true } other => Straight(other.Groups["mark"].Index),
            '\t' => ($"there is a tab behind \"{Faults.Short(text)}\": write a blank instead", "", Here(1, " ")),
            _ when Unseen().IsMatch(rest) => ($"a sign that nobody sees stands before {Next(rest[1..])}: delete what is before it and type an ordinary blank", "", Here(1, " ")),
            '“' or '”' or '„' or '«' or '»' or '‘' or '’' or '\'' => Straight(whole.Length),
            '،' or '؛' or ';' or '=' when isAfterKey => ($"write a colon instead of {first}", Between(), Here(1, ":")),
            '،' or '؛' or ';' => ($"write the ordinary comma , instead of {first}", Between(), Here(1, ",")),
            _ when ArabicDigits().Match(rest) is { Success: true } digits && string.Concat(digits.Value.Select(char.GetNumericValue)) is var number =>
                ($"numbers are written with the digits 0 to 9: {number} instead of {digits.Value}", "", Here(digits.Length, number)),
            _ when last == '"' && !char.IsWhiteSpace(first) && ClosedOtherwise().Match(before[..^1]) is { Success: true } other => Straight(other.Groups["mark"].Index),
            _ => null,
        };
        if (plain is var (sentence, spot, mending))
            return new(inLine + 1, sentence, spot, mending);
        return new(inLine + 1, (last, first) switch
        {
            _ when rest.Trim() == "" => "the file ends too early: a } or ] is missing",
            (_, '\n' or '\r') => $"the text \"{Faults.Short(text)}\" has no closing quotation mark on its line. Where a text should go on in a new line, write \\n",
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
            _ when isAfterKey => $"a colon is missing before {Next(rest)}",
            ('"', not ('"' or '{' or '[' or ':' or '-') and not (>= '0' and <= '9')) => $"a quotation mark is missing or too many before {Next(rest)}. One that belongs to the text itself is written \\\"",
            _ when endsValue => $"a comma is probably missing before {Next(rest)}",
            _ when Next(rest).ToLowerInvariant() is "true" or "false" => $"write {Next(rest).ToLowerInvariant()} instead of {Next(rest)}",
            _ => $"a quotation mark is missing before {Next(rest)}",
        });

        Mending Here(int inLength, string inInstead) => new(whole.Length, inLength, inInstead);

        string Between() => $"between {Last(before)} and {Next(rest[1..])}";

        (string, string, Mending) Straight(int inPlace)
        {
            var file = whole + rest;
            // It closes the text that an ordinary one has begun, or begins one itself.
            var spot = inPlace < whole.Length ? $"behind {Faults.Short(file[(file.LastIndexOf('"', inPlace) + 1)..inPlace].Trim())}" : $"before {Next(rest[1..])}";
            return ($"texts need straight quotation marks: write \" instead of {file[inPlace]}", spot, new(inPlace, 1, "\""));
        }
    }

    static string Next(string inRest) => NextPart().Match(inRest).Value.Trim() switch
    {
        ['"', .. var text, '"'] => $"\"{Faults.Short(text)}\"",
        "" => "the end",
        [var sign] when !char.IsLetterOrDigit(sign) => $"the {sign}",
        var word => Faults.Short(word),
    };

    static string Last(string inBefore) => inBefore.Split('"') is [.., var text, _] ? $"\"{Faults.Short(text)}\"" : "the beginning";
}
