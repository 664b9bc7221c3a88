using System.Globalization;

namespace Norvel.Editor;

/// <summary>As much of a text as its author needs to know it again, within an English message.</summary>
static class Quotation
{
    const int MostLetters = 40;

    public static string Of(string inText)
    {
        // The first line of a message is its title.
        var text = inText.ReplaceLineEndings(" ");
        // Letters keep their marks and both their halves.
        var letters = StringInfo.ParseCombiningCharacters(text);
        var part = letters.Length > MostLetters ? text[..letters[MostLetters]].Trim() + "…" : text.Trim();
        if (!ArabicText.HasArabic(part)) return $"“{part}”";
        // A message that begins with it is English all the same.
        var side = TextLayout.Create(text, new TextStyle(20) { IsFinished = true }, TextMode.Plain, 0).RightToLeft ? ArabicText.ApartFromRight : ArabicText.ApartFromLeft;
        return $"{ArabicText.FromLeft}“{side}{part}{ArabicText.EndApart}”";
    }
}
