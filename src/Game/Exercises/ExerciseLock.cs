using System.Numerics;
using SkiaSharp;

namespace Norvel.Exercises;

/// <summary>Lies over a card whose pieces nobody may move or choose. What is too long for its room still scrolls, and <see cref="StillTells"/> says what can still be heard and seen from nearby.</summary>
public sealed class ExerciseLock : Graphic, IScrolled, IPointerDown, IPointerClick, IDragged
{
    ScrollView? held;

    /// <summary>Nothing at all is handed on.</summary>
    public bool IsTight { get; set; }

    SceneObject Card => Object.Parent!;

    protected override void Draw(SKCanvas inCanvas, SKSize inSize, float inAlpha) { }

    // These are pressed as ever, and the Tab key finds them.
    protected override bool Covers(Vector2 inLocal)
    {
        var place = Rect.ToWorld(inLocal);
        return IsTight || !Card.GetAll<ScrollBar>().Concat<Component>(Card.Get<QuestionCard>()!.questionHeader.Object.GetAll<Button>()).Any(part => part.Rect.Contains(place));
    }

    // Seen from nearby, the whole card lies in one that scrolls.
    ScrollView? ViewAt(Vector2 inPlace) =>
        IsTight ? null : Card.GetAll<ScrollView>().LastOrDefault(view => view.Enabled && view.Rect.Contains(inPlace)) ?? Card.GetUpwards<ScrollView>();

    public void OnScroll(Vector2 inSteps) => ViewAt(Host.Input.Position)?.OnScroll(inSteps);
    public void OnPointerDown(PointerEvent inEvent) => ViewAt(inEvent.Position)?.OnPointerDown(inEvent);

    public void OnPointerClick(PointerEvent inEvent)
    {
        if (IsTight || inEvent.IsDragging) return;
        Card.GetAll<StillTells>().LastOrDefault(thing => thing.Rect.Contains(inEvent.Position) && !SlotFinder.IsHidden(thing.Rect))?.Press();
    }

    public void OnDragBegin(PointerEvent inEvent)
    {
        held = ViewAt(inEvent.PressPosition);
        held?.OnDragBegin(inEvent);
    }

    public void OnDrag(PointerEvent inEvent) => held?.OnDrag(inEvent);
    public void OnDragEnd(PointerEvent inEvent) => held?.OnDragEnd(inEvent);
}
