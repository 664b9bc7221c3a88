namespace Norvel.Editor.Fields;

/// <summary>The parts of a field that can be filled in.</summary>
[Flags]
public enum QuizFieldDataType
{
    None = 0,
    TextA = 1,
    TextB = 2,
    SpriteA = 4,
    SpriteB = 8,
    ToggleA = 16,
    ToggleB = 32,
    Words = 64,
    Font = 128,
    VoiceA = 256,
    /// <summary>Other fields inside this one.</summary>
    Inside = 512,
    TextAB = TextA | TextB,
    SpriteAB = SpriteA | SpriteB,
    TextSprite = TextA | SpriteA,
    TextABImageAB = TextAB | SpriteAB,
    TextToggle = TextA | ToggleA,
    SpriteToggle = SpriteA | ToggleA,
    TextSpriteToggle = TextSprite | ToggleA,
    ToggleAB = ToggleA | ToggleB,
    /// <summary>Despite its name, this contains a picture and no toggle. The number is fixed.</summary>
    ToggleFont = SpriteA | Font,
}

static class FieldsTypeMapping
{
    /// <summary>Returns the parts that the exercise kind requires, besides those that the type of field requires.</summary>
    public static QuizFieldDataType Required(IEnumerable<FieldsValidation>? inValidation) =>
        (inValidation ?? []).Where(static part => part.isRequired).Aggregate(QuizFieldDataType.None, static (all, part) => all | part.name switch
        {
            "Text" or "TextA" or "Paragraph" => QuizFieldDataType.TextA,
            "TextB" => QuizFieldDataType.TextB,
            "Icon" or "IconA" => QuizFieldDataType.SpriteA,
            "IconB" => QuizFieldDataType.SpriteB,
            "Toggle" => QuizFieldDataType.ToggleA,
            "Voice" => QuizFieldDataType.VoiceA,
            _ => QuizFieldDataType.None,
        });
}
