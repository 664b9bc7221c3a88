using System.Globalization;
using SkiaSharp;

namespace Norvel.Engine;

/// <summary>Replaces Arabic letters and marks that a font lacks by similar ones. All positions in the text stay the same.</summary>
static class Spelling
{
    // An invisible character that belongs to the letter before it.
    const char NoMark = '\u034F';
    const char Gaf = 'ڨ', Veh = 'ڤ', SmallSukun = '\u06E1', Sukun = '\u0652', VerseEnd = '\u06DD';

    public static string For(SKTypeface inFace, string inParagraph)
    {
        char[]? letters = null;
        for (var i = 0; i < inParagraph.Length; i++)
        {
            if (!IsMissing(inFace, inParagraph[i])) continue;
            var drawn = inParagraph[i] switch
            {
                // Both letters look the same where they join the next one.
                Gaf when Joins(inParagraph, i + 1) => Veh,
                SmallSukun => Sukun,
                var letter when IsMark(letter) => NoMark,
                var letter => letter,
            };
            if (drawn != inParagraph[i]) (letters ??= inParagraph.ToCharArray())[i] = drawn;
        }
        return letters == null ? inParagraph : new string(letters);
    }

    /// <summary>
    /// Finds the words with a letter that the font lacks. They are drawn completely in another font, because letters of two fonts don't join.
    /// Also finds the sign around the number of a verse, with the number.
    /// </summary>
    public static IEnumerable<(int start, int end)> ForeignWords(SKTypeface inFace, string inParagraph)
    {
        for (var i = 0; i < inParagraph.Length; i++)
        {
            var isVerse = inParagraph[i] == VerseEnd;
            if (!isVerse && char.GetUnicodeCategory(inParagraph[i]) != UnicodeCategory.OtherLetter || !IsMissing(inFace, inParagraph[i])) continue;
            var start = i++;
            while (!isVerse && start > 0 && IsInWord(inParagraph[start - 1])) start--;
            while (i < inParagraph.Length && (isVerse ? char.IsDigit(inParagraph[i]) : IsInWord(inParagraph[i]))) i++;
            yield return (start, i);
        }
    }

    // Every Arabic font has the letters and marks up to U+0655.
    static bool IsMissing(SKTypeface inFace, char inLetter) => inLetter is > '\u0655' and <= '\u08FF' && !Fonts.Has(inFace, inLetter);

    static bool Joins(string inText, int inNext)
    {
        while (inNext < inText.Length && IsMark(inText[inNext])) inNext++;
        return inNext < inText.Length && inText[inNext] != 'ء' && (inText[inNext] == 'ـ' || ArabicText.IsArabicLetter(inText[inNext]));
    }

    static bool IsMark(char inLetter) => char.GetUnicodeCategory(inLetter) == UnicodeCategory.NonSpacingMark;
    static bool IsInWord(char inLetter) => inLetter == 'ـ' || ArabicText.IsArabicLetter(inLetter) || IsMark(inLetter);
}
