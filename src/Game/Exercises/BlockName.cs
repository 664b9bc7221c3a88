/*
 * Lists the kinds of answer pieces. BlocksSystem keeps one queue for each value, and
 * ExerciseAssets finds the function that builds a piece by the text of its name.
 */
namespace Norvel.Exercises;

/// <summary>The kinds of answer pieces. Their numbers must not change.</summary>
public enum BlockName
{
    /// <summary>
    /// No name has an explicit value, so its number is its position: SelectablePhrase is 0,
    /// ConnectImage is 9. A name inserted here would shift all later ones.
    /// </summary>
    SelectablePhrase, DraggablePhrase, SquareSlot, ExpressionBlock, SelectableImage, SelectableNumber, DragImage, DragNumber, DragPhrase,
    ConnectImage, CurvedLine, ConnectPhrase, InputFieldBlock, DynamicSelectablePhrase, WordBlock, PhraseBlock, ImageConnectBlock, ConnectBlock,
    LetterBlock, WordLetterBlock, ArrowBlock, ColSelect1ImageBlock, DragLetter, LetterSlot, SelectableArrow, TextImage, CardBlock,
    SelectableWord, ParagraphInputField, ParagraphStaticWord, ColumnBlock, DragOption, CaseBlock, LinkedZoneHolder, ParagraphStaticSlot,
    ParagraphDraggableBlock, DraggableSeparatorBlock, StaticSentenceBlock, SlotSeparatorBlock, EmptyLine, CharacterInputBlock,
    EmptyCharacterBlock, SlotDragImage, DragOptionBlock, SelectableAudioBlock, SelectableDragZone, DialogBlock, DraggableOption,
    SlotDropBlock, DragAnswerBlocksHolder, DraggableImageBlock,
}
