using System.Globalization;

namespace Norvel.Templates;

static class Letters
{
    /// <summary>Returns the letters of a text. A letter and its marks are one element.</summary>
    public static IEnumerable<string> Of(string inText)
    {
        for (var letters = StringInfo.GetTextElementEnumerator(inText.Normalize()); letters.MoveNext();) yield return letters.GetTextElement();
    }
}
