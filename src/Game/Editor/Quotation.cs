using System.Globalization;

namespace Norvel.Editor;

/// <summary>As much of a text as its author needs to know it again, within an English message.</summary>
static class Quotation
{
    const int MostLetters = 40;

    /// <param name="inOther">What reads the same up to there is left out: the quotation begins with the first word that differs, or before it where there is room.</param>
    public static string Of(string inText, string inOther = "")
    {
        // The first line of a message is its title.
        var (text, other) = (inText.ReplaceLineEndings(" "), inOther.ReplaceLineEndings(" "));
        // Letters keep their marks and both their halves.
        int[] letters = [.. StringInfo.ParseCombiningCharacters(text), text.Length];
        var (end, same) = (letters.Length - 1, text.AsSpan().CommonPrefixLength(other));
        var from = Math.Max(0, Math.Min(end - 1, Array.FindLastIndex(letters, start => start <= same)));
        // An address may be one long word: then it begins anywhere.
        for (var i = from; i >= 0 && (i >= end - MostLetters || !BeginsWord(from) && i > from - MostLetters); i--)
            if (BeginsWord(i)) from = i;
        var to = Math.Min(end, from + MostLetters);
        var part = (from > 0 ? "…" : "") + text[letters[from]..letters[to]].Trim() + (to < end ? "…" : "");
        if (!ArabicText.HasArabic(part)) return $"“{part}”";
        // A message that begins with it is English all the same.
        var side = TextLayout.Create(text, new TextStyle(20) { IsFinished = true }, TextMode.Plain, 0).RightToLeft ? ArabicText.ApartFromRight : ArabicText.ApartFromLeft;
        return $"{ArabicText.FromLeft}“{side}{part}{ArabicText.EndApart}”";

        bool BeginsWord(int inLetter) => inLetter == 0 || char.IsWhiteSpace(text[letters[inLetter] - 1]) && !char.IsWhiteSpace(text[letters[inLetter]]);
    }
}
