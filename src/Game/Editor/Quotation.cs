using System.Globalization;

namespace Norvel.Editor;

/// <summary>Quotes an author's text within an English message, in full unless it is very long: the author has to decide about it.</summary>
static class Quotation
{
    /// <summary>
    /// The most letters that are quoted, and how many of them come from the beginning of a longer text. The rest is its end, where authors mostly add words.
    /// </summary>
    const int MostLetters = 300, FirstLetters = 100;

    public static string Of(IEnumerable<string> inTexts) => string.Join('\n', inTexts.Distinct().Select(static text => Of(text, true)));

    /// <param name="inHasLines">
    /// True if the quotation stands in lines of its own. An Arabic one then begins on the right, with its opening quotation mark.
    /// </param>
    public static string Of(string inText, bool inHasLines = false)
    {
        // The first line of a message becomes its title, so a quotation must not contain line breaks.
        var text = inText.ReplaceLineEndings(" ");
        // The text is only cut between whole characters, so that a letter keeps its vowel marks.
        var letters = StringInfo.ParseCombiningCharacters(text);
        var part = letters.Length > MostLetters ? $"{text[..letters[FirstLetters]].Trim()} … {text[letters[^(MostLetters - FirstLetters)]..].Trim()}" : text.Trim();
        if (!ArabicText.HasArabic(part)) return $"“{part}”";
        // The quotation gets its own direction, so that a message that begins with it still reads from left to right.
        var side = TextLayout.Create(text, new TextStyle(20) { IsFinished = true }, TextMode.Plain, 0).RightToLeft ? ArabicText.ApartFromRight : ArabicText.ApartFromLeft;
        return inHasLines ? $"{ArabicText.FromLeft}{side}“{part}”{ArabicText.EndApart}" : $"{ArabicText.FromLeft}“{side}{part}{ArabicText.EndApart}”";
    }
}
