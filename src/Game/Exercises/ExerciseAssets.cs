using Norvel.Exercises.Pieces;
using Norvel.Templates;

namespace Norvel.Exercises;

/// <summary>Everything that exercises are made of, by name. A new kind of exercise is one line here, and one for each new kind of piece.</summary>
static class ExerciseAssets
{
    /// <summary>By the references in "templates.json".</summary>
    static readonly Dictionary<string, Func<Builder, TemplateBase>> Templates = new()
    {
        [nameof(SelectPhrasesTemplate)] = SelectPhrasesTemplate.Build,
        [nameof(SelectNumberTemplate)] = SelectNumberTemplate.Build,
        [nameof(SelectImageTemplate)] = SelectImageTemplate.Build,
        [nameof(SelectSentenceTemplate)] = SelectSentenceTemplate.Build,
        [nameof(SelectAudioTemplate)] = SelectAudioTemplate.Build,
        [nameof(SelectZoneTemplate)] = SelectZoneTemplate.Build,
        [nameof(SelectOnImageTemplate)] = SelectOnImageTemplate.Build,
        [nameof(SelectImageDialogTemplate)] = SelectImageDialogTemplate.Build,
        [nameof(SelectWordsTemplate)] = SelectWordsTemplate.Build,
        [nameof(TrueOrFalseTemplate)] = TrueOrFalseTemplate.Build,
        [nameof(TrueOrFalseImageTemplate)] = TrueOrFalseImageTemplate.Build,
        [nameof(DisassembleSentenceTemplate)] = DisassembleSentenceTemplate.Build,
        [nameof(InstallPhraseTemplate)] = InstallPhraseTemplate.Build,
        [nameof(InstallPhraseDialogTemplate)] = InstallPhraseDialogTemplate.Build,
        [nameof(CompleteDialogPhraseTemplate)] = CompleteDialogPhraseTemplate.Build,
        [nameof(CorrectMistakeTemplate)] = CorrectMistakeTemplate.Build,
        [nameof(MatchCardsTemplate)] = MatchCardsTemplate.Build,
        [nameof(DirectionArrowsTemplate)] = DirectionArrowsTemplate.Build,
        [nameof(SortingPhrasesTemplate)] = SortingPhrasesTemplate.Build,
        [nameof(SortingImagesTemplate)] = SortingImagesTemplate.Build,
        [nameof(SortingNumbersTemplate)] = SortingNumbersTemplate.Build,
        [nameof(SelectByColumnOneTemplate)] = SelectByColumnOneTemplate.Build,
        [nameof(ConnectPhrasesTemplate)] = ConnectPhrasesTemplate.Build,
        [nameof(ConnectFontPhrasesTemplate)] = ConnectFontPhrasesTemplate.Build,
        [nameof(ConnectImageToTextTemplate)] = ConnectImageToTextTemplate.Build,
        [nameof(ConnectImagesTemplate)] = ConnectImagesTemplate.Build,
        [nameof(CompleteParagraphBySentences)] = CompleteParagraphBySentences.Build,
        [nameof(CompleteParagraphByWriting)] = CompleteParagraphByWriting.Build,
        [nameof(WriteOnPictureTemplate)] = WriteOnPictureTemplate.Build,
        [nameof(WriteOnPicturesTemplate)] = WriteOnPicturesTemplate.Build,
        [nameof(CrossWordTemplate)] = CrossWordTemplate.Build,
        [nameof(WriteWordTemplate)] = WriteWordTemplate.Build,
        [nameof(DragLetterFormWordTemplate)] = DragLetterFormWordTemplate.Build,
        [nameof(NumericalExpressionsTemplate)] = NumericalExpressionsTemplate.Build,
        [nameof(MathApproachTemplate)] = MathApproachTemplate.Build,
        [nameof(WriteExplanationTemplate)] = WriteExplanationTemplate.Build,
        [nameof(WriteNumberTemplate)] = WriteNumberTemplate.Build,
        [nameof(CompleteFieldsTemplate)] = CompleteFieldsTemplate.Build,
        [nameof(DragMultipleImageTemplate)] = DragMultipleImageTemplate.Build,
        [nameof(FillInTablesTemplate)] = FillInTablesTemplate.Build,
        [nameof(CreateSummaryTemplate)] = CreateSummaryTemplate.Build,
        [nameof(ViewImageTemplate)] = ViewImageTemplate.Build,
        [nameof(ForTestingTemplate)] = ForTestingTemplate.Build,
        [nameof(ReadTextTemplate)] = ReadTextTemplate.Build,
        [nameof(ViewPDFTemplate)] = ViewPDFTemplate.Build,
        [nameof(StoryTemplate)] = StoryTemplate.Build,
    };

