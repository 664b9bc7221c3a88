using System.Text.Json;

namespace Norvel.Content.Sources;

/// <summary>
/// Reads a field in its short or its long form. In the short form, "* The dog" is a right answer and "cat = meows" a pair. In a field that
/// contains only a picture, the text is the picture's name.
/// </summary>
static class FieldReader
{
    public static FieldSource Read(JsonElement inField, QuizFieldsType inKind) => inField.ValueKind switch
    {
        JsonValueKind.String => ReadShort(inField.GetString()!, inKind),
        JsonValueKind.Number => ReadShort(inField.GetRawText(), inKind),
        JsonValueKind.True => new FieldSource { right = true },
        JsonValueKind.False => new FieldSource(),
        _ => ReadLong(inField),
    };

    /// <summary>In the long form, too, a star before the text marks a right answer.</summary>
    static FieldSource ReadLong(JsonElement inField)
    {
        var field = inField.Deserialize<FieldSource>(Json.Source)!;
        if (field.text is ['*', ' ', _, ..])
            (field.right, field.text) = (true, field.text[2..].TrimStart());
        return field;
    }

    static FieldSource ReadShort(string inText, QuizFieldsType inKind)
    {
        // A star alone marks nothing: it is the multiplication sign between two numbers.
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
