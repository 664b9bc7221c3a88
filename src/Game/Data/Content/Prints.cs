using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace Norvel.Data;

/// <summary>Short prints of what is written in a chapter: by them a tool says what its author knows, and the back-end compares.</summary>
static class Prints
{
    const int Longest = 64, Columns = 124;
    /// <summary>A kind of exercise in which the switches of texts are stored the other way round, and on from the start.</summary>
    public const int WriteOnPicture = 57;

    static readonly HashSet<string>
        texts = ["mainQuestion", "subQuestion", "hint", "successMessage", "textA", "textB", "audioData", "title", "text"],
        // What it is and where it belongs, and what follows from the rest.
        given = ["id", "index", "type", "questionId", "parentId", "isParent", "isChild", "groupId", "templateId", "exerciseId", "chapterId", "languageId", "situationId", "elements", "hasIcon", "hasText", "hasAudio"];

    public static string Of(string inText) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(inText)).AsSpan(0, 6));

    /// <summary>Enough to know the text again. A short one stands for itself.</summary>
    public static string Short(string inText) => inText.Length > Longest ? Of(inText) : inText;

    /// <summary>Prints of what somebody has written, chosen or placed under this key of a question, a field or a situation. What a new one begins with has none.</summary>
    /// <param name="inOwner">The number of the question or field; a situation has that of its question.</param>
    /// <param name="inTemplate">That of a field.</param>
    /// <param name="inType">That of a field.</param>
    public static IEnumerable<string> OfContent(int inOwner, string inKey, string inValue, int inTemplate = 0, string inType = "") =>
        // A tag that is deleted for good leaves the others as they are.
        from value in inKey == "tags" ? inValue.Split(',') : [inKey is "xPos" or "yPos" ? Whole(inValue) : inValue]
        where IsContent(inKey, value, inTemplate, inType)
        select Of(string.Create(CultureInfo.InvariantCulture, $"{inOwner} {inKey} {Short(value)}"));

    static bool IsContent(string inKey, string inValue, int inTemplate, string inType) => (inKey, inTemplate, inType) switch
    {
        // Of two columns a new field stands in the first.
        ("textA", Columns, _) when inValue == "1" => false,
        ("toggleA", WriteOnPicture, "textCheckBox") => inValue == "False",
        _ => texts.Contains(inKey) ? !string.IsNullOrWhiteSpace(inValue) : !given.Contains(inKey) && inValue is not ("" or "0" or "-1" or "False" or "medium"),
    };

    /// <summary>Tools keep fewer digits than the back-end.</summary>
    static string Whole(string inNumber) => ((int)Math.Round(double.Parse(inNumber, CultureInfo.InvariantCulture))).ToString(CultureInfo.InvariantCulture);
}
