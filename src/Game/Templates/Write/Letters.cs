using System.Globalization;

namespace Norvel.Templates;

static class Letters
{
    /// <summary>
    /// Returns the letters of a word that pupils have to build. If the wrong letters have no vowel marks, these have none either: otherwise pupils
    /// would recognise them at once.
    /// </summary>
    public static IEnumerable<string> Of(string inWord, string inWrong) =>
        // The letters are composed first, because the sign on a letter such as أ may be stored as a mark.
        Of(string.IsNullOrWhiteSpace(inWrong) || ArabicText.HasMarks(inWrong.Normalize()) ? inWord : ArabicText.StripMarks(inWord.Normalize()));

    /// <summary>
    /// Returns the letters of a text. A letter and its marks are one element. Invisible characters are left out:
    /// words that are copied from documents may contain soft hyphens and direction marks.
    /// </summary>
    public static IEnumerable<string> Of(string inText)
    {
        for (var letters = StringInfo.GetTextElementEnumerator(inText.Normalize()); letters.MoveNext();)
            if (letters.GetTextElement() is var letter && (letter.Length > 1 || char.GetUnicodeCategory(letter[0]) != UnicodeCategory.Format)) yield return letter;
    }
}
