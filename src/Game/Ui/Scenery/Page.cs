using System.Numerics;
using SkiaSharp;

namespace Norvel.Ui.Scenery;

/// <summary>
/// Places objects by the units of a drawing, with y pointing down. Their anchors are fractions of the drawing, so that they follow its size.
/// </summary>
static class Page
{
    public static readonly SKRect Scene = SKRect.Create(1920, 1080);

    public static Vector2 PointOf(SKRect inPage, float inX, float inY) => new((inX - inPage.Left) / inPage.Width, 1 - (inY - inPage.Top) / inPage.Height);

    public static T Lay<T>(this T inThing, SKRect inPage, SKRect inBounds, SKPoint? inPivot = null) where T : Component
    {
        inThing.Rect.Lay(inPage, inBounds, inPivot);
        return inThing;
    }

    /// <param name="inPivot">The point around which the object turns and grows; its middle if left out.</param>
    public static void Lay(this RectTransform inRect, SKRect inPage, SKRect inBounds, SKPoint? inPivot = null)
    {
        if (inBounds.IsEmpty) return;
        var pivot = inPivot ?? new SKPoint(inBounds.MidX, inBounds.MidY);
        inRect.AnchorMin = PointOf(inPage, inBounds.Left, inBounds.Bottom);
        inRect.AnchorMax = PointOf(inPage, inBounds.Right, inBounds.Top);
        inRect.SizeDelta = Vector2.Zero;
        inRect.Pivot = new Vector2((pivot.X - inBounds.Left) / inBounds.Width, (inBounds.Bottom - pivot.Y) / inBounds.Height);
    }

    public static SKRect Around(float inX, float inY, float inRadius) => SKRect.Create(inX - inRadius, inY - inRadius, 2 * inRadius, 2 * inRadius);
}
