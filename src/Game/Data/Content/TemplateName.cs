namespace Norvel.Data;

/// <summary>The kinds of exercise screens. Questions don't contain these numbers, but a <see cref="TemplateModel.id"/>.</summary>
public enum TemplateName
{
    SortingPhrases, SelectPhrases, TrueOrFalse, SelectPictures, SortingPictures, ConnectImageToImage, ConnectTextToText,
    ConnectImageToText, CompleteParagraphByWriting, CompleteParagraphBySentence, CorrectMistake, InstallOnPicture, WriteOnPicture,
    SelectNumber, SelectSentence, InstallPhrase, InstallInputPhrase, CorrectWrongWithWord, Writing, NumericalExpression,
    MathApproach, SortingNumbers, WriteWord, DirectionArrows, TableC1, DragLetterFormWord, WriteExplanation, WriteExplanationV2,
    WriteNumber, CreateSummary, SelectWord, MatchCards, CrossWords, DisassembleSentence, FillInTables, CompleteFields, ViewImage,
    ForTesting, ReadText, ViewPDF, Story, TrueFalseImage, DragAllOptions, SelectAudioTemplate, SelectZoneTemplate,
    AudioToTextTemplate, SelectImageDialogTemplate, ConnectFontPhrasesTemplate, CompleteDialogPhraseTemplate,
    InstallPhraseDialogTemplate, SelectOnImageTemplate, CompleteLeftAlignedImageFieldsTemplate, DragMultipleImageTemplate,
    WriteOnPictures,
}

/// <summary>The groups of the template picker.</summary>
public enum TemplatesCategories
{
    Sorting, Connecting, Correcting, Tables, Selecting, Installing, Calculation, CompleteFields, OtherTemplates,
}

/// <summary>The look of an exercise in the exercise list.</summary>
public enum ExerciseButtonType { Index = 0, Image = 1, Text = 2, Story = 3, Exam = 4 }
