using Norvel.Exercises;
using Norvel.Exercises.Pieces;

namespace Norvel.Templates;

/// <summary>Words to drag from a tray into gaps. Words that belong nowhere come after all others.</summary>
public abstract class GapTemplate : PlaceTemplate<DraggableParagraphBlock, SlotParagraphBlock>
{
    protected override bool Belongs(DraggableParagraphBlock inPiece, SlotParagraphBlock inSlot) => inPiece.Content == inSlot.CorrectSentence;
}
