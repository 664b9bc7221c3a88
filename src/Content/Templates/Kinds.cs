/*
 * Gives names to the numbers that templates.json uses for field types and exercise kinds, and
 * turns a field type into its written form. Both enums count up from 0 without explicit values, so
 * a member's position is its number. GetText uses that number as an index into a table kept in the
 * same order.
 */
namespace Norvel.Content.Templates;

/// <summary>What a field holds; the numbers are those of templates.json.</summary>
enum FieldKind
{
    /// <summary>
    /// A member put in the middle would shift the numbers behind it; a new one belongs at the end,
    /// with its text at the end of Written.
    /// </summary>
    Text, Image, Toggle, TextText, ImageImage, ImageText, ToggleText, ToggleImage, Paragraph, ImageABTextAB,
    WordsGenerator, DecoysGenerator, ParentToggleTextField, ChildToggleText, ExtraWord, Tab_C1, ArrowsGenerator,
    DesignSelector, ParentText, Font, ToggleFont, ChildToggleImage, ToggleImageText, ParentImage,
}

static class FieldKinds
{
    /// <summary>
    /// One text for each FieldKind, in its order: ToggleText is 6 and gives "textCheckBox". Text,
    /// ExtraWord and DesignSelector share "text", so a text doesn't lead back to one kind.
    /// </summary>
    static readonly string[] Written =
    [
        "text", "imageStaticText", "checkBox", "textText", "imageImage", "textImage", "textCheckBox", "imageCheckBox", "paragraphetext", "TxtImgTxtImg",
        "fieldMaker", "WrongfieldMaker", "parenttextcheckbox", "childTextCheckBox", "text", "checkBox", "networkArrows",
        "text", "parentText", "font", "toggleFont", "childToggleImage", "toggleImageText", "parentImage",
    ];

    /// <summary>
    /// A number outside the table throws IndexOutOfRangeException.
    /// </summary>
    public static string GetText(this FieldKind inKind) => Written[(int)inKind];
}

/// <summary>The exercise kinds under the names that the chapter files use; the numbers are those of templates.json.</summary>
enum TemplateKind
{
    /// <summary>
    /// Position counts here too: SortingPhrases is 0, SelectPictures 3.
    /// </summary>
    SortingPhrases, SelectPhrases, TrueOrFalse, SelectPictures, SortingPictures, ConnectImageToImage, ConnectTextToText, ConnectImageToText,
    CompleteParagraphByWriting, CompleteParagraphBySentence, CorrectMistake, InstallOnPicture, WriteOnPicture, SelectNumber, SelectSentence,
    InstallPhrase, InstallInputPhrase, CorrectWrongWithWord, Writing, NumericalExpression, MathApproach, SortingNumbers, WriteWord, DirectionArrows,
    TableC1, DragLetterFormWord, WriteExplanation, WriteExplanationV2, WriteNumber, CreateSummary, SelectWord, MatchCards, CrossWords,
    DisassembleSentence, FillInTables, CompleteFields, ViewImage, ForTesting, ReadText, ViewPDF, Story, TrueFalseImage, DragAllOptions,
    SelectAudioTemplate, SelectZoneTemplate, AudioToTextTemplate, SelectImageDialogTemplate, ConnectFontPhrasesTemplate, CompleteDialogPhraseTemplate,
    InstallPhraseDialogTemplate, SelectOnImageTemplate, CompleteLeftAlignedImageFieldsTemplate, DragMultipleImageTemplate, WriteOnPictures,
}