    static readonly Dictionary<string, Func<Builder, BlockBase>> Pieces = new()
    {
        [nameof(BlockName.SelectablePhrase)] = SelectablePhraseBlock.Build,
        [nameof(BlockName.DynamicSelectablePhrase)] = SelectablePhraseBlock.Build,
        [nameof(BlockName.SelectableImage)] = SelectableImageBlock.Build,
        [nameof(BlockName.SelectableNumber)] = SelectableNumberBlock.Build,
        [nameof(BlockName.SelectableWord)] = SelectableWordBlock.Build,
        [nameof(BlockName.SelectableAudioBlock)] = SelectableAudioBlock.Build,
        [nameof(BlockName.SelectableDragZone)] = SelectableDragZone.Build,
        [nameof(BlockName.DialogBlock)] = DialogBlock.Build,
        [nameof(BlockName.StaticSentenceBlock)] = StaticSentenceBlock.Build,
        [nameof(BlockName.SlotSeparatorBlock)] = SlotSeparatorBlock.Build,
        [nameof(BlockName.DraggableSeparatorBlock)] = DraggableSeparatorBlock.Build,
        [nameof(BlockName.WordBlock)] = WordBlock.Build,
        [nameof(BlockName.CardBlock)] = SelectableCardBlock.Build,
        [nameof(BlockName.ArrowBlock)] = ArrowBlock.Build,
        [nameof(BlockName.ConnectPhrase)] = ConnectPhraseBlock.Build,
        [nameof(BlockName.SquareSlot)] = Slot.Build,
        [nameof(BlockName.DragImage)] = DragImageBlock.Build,
        [nameof(BlockName.DragNumber)] = DragNumberBlock.Build,
        [nameof(BlockName.ColSelect1ImageBlock)] = ColSelect1ImageBlock.Build,
        [nameof(BlockName.PhraseBlock)] = PhraseBlock.Build,
        [nameof(BlockName.ConnectBlock)] = ConnectBlock.Build,
        [nameof(BlockName.ImageConnectBlock)] = ImageConnectBlock.Build,
        [nameof(BlockName.ConnectImage)] = ConnectImageBlock.Build,
        [nameof(BlockName.CurvedLine)] = CurvedLineRenderer.Build,
        [nameof(BlockName.ParagraphStaticWord)] = StaticParagraphBlock.Build,
        [nameof(BlockName.ParagraphStaticSlot)] = SlotParagraphBlock.Build,
        [nameof(BlockName.ParagraphDraggableBlock)] = DraggableParagraphBlock.Build,
        [nameof(BlockName.DraggableOption)] = DraggableOption.Build,
        [nameof(BlockName.SlotDropBlock)] = SlotDropBlock.Build,
        [nameof(BlockName.DragAnswerBlocksHolder)] = DragAnswerBlocksHolder.Build,
        [nameof(BlockName.ColumnBlock)] = ColumnBlock.Build,
        [nameof(BlockName.CaseBlock)] = CaseBlock.Build,
        [nameof(BlockName.DragOption)] = DragOption.Build,
        [nameof(BlockName.ParagraphInputField)] = InputParagraphElement.Build,
        [nameof(BlockName.InputFieldBlock)] = InputFieldBlock.Build,
        [nameof(BlockName.DraggableImageBlock)] = DraggableImageBlock.Build,
        [nameof(BlockName.LetterBlock)] = LetterBlock.Build,
        [nameof(BlockName.LetterSlot)] = LetterSlot.Build,
        [nameof(BlockName.DragLetter)] = DragLetter.Build,
        [nameof(BlockName.ExpressionBlock)] = ExpressionBlock.Build,
        [nameof(BlockName.LinkedZoneHolder)] = LinkedZoneHolder.Build,
        [nameof(BlockName.TextImage)] = TextImageBlock.Build,
        [nameof(BlockName.EmptyLine)] = EmptyLine.Build,
        [nameof(BlockName.CharacterInputBlock)] = CharacterInputBlock.Build,
        [nameof(BlockName.EmptyCharacterBlock)] = EmptyCharacterBlock.Build,
    };

    public static IEnumerable<string> References => Templates.Keys;

    /// <summary>Why a kind can't be played that nobody has built, or that was built under another name.</summary>
    /// <param name="inKnown">All references that "templates.json" names.</param>
    /// <returns>Null when there is a line for it.</returns>
    public static string? WhatIsMissing(string inReference, IEnumerable<string> inKnown)
    {
        if (Templates.ContainsKey(inReference)) return null;
        var strangers = string.Join(", ", References.Except(inKnown));
        return $"{inReference} has no line in {nameof(ExerciseAssets)}" + (strangers.Length > 0 ? $"; no kind in templates.json has the reference {strangers}" : "");
    }

    public static string KeyOf(BlockName inName) =>
        Pieces.ContainsKey(inName.ToString()) ? KeyOf(inName.ToString()) : throw new InvalidOperationException($"The piece {inName} has no line in {nameof(ExerciseAssets)}");
    static string KeyOf(string inName) => "Piece " + inName;

    public static void Register(AssetCatalogue inAssets)
    {
        foreach (var (reference, layout) in Templates) inAssets.AddPrefab(reference, layout);
        foreach (var (name, layout) in Pieces) inAssets.AddPrefab(KeyOf(name), layout);
    }
}
