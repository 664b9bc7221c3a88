using System.Numerics;
using SkiaSharp;

namespace Norvel.Exercises;

/// <summary>
/// Covers a question card whose pieces must not be moved or chosen. Long content still scrolls, and parts with <see cref="StillTells"/> can still be
/// heard or enlarged by a tap.
/// </summary>
public sealed class ExerciseLock : Graphic, IScrolled, IPointerDown, IPointerClick, IDragged
{
    ScrollView? held;

    /// <summary>Whether the lock blocks everything, including scrolling and taps.</summary>
    public bool IsTight { get; set; }

    SceneObject Card => Object.Parent!;

    protected override void Draw(SKCanvas inCanvas, SKSize inSize, float inAlpha) { }

    // Scroll bars and the buttons of the question header stay free, so that pointer and Tab key still reach them.
    protected override bool Covers(Vector2 inLocal)
    {
        var place = Rect.ToWorld(inLocal);
        return IsTight || !Card.GetAll<ScrollBar>().Concat<Component>(Card.Get<QuestionCard>()!.questionHeader.Object.GetAll<Button>()).Any(part => part.Rect.Contains(place));
    }

    // Returns the scroll view at a position. In the enlarged view of a question, this may be the one around the whole card.
    ScrollView? ViewAt(Vector2 inPlace) =>
        IsTight ? null : Card.GetAll<ScrollView>().LastOrDefault(view => view.Enabled && view.Rect.Contains(inPlace)) ?? Card.GetUpwards<ScrollView>();

    public void OnScroll(Vector2 inSteps) => ViewAt(Host.Input.Position)?.OnScroll(inSteps);
    public void OnPointerDown(PointerEvent inEvent) => ViewAt(inEvent.Position)?.OnPointerDown(inEvent);

    public void OnPointerClick(PointerEvent inEvent)
    {
        if (IsTight || inEvent.IsDragging) return;
        Card.GetAll<StillTells>().LastOrDefault(thing => thing.Rect.Contains(inEvent.Position) && !SlotFinder.IsHidden(thing.Rect))?.Press();
    }

    public float DragDistance(PointerEvent inEvent) => ViewAt(inEvent.PressPosition)?.DragDistance(inEvent) ?? float.PositiveInfinity;

    public void OnDragBegin(PointerEvent inEvent)
    {
        held = ViewAt(inEvent.PressPosition);
        held?.OnDragBegin(inEvent);
    }

    public void OnDrag(PointerEvent inEvent) => held?.OnDrag(inEvent);
    public void OnDragEnd(PointerEvent inEvent) => held?.OnDragEnd(inEvent);
}
