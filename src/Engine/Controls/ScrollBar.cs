/*
 * Turns presses and drags into the view's scroll position; the view then calls Show, which moves
 * the handle.
 */
using System.Numerics;

namespace Norvel.Engine;

/// <summary>Shows which part of a scroll view's content is visible, and scrolls it. The bar is hidden while the whole content is visible.</summary>
public sealed class ScrollBar : Component, IPointerDown, IDragged
{
    const float Smallest = 0.08f;

    /// <summary>
    /// Fractions of the track: the handle's length, and how far from the handle's lower end the
    /// pointer holds it.
    /// </summary>
    float part = 1, grip;

    public ScrollView View { get; set; } = null!;
    public RectTransform Handle { get; set; } = null!;

    int Along => View.HorizontalBar == this ? 0 : 1;

    internal void Show(float inPart, float inPosition)
    {
        Object.Active = inPart < 1;
        part = Math.Max(Smallest, inPart);
        // Content dragged beyond its edge gives positions outside 0 to 1, but the handle stays on
        // the track.
        var from = Math.Clamp(inPosition, 0, 1) * (1 - part);
        Vector2 min = Vector2.Zero, max = Vector2.One;
        min[Along] = from;
        max[Along] = from + part;
        Handle.AnchorMin = min;
        Handle.AnchorMax = max;
    }

    float At(PointerEvent inEvent) => (Rect.ToLocal(inEvent.Position)[Along] - Rect.Min[Along]) / Math.Max(1, Rect.Size[Along]);

    public void OnPointerDown(PointerEvent inEvent)
    {
        var from = Handle.AnchorMin[Along];
        grip = At(inEvent) - from;
        if (grip >= 0 && grip <= part) return;
        // Centres the handle on the pointer: with part 0.2, a press at 0.7 gives (0.7 - 0.1) / 0.8
        // = 0.75, so the handle spans 0.6 to 0.8.
        grip = part / 2;
        OnDrag(inEvent);
    }

    public void OnDrag(PointerEvent inEvent)
    {
        var position = Math.Clamp((At(inEvent) - grip) / (1 - part), 0, 1);
        if (Along == 0) View.HorizontalPosition = position;
        else View.VerticalPosition = position;
    }
}
