using System.Globalization;
using System.Text;

namespace Norvel.Data;

/// <summary>How people find something by its words, in the lists of the tool as in those of the back-end.</summary>
static class SearchText
{
    /// <summary>As people type what they look for: without vowel marks, in small letters of any writing.</summary>
    public static string Plain(string inText)
    {
        var letters = new StringBuilder(inText.Length);
        foreach (var letter in inText)
            if (char.IsAscii(letter) || CharUnicodeInfo.GetUnicodeCategory(letter) != UnicodeCategory.NonSpacingMark) letters.Append(char.ToLowerInvariant(letter));
        return letters.ToString();
    }
}
