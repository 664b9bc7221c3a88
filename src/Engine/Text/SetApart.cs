using System.Text.RegularExpressions;

namespace Norvel.Engine;

/// <summary>
/// What the bidirectional algorithm takes as one piece; all else about the order of a line is its own. It knows digits, but
/// neither dates nor prices: in Arabic texts these stay whole, while sums run from the right. In other texts a sum runs from
/// the left, also behind an Arabic word.
/// </summary>
static partial class SetApart
{
    /// <param name="IsSign">The letter x in a product: it runs as its text does.</param>
    public sealed record Piece(int Start, int End, bool IsSign);

    // With the letters of names, verses and neighbouring languages, such as ڨ and ٱ.
    internal const string Arabic = "ء-يٱ-ۓﭐ-ﻼ";
    const string Latin = $@"[\p{{L}}-[{Arabic}]]", Unknown = @"(?:…|\.{2,}|_+|[?؟□])";
    // Where an operand ends: a sign behind it is its operator.
    const string End = $@"(?:[\d%°²³…_?؟□]|\.\.|\([^()]*\)|{Latin})\s?";

    const string Number = """(?:\d{1,3}(?:\s\d{3})+(?!\d)|\d+)(?:[.,٫٬]\d+)*[½¼¾²³]*""";
    // "3/4", "12/05/2026" and "1 1/2", where a fraction that is drawn stands as ۰.
    const string Strokes = $@"(?:\d+\s(?:\d+/\d+|۰)(?!\d)|{Number}(?:/{Number})*)";
    internal const string Unit = $"""
        (?:[%‰€$£]|(?<![٠-٩]\s?)٪|°(?!\s?م(?![{Arabic}]))[CF]?|(?:km/h|m/s|(?:da|[kMhdcmµ])?[mgLl][²³23]?|min|mn|sec|[hsjtqa]|ha|ca|[kMG]?[WVB]|kWh|[KMG]o|DT|TND|DA|DZD|DH|MAD|EUR|USD|US\$)(?!{Latin}|\d)|(?:da|[kMdcµEDTU]|mi|km/|m/|EU|US|TN)$)
        """;
    const string Per = $@"(?:/(?:100\s?)?{Latin}+[²³]?)?";
    // Behind Arabic words.
    const string Foreign = $@"(?<=[{Arabic}][^\p{{L}}]{{0,19}})\s\p{{Ll}}{{2,}}(?:\s{Number})?";
    // "7 h 30", "3 m 25 cm", "12 €/kg" and the class "5 A" are one, too, and so are "9 ans" and "12 mai 2026" in an Arabic text.
    const string Quantity = $@"(?:[$€£]\s?)?{Strokes}(?:\s?{Unit}{Per}(?:\s?{Number}(?:\s?{Unit}|\s?$|(?<=h\s?\d\d)))*|\s[A-WYZ](?!\w)|{Foreign})?";

    const string Phone = """(?:\+|00)\d{1,4}(?:[\s.−-]?\d){6,}|0\d+(?:[\s.−-]\d{2,4}){3,}|\d{2,3}[-−]\d{3}[-−]\d{3}(?!\d|\s?=)""";
    const string ErrorCode = """0x[\dA-Fa-f]{4,}""";
    const string Date = """(?:\d{4}[-−]\d{1,2}[-−]\d{1,2}|\d{1,2}[-−]\d{1,2}[-−]\d{4})(?!\d)""";

    // A colon divides where something is compared, but a time is compared with another time.
    const string Time = """\d{1,2}:(?:[0-5٠-٥]\d(?!\d)|[0-5٠-٥]?$)""", Between = @"\s?[-+−=<>]\s?";
    const string IsCompared = $@"(?:(?<=[=<>≤≥≠≈][^{Arabic}]{{0,99}})|(?=[^{Arabic}]{{0,99}}[=<>≤≥≠≈](?!\s?[{Arabic}])))";
    const string Colons = $"(?:{Time}(?={Between}{Time})|{Time}(?<={Time}{Between}{Time})|(?>{Number}(?::{Number})+)(?!{IsCompared}))";

    const string OwnSign = $@"[-−–+±](?<!(?:[\p{{L}}\p{{M}}]|{End})[-−–+±])";

    // Somebody may still be typing: a number must not turn round with its next sign.
    const string Begun = """^(?:[-−+]?\d{1,3}(?:\s\d{3})*\s\d{1,2}/?|[+0]\d+(?:\s\d+)+\s?)$""";
    const string LastSign = $"(?:[.,/٫]|:(?!{IsCompared}))$(?<![{Arabic}].*)";

    const string Times = $@"[xX](?<={End}[xX])(?=\s?(?:$|[-−+]?[\d(√]|{Unknown}))";
    // What signs tie to a name is part of it, as in "p.45", "CM1/2" and addresses of the web; so are numbers behind it: "Paris 2024", "UTF-8".
    const string Name = $@"{Latin}[\w'’]*(?:[./:?&#@°]+[\w=\--[{Arabic}]]+)*(?:[\s-]{Number})*";

    const string Operand = $"[(√+−-]*(?:{Quantity}|{Unknown})[)]*";
    const string Sum = $@"{Operand}(?:\s?[-+−×÷*/:=<>≤≥≠≈±xX]\s?{Operand})+(?:\s?=)?";
    // "كتاب, 12 pages": the number belongs to the word behind it.
    const string Counted = $@"{Quantity}(?:\s?{Latin}+)?(?<=[^\d.,])(?!(?:(?!{Latin}).)*[{Arabic}])";

    /// <param name="inIsFinished">Nobody goes on typing: no number has only begun, and a sign at the end belongs to the sentence.</param>
    public static IEnumerable<Piece> In(string inText, bool inFromRight, bool inIsFinished)
    {
        // What has only begun stands at the end: behind this sign, which is part of nothing, there is none.
        if (inIsFinished) inText += '\0';
        foreach (Match match in (inFromRight ? InArabic() : InLatin()).Matches(inText))
            if (!match.Groups["name"].Success) yield return new(match.Index, match.Index + match.Length, match.Groups["times"].Success);
    }

    [GeneratedRegex($@"(?![{Arabic}\s\p{{Mn}}])(?:(?<times>{Times})|(?<name>{Name})|{Begun}|{Phone}|{ErrorCode}|{Date}|(?:{OwnSign})?(?:{Colons}|{Quantity})(?:{LastSign})?)", RegexOptions.ExplicitCapture)]
    private static partial Regex InArabic();

    [GeneratedRegex($@"(?![{Arabic}\s\p{{Mn}}])(?:{Phone}|{Sum}|{Counted})", RegexOptions.ExplicitCapture)]
    private static partial Regex InLatin();
}
