using System.Globalization;

namespace Norvel.Editor;

/// <summary>What people have written, within an English message. They decide what becomes of it, so they read it whole.</summary>
static class Quotation
{
    /// <summary>A longer text is cut in its middle: people add at the end.</summary>
    const int MostLetters = 300, FirstLetters = 100;

    public static string Of(IEnumerable<string> inTexts) => string.Join('\n', inTexts.Distinct().Select(static text => Of(text, true)));

    /// <param name="inHasLines">It stands in lines of its own, where an Arabic one begins on the right, with its first mark.</param>
    public static string Of(string inText, bool inHasLines = false)
    {
        // The first line of a message is its title.
        var text = inText.ReplaceLineEndings(" ");
        // Letters keep their marks and both their halves.
        var letters = StringInfo.ParseCombiningCharacters(text);
        var part = letters.Length > MostLetters ? $"{text[..letters[FirstLetters]].Trim()} … {text[letters[^(MostLetters - FirstLetters)]..].Trim()}" : text.Trim();
        if (!ArabicText.HasArabic(part)) return $"“{part}”";
        // A message that begins with it is English all the same.
        var side = TextLayout.Create(text, new TextStyle(20) { IsFinished = true }, TextMode.Plain, 0).RightToLeft ? ArabicText.ApartFromRight : ArabicText.ApartFromLeft;
        return inHasLines ? $"{ArabicText.FromLeft}{side}“{part}”{ArabicText.EndApart}" : $"{ArabicText.FromLeft}“{side}{part}{ArabicText.EndApart}”";
    }
}
