using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace Norvel.Data;

/// <summary>Short prints of what is written in a chapter: by them a tool says what its author knows, and the back-end compares.</summary>
static class Prints
{
    const int Longest = 64, Columns = 124;
    /// <summary>A kind of exercise in which the switches of texts are stored the other way round.</summary>
    public const int WriteOnPicture = 57;

    static readonly HashSet<string>
        texts = ["mainQuestion", "subQuestion", "hint", "successMessage", "textA", "textB", "audioData", "title", "text"],
        media = ["mainQuestionVocalId", "subQuestionVocalId", "successVocalId", "successIconId", "iconA", "iconB", "textAVocal", "textBVocal", "iconId", "vocalTitleId", "vocalNameId"];

    public static string Of(string inText) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(inText)).AsSpan(0, 6));

    /// <summary>Enough to know the text again. A short one stands for itself.</summary>
    public static string Short(string inText) => inText.Length > Longest ? Of(inText) : inText;

    /// <summary>Whether there is a text, a picture or a voice under this key of a question, a field or a situation, or an answer is right. What a new one begins with is none.</summary>
    /// <param name="inTemplate">That of a field.</param>
    public static bool IsContent(string inKey, string inValue, int inTemplate = 0) => (inKey, inTemplate) switch
    {
        // Of two columns a new field stands in the first.
        ("textA", Columns) when inValue == "1" => false,
        // Some switches are stored the other way round there.
        ("toggleA", not WriteOnPicture) => inValue == "True",
        _ => texts.Contains(inKey) ? !string.IsNullOrWhiteSpace(inValue) : media.Contains(inKey) && inValue is [>= '1' and <= '9', ..],
    };

    /// <param name="inOwner">The number of the question or field; a situation has that of its question.</param>
    public static string OfContent(int inOwner, string inKey, string inValue) => Of(string.Create(CultureInfo.InvariantCulture, $"{inOwner} {inKey} {Short(inValue)}"));
}
