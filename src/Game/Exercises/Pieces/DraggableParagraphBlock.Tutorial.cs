namespace Norvel.Exercises.Pieces;

partial class DraggableParagraphBlock
{
    /// <summary>As if a hand carried it there.</summary>
    internal void TravelTo(SlotParagraphBlock inSlot, float inSeconds)
    {
        Object.GetUpwards<PieceTray>()?.Lend(this);
        TravelTo(inSlot.Rect, inSeconds);
    }
}
