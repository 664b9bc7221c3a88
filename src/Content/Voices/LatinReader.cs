using System.Text;
using System.Text.RegularExpressions;

namespace Norvel.Content.Voices;

/// <summary>
/// Writes English and French texts in the signs of the speech model. Another program says how words are pronounced. It drops the
/// punctuation, so it gets the parts of a text one by one.
/// </summary>
static partial class LatinReader
{
    const int French = 14;

    static readonly (string Unit, string English, string French)[] Units =
    [
        ("km", "kilometre", "kilomètre"), ("cm", "centimetre", "centimètre"), ("mm", "millimetre", "millimètre"), ("m", "metre", "mètre"),
        ("kg", "kilogram", "kilogramme"), ("g", "gram", "gramme"), ("cL", "centilitre", "centilitre"), ("mL", "millilitre", "millilitre"), ("L", "litre", "litre"),
    ];

    static readonly (string Sound, string Sign)[] Shared = [("a^ɪ", "I"), ("a^ʊ", "W"), ("d^ʒ", "ʤ"), ("e^ɪ", "A"), ("t^ʃ", "ʧ"), ("ɔ^ɪ", "Y")];
    static readonly (string Sound, string Sign)[] EnglishSounds =
        [("ə^ʊ", "Q"), ("e^ə", "ɛː"), ("ə^l", "ᵊl"), ("r", "ɹ"), ("ɐ", "ə"), ("ʔ", "t"), ("\u0303", ""), ("\u0329", ""), ("^", "")];
    static readonly (string Sound, string Sign)[] FrenchSounds = [("d^z", "ʣ"), ("t^s", "ʦ"), ("o^ʊ", "O"), ("ə^ʊ", "Q"), ("^", ""), ("-", "")];

    [GeneratedRegex(@"(?<![\d.,])(\d[\d.,\u202f ]*) ?(km|cm|mm|m|kg|g|cL|mL|L)\b(?!')")]
    private static partial Regex Measure { get; }

    // A point, a comma or a colon between two digits belongs to the number.
    [GeneratedRegex(@"(?<!\d(?=.\d))[;:,.!?—…""()“”]")]
    private static partial Regex Punctuation { get; }

    [GeneratedRegex(@"\([^)]*\)")]
    private static partial Regex LanguageMark { get; }

    [GeneratedRegex(@" +(?=[;:,.!?…”])|(?<=“) +")]
    private static partial Regex NeedlessSpace { get; }

    /// <summary>Writes units after numbers as words, and all apostrophes and quotation marks alike.</summary>
    public static string Prepare(int inLanguage, string inText) => Measure.Replace(inText.Replace('’', '\''), match =>
    {
        var (number, unit) = (match.Groups[1].Value.TrimEnd(), Units.First(unit => unit.Unit == match.Groups[2].Value));
        // A French plural sounds like the singular, but its s would be heard before a vowel ("3 kg et").
        return $"{number} {(inLanguage == French ? unit.French : unit.English + (number == "1" ? "" : "s"))}";
    });

    /// <param name="inText">A text after <see cref="Prepare"/>.</param>
    /// <param name="inPronounce">Returns the sounds of a part without punctuation.</param>
    public static string Read(int inLanguage, string inText, Func<string, string> inPronounce)
    {
        var (text, signs, start) = (inText.Replace('«', '“').Replace('»', '”'), new StringBuilder(), 0);
        foreach (var match in Punctuation.Matches(text).Select(static mark => (mark.Index, mark.Length)).Append((text.Length, 0)))
        {
            var part = text[start..match.Item1];
            var words = part.Trim();
            signs.Append(part.StartsWith(' ') ? " " : "").Append(words == "" ? "" : Sounds(inLanguage, inPronounce(words))).Append(words != "" && part.EndsWith(' ') ? " " : "");
            signs.Append(text, match.Item1, match.Item2);
            start = match.Item1 + match.Item2;
        }

        return NeedlessSpace.Replace(signs.ToString(), "").Trim();
    }

    static string Sounds(int inLanguage, string inSounds) => Shared.Concat(inLanguage == French ? FrenchSounds : EnglishSounds)
        .Aggregate(LanguageMark.Replace(inSounds, ""), static (sounds, pair) => sounds.Replace(pair.Sound, pair.Sign));
}
