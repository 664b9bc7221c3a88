using System.Text.Json;
using Norvel.Content.Templates;

namespace Norvel.Content.Sources;

/// <summary>
/// Reads a field in its short or its long form. Short: "* The dog" is a right answer, "cat = meows" a pair,
/// and a name alone is the picture where the field holds nothing else.
/// </summary>
static class FieldReader
{
    public static FieldSource Read(JsonElement inField, QuizFieldsType inKind) => inField.ValueKind switch
    {
        JsonValueKind.String => ReadShort(inField.GetString()!, inKind),
        JsonValueKind.Number => ReadShort(inField.GetRawText(), inKind),
        JsonValueKind.True => new FieldSource { right = true },
        JsonValueKind.False => new FieldSource(),
        _ => inField.Deserialize<FieldSource>(Json.Source)!,
    };

    /// <summary>For whoever has written it otherwise.</summary>
    public static string Sample(QuizFieldsType inKind) => inKind switch
    {
        QuizFieldsType.Image => "\"cat\", the name of a picture",
        QuizFieldsType.Toggle => "true or false",
        QuizFieldsType.TextText => "as a pair, \"cat = meows\"",
        QuizFieldsType.ImageImage => "as two pictures, \"cat = dog\"",
        QuizFieldsType.ImageText => "as a picture and its text, \"cat = It meows.\"",
        QuizFieldsType.ToggleImageText => "as a picture and its text, \"cat = It meows.\", or \"* cat = It meows.\" when it is right",
        QuizFieldsType.ToggleText or QuizFieldsType.ChildToggleText => "\"The cat\", or \"* The cat\" when it is right",
        QuizFieldsType.ToggleImage or QuizFieldsType.ChildToggleImage => "\"cat\", the name of a picture, or \"* cat\" when it is right",
        QuizFieldsType.WordsGenerator => "\"The cat [sits] on the mat.\"",
        QuizFieldsType.DecoysGenerator => "\"dog | sun\", words that fit nowhere, or \"\" for none",
        QuizFieldsType.ImageABTextAB => "{ \"picture\": \"cat\", \"text2\": \"It meows.\" }, with \"picture\" or \"text\" for one side and \"picture2\" or \"text2\" for the other",
        QuizFieldsType.ParentText or QuizFieldsType.ParentToggleTextField => "{ \"text\": \"Pets\", \"children\": [\"cat\", \"dog\"] }",
        QuizFieldsType.ParentImage => "{ \"picture\": \"cat\", \"size\": 300, \"at\": \"0 0\", \"children\": [\"cat\"] }",
        QuizFieldsType.ToggleFont => "{ \"font\": \"…\" }",
        QuizFieldsType.Tab_C1 => "as the number of its column and a picture, \"1 = cat\"",
        QuizFieldsType.ArrowsGenerator => "\"R R U\", with R, U, L and D for right, up, left and down",
        QuizFieldsType.ExtraWord => "letter by letter, with \".\" for blocked squares and \"/\" between rows, \"C1 A T2 / A . E\"",
        _ => "\"The cat sleeps.\"",
    };

    static FieldSource ReadShort(string inText, QuizFieldsType inKind)
    {
        // A star alone marks nothing: it is the sign between two numbers.
        var field = new FieldSource { right = inText is ['*', _, ..] };
        var text = field.right ? inText[1..].TrimStart() : inText;
        var parts = text.Contains(" = ") ? text.Split(" = ", 2) : text.Split('=', 2);
        var (left, right) = (parts[0].Trim(), parts.Length > 1 ? parts[1].Trim() : "");
        switch (inKind)
        {
            case QuizFieldsType.Image or QuizFieldsType.ToggleImage or QuizFieldsType.ChildToggleImage or QuizFieldsType.ParentImage:
                field.picture = text;
                break;
            case QuizFieldsType.ImageImage:
                (field.picture, field.picture2) = (left, right);
                break;
            case QuizFieldsType.TextText:
                (field.text, field.text2) = (left, right);
                break;
            case QuizFieldsType.ImageText or QuizFieldsType.ToggleImageText:
                (field.picture, field.text) = right == "" ? ("", left) : (left, right);
                break;
            case QuizFieldsType.Tab_C1:
                (field.text, field.picture) = (left, right);
                break;
            default:
                field.text = text;
                break;
        }

        return field;
    }
}
