using Norvel.Engine;

namespace Norvel.Exercises.Pieces;

partial class DraggableParagraphBlock
{
    /// <summary>As if a hand carried it there.</summary>
    internal void TravelTo(SlotParagraphBlock inSlot, float inSeconds)
    {
        Object.GetUpwards<PieceTray>()?.Lend(this);
        Lift();
        Host.Tweens.To(Rect, () => Rect.Position, place => Rect.Position = place, inSlot.Rect.ToWorld(inSlot.Rect.Center), inSeconds).Ease(EaseType.SineEaseInOut);
    }
}
