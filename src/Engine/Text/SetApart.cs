using System.Text.RegularExpressions;

namespace Norvel.Engine;

/// <summary>
/// Finds the parts of a text that the bidirectional algorithm must treat as one piece; it orders everything else by itself.
/// The algorithm knows digits, but neither dates nor prices: in Arabic texts these stay whole, while sums run from right to
/// left. In other texts a sum runs from left to right, also after an Arabic word.
/// </summary>
static partial class SetApart
{
    /// <param name="IsSign">True for the letter x as a multiplication sign: unlike a word, it follows the direction of the text.</param>
    /// <param name="HasWords">True for a number with foreign words at the beginning of the text. They count when the direction of the text is chosen.</param>
    public sealed record Piece(int Start, int End, bool IsSign = false, bool HasWords = false);

    // Includes the letters of names, verses and neighbouring languages, such as ڨ and ٱ.
    internal const string Arabic = "ء-يٱ-ۓﭐ-ﻼ";
    const string Latin = $@"[\p{{L}}-[{Arabic}]]", Unknown = @"(?:…|\.{2,}|_+|[?؟□])";
    // The end of an operand. A sign after it is an operator.
    const string End = $@"(?:[\d%°²³…_?؟□]|\.\.|\([^()]*\)|{Latin})\s?";

    // Long texts would take minutes if numbers weren't matched as a whole, with (?>…), and if the lengths of the parts weren't limited.
    const string Number = """(?>(?:\d{1,3}(?:\s\d{3}){1,99}(?!\d)|\d+)(?:[.,٫٬]\d+){0,99}[½¼¾²³]*)""";
    // Matches "3/4", "12/05/2026" and "1 1/2". In the text, ۰ stands for a fraction that is drawn.
    const string Strokes = $@"(?:\d+\s(?:\d+/\d+|۰)(?!\d)|{Number}(?:/{Number})*)";
    internal const string Unit = $"""
        (?:[%‰€$£]|(?<![٠-٩]\s?)٪|°(?!\s?م(?![{Arabic}]))[CF]?|(?:km/h|m/s|(?:da|[kMhdcmµ])?[mgLl][²³23]?|min|mn|sec|[hsjtqa]|ha|ca|[kMG]?[WVB]|kWh|[KMG]o|DT|TND|DA|DZD|DH|MAD|EUR|USD|US\$)(?!{Latin}|\d)|(?:da|[kMdcµEDTU]|mi|km/|m/|EU|US|TN)$)
        """;
    const string Per = $@"(?:/(?:100\s?)?{Latin}+[²³]?)?";
    // The foreign word after a number, such as "ans" in "9 ans", if an Arabic word comes before the number.
    const string Foreign = $@"(?<=[{Arabic}][^\p{{L}}]{{0,19}})\s\p{{Ll}}{{2,}}(?:\s{Number})?";
    // The foreign words between a number at the beginning and the first Arabic word.
    const string Opening = $@"(?<=^[^\p{{L}}]{{0,19}})(?<words>(?:\s\p{{Ll}}{{2,}})+)(?:\s{Number})?(?=\s[{Arabic}])";
    // "7 h 30", "3 m 25 cm", "12 €/kg" and the class "5 A" are one piece, too. In an Arabic sentence, so are "9 ans" and "12 mai 2026".
    const string Quantity = $@"(?:[$€£]\s?)?{Strokes}(?:\s?{Unit}{Per}(?:\s?{Number}(?:\s?{Unit}|\s?$|(?<=h\s?\d\d)))*|\s[A-WYZ](?!\w)|{Foreign}|{Opening})?";

    const string Phone = """(?:\+|00)\d{1,4}(?:[\s.−-]?\d){6,}|0\d+(?:[\s.−-]\d{2,4}){3,}|\d{2,3}[-−]\d{3}[-−]\d{3}(?!\d|\s?=)""";
    const string ErrorCode = """0x[\dA-Fa-f]{4,}""";
    const string Date = """(?:\d{4}[-−]\d{1,2}[-−]\d{1,2}|\d{1,2}[-−]\d{1,2}[-−]\d{4})(?!\d)""";

    // In a comparison such as "6:2 = 3" a colon is a division sign, but not in two times that are compared.
    const string Time = """\d{1,2}:(?:[0-5٠-٥]\d(?!\d)|[0-5٠-٥]?$)""", Between = @"\s?[-+−=<>]\s?";
    const string IsCompared = $@"(?:(?<=[=<>≤≥≠≈][^{Arabic}]{{0,99}})|(?=[^{Arabic}]{{0,99}}[=<>≤≥≠≈](?!\s?[{Arabic}])))";
    const string Colons = $"(?:{Time}(?={Between}{Time})|{Time}(?<={Time}{Between}{Time})|(?>{Number}(?::{Number})+)(?!{IsCompared}))";

    const string OwnSign = $@"[-−–+±](?<!(?:[\p{{L}}\p{{M}}]|{End})[-−–+±])";

    // A number that the user may still be typing: it must not change its direction with the next character.
    const string Begun = """^(?:[-−+]?\d{1,3}(?:\s\d{3})*\s\d{1,2}/?|[+0]\d+(?:\s\d+)+\s?)$""";
    const string LastSign = $"(?:[.,/٫]|:(?!{IsCompared}))$(?<![{Arabic}].*)";

    const string Times = $@"[xX](?<={End}[xX])(?=\s?(?:$|[-−+]?[\d(√]|{Unknown}))";
    // Characters that are joined to a name by signs are part of it, as in "p.45", "CM1/2" and
    // web addresses. So are numbers after it: "Paris 2024", "UTF-8", "Error 0x80070057".
    const string Name = $@"{Latin}[\w'’]*(?:[./:?&#@°]+[\w=\--[{Arabic}]]+)*(?:[\s-]{Number}(?:\s?x[\dA-Fa-f]{{2,}})?)*";

    const string Operand = $"[(√+−-]{{0,9}}(?:{Quantity}|{Unknown})[)]*";
    const string Sum = $@"{Operand}(?:\s?[-+−×÷*/:=<>≤≥≠≈±xX]\s?{Operand})+(?:\s?=)?";
    // In "كتاب, 12 pages" the number belongs to the word after it.
    const string Counted = $@"{Quantity}(?:\s?{Latin}+)?(?<=[^\d.,])(?!(?:(?!{Latin}).){{0,39}}[{Arabic}])";

    /// <param name="inIsFinished">
    /// False while the user is typing: a number at the end may then be incomplete, and a sign at the end may belong to it.
    /// </param>
    public static IEnumerable<Piece> In(string inText, bool inFromRight, bool inIsFinished)
    {
        // The patterns for incomplete numbers match only at the end of the text. This character, which belongs to no piece, keeps them from matching.
        if (inIsFinished) inText += '\0';
        foreach (Match match in (inFromRight ? InArabic() : InLatin()).Matches(inText))
            if (!match.Groups["name"].Success) yield return new(match.Index, match.Index + match.Length, match.Groups["times"].Success, match.Groups["words"].Success);
    }

    [GeneratedRegex($@"(?![{Arabic}\s\p{{Mn}}])(?:(?<times>{Times})|(?<name>{Name})|{Begun}|{Phone}|{ErrorCode}|{Date}|(?:{OwnSign})?(?:{Colons}|{Quantity})(?:{LastSign})?)", RegexOptions.ExplicitCapture)]
    private static partial Regex InArabic();

    [GeneratedRegex($@"(?![{Arabic}\s\p{{Mn}}])(?<!\d)(?:{Phone}|{Sum}|{Counted})", RegexOptions.ExplicitCapture)]
    private static partial Regex InLatin();
}
