using System.Globalization;
using System.Text;

namespace Norvel.Data;

/// <summary>Prepares texts for a search by words, both in the lists of the authoring tool and in the back-end.</summary>
static class SearchText
{
    /// <summary>Returns the text as people type it into a search: without vowel marks, in lower case, with straight apostrophes, and with blanks in place of hyphens.</summary>
    public static string Plain(string inText)
    {
        var letters = new StringBuilder(inText.Length);
        foreach (var letter in inText)
            if (char.IsAscii(letter) || CharUnicodeInfo.GetUnicodeCategory(letter) != UnicodeCategory.NonSpacingMark) letters.Append(letter switch { '’' => '\'', '-' => ' ', _ => char.ToLowerInvariant(letter) });
        return letters.ToString();
    }
}
