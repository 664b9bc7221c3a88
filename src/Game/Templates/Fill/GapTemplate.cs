using Norvel.Exercises;
using Norvel.Exercises.Pieces;

namespace Norvel.Templates;

/// <summary>
/// The base of exercises in which pupils drag words from a tray into gaps. Words that belong in no gap must be created after all others.
/// </summary>
public abstract class GapTemplate : PlaceTemplate<DraggableParagraphBlock, SlotParagraphBlock>
{
    protected override bool Belongs(DraggableParagraphBlock inPiece, SlotParagraphBlock inSlot) => inPiece.Content == inSlot.CorrectSentence;
}
