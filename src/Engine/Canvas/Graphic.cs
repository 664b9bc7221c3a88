using System.Numerics;
using SkiaSharp;

namespace Norvel.Engine;

/// <summary>A component that is drawn inside its rectangle and can be hit there.</summary>
public abstract class Graphic : Component
{
    internal SKRectI DrawnArea;
    internal SKMatrix PixelMatrix;
    internal float DrawnAlpha;
    internal long ListedIn;
    internal ClipArea? Clip;
    internal bool Changed;
    SKColor color = SKColors.White;

    /// <summary>The main colour: the face of a box, the letters of a text, the tint of a picture.</summary>
    public SKColor Color { get => color; set => Set(ref color, value); }

    /// <summary>Whether the graphic takes taps. If this is false, they pass to the graphics beneath.</summary>
    public bool Hittable { get; set; } = true;

    /// <summary>
    /// Draws with the upper left corner at (0, 0) and y pointing down. It must not allocate memory: prepare paints when values change.
    /// </summary>
    protected internal abstract void Draw(SKCanvas inCanvas, SKSize inSize, float inAlpha);

    /// <summary>How far the drawing reaches beyond the rectangle (shadow, outline), in canvas units.</summary>
    protected internal virtual float Overhang => 0;

    /// <summary>Returns true when the graphic is opaque in this part of its rectangle, which has the coordinates of <see cref="Draw"/>.</summary>
    protected internal virtual bool Hides(SKRect inPart, SKSize inSize) => false;

    /// <summary>
    /// Returns true when the point, relative to the pivot, belongs to the shape. Override it for shapes that don't fill their rectangle.
    /// </summary>
    protected internal virtual bool Covers(Vector2 inLocal) => true;

    /// <summary>Draws the graphic again in the next frame. Call this when its look has changed.</summary>
    public void Redraw()
    {
        if (Changed || Object is null) return;
        Changed = true;
        Host.Display.GraphicChanged(this);
    }

    protected void Set<T>(ref T inField, T inValue)
    {
        if (EqualityComparer<T>.Default.Equals(inField, inValue)) return;
        inField = inValue;
        Redraw();
    }

    protected internal override void OnEnabled() => Host.Display.StructureChanged();
    protected internal override void OnDisabled() => Host.Display.StructureChanged();

    internal bool IsHit(Vector2 inWorld)
    {
        if (!Hittable || !Matrix3x2.Invert(Rect.World, out var inverse)) return false;
        var point = Vector2.Transform(inWorld, inverse);
        Vector2 min = Rect.Min, max = Rect.Max;
        return point.X >= min.X && point.X <= max.X && point.Y >= min.Y && point.Y <= max.Y && Covers(point);
    }
}
