/*
 * Translates between the type names held in stored fields and the kinds that the rest of the code
 * works with. QuizFieldModel keeps only the name and converts it again at each read of its QFType,
 * through which questions also search their fields by kind. The two conversions are separate
 * switches, so a new kind needs an entry in both. They aren't exact inverses: "toggleStaticText"
 * is read as Toggle, but Toggle is written as "checkBox".
 */
namespace Norvel.Data;

/// <summary>The kinds of fields in a question.</summary>
public enum QuizFieldsType
{
    /// <summary>
    /// The numbers follow from the order, from Text = 0 to ParentImage = 23, and NumericalType
    /// exposes them. So a new kind belongs at the end, because one inserted earlier shifts all that
    /// follow.
    /// </summary>
    Text, Image, Toggle, TextText, ImageImage, ImageText, ToggleText, ToggleImage, Paragraph, ImageABTextAB,
    /// <summary>
    /// ExtraWord and Tab_C1 have no type name, so each is written as "text" and comes back as Text.
    /// </summary>
    WordsGenerator, DecoysGenerator, ParentToggleTextField, ChildToggleText, ExtraWord, Tab_C1, ArrowsGenerator, DesignSelector,
    /// <summary>
    /// DesignSelector has no type name either, and is lost in the same way when it is stored.
    /// </summary>
    ParentText, Font, ToggleFont, ChildToggleImage, ToggleImageText, ParentImage,
}

/// <summary>Converts between the kinds of fields and the type names of stored fields. These names are case-sensitive.</summary>
public static class QuizFieldHelper
{
    /// <summary>
    /// Goes by the kind alone and doesn't look at a field's own isParent flag. A new parent kind
    /// has to be added here by hand, or it counts as an ordinary field.
    /// </summary>
    public static bool IsParent(QuizFieldsType inType) =>
        inType is QuizFieldsType.ParentText or QuizFieldsType.ParentToggleTextField or QuizFieldsType.ParentImage;

    /// <summary>An unknown or missing name stands for a plain text.</summary>
    public static QuizFieldsType GetQuizFieldType(string? inType) => inType switch
    {
        "imageStaticText" => QuizFieldsType.Image,
        "checkBox" or "toggleStaticText" => QuizFieldsType.Toggle,
        "textText" => QuizFieldsType.TextText,
        "imageImage" => QuizFieldsType.ImageImage,
        "textImage" => QuizFieldsType.ImageText,
        "textCheckBox" => QuizFieldsType.ToggleText,
        "imageCheckBox" => QuizFieldsType.ToggleImage,
        "paragraphetext" => QuizFieldsType.Paragraph,
        "TxtImgTxtImg" => QuizFieldsType.ImageABTextAB,
        "fieldMaker" or "paragraphetextbutton" => QuizFieldsType.WordsGenerator,
        "WrongfieldMaker" => QuizFieldsType.DecoysGenerator,
        "parenttextcheckbox" or "parentTextCheckBox" => QuizFieldsType.ParentToggleTextField,
        "childTextCheckBox" => QuizFieldsType.ChildToggleText,
        "networkArrows" => QuizFieldsType.ArrowsGenerator,
        "parentText" => QuizFieldsType.ParentText,
        "font" => QuizFieldsType.Font,
        "toggleFont" => QuizFieldsType.ToggleFont,
        "childToggleImage" => QuizFieldsType.ChildToggleImage,
        "toggleImageText" => QuizFieldsType.ToggleImageText,
        "parentImage" => QuizFieldsType.ParentImage,
        _ => QuizFieldsType.Text,
    };

    /// <summary>Some kinds have no type name. They are stored as plain texts, and loaded as such.</summary>
    public static string GetQuizFieldType(QuizFieldsType inType) => inType switch
    {
        QuizFieldsType.Image => "imageStaticText",
        QuizFieldsType.Toggle => "checkBox",
        QuizFieldsType.TextText => "textText",
        QuizFieldsType.ImageImage => "imageImage",
        QuizFieldsType.ImageText => "textImage",
        QuizFieldsType.ToggleText => "textCheckBox",
        QuizFieldsType.ToggleImage => "imageCheckBox",
        QuizFieldsType.Paragraph => "paragraphetext",
        QuizFieldsType.ImageABTextAB => "TxtImgTxtImg",
        QuizFieldsType.WordsGenerator => "fieldMaker",
        QuizFieldsType.DecoysGenerator => "WrongfieldMaker",
        QuizFieldsType.ParentToggleTextField => "parenttextcheckbox",
        QuizFieldsType.ChildToggleText => "childTextCheckBox",
        QuizFieldsType.ArrowsGenerator => "networkArrows",
        QuizFieldsType.ParentText => "parentText",
        QuizFieldsType.Font => "font",
        QuizFieldsType.ToggleFont => "toggleFont",
        QuizFieldsType.ChildToggleImage => "childToggleImage",
        QuizFieldsType.ToggleImageText => "toggleImageText",
        QuizFieldsType.ParentImage => "parentImage",
        _ => "text",
    };
}
