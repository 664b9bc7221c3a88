using System.Numerics;
using SkiaSharp;

namespace Norvel.Engine;

/// <summary>A line through points that are given relative to the pivot, y up.</summary>
public sealed class PolyLine : Graphic
{
    readonly SKPathBuilder builder = new();
    Vector2[] points = [];
    SKPath? path;
    float thickness = 4;
    float reach;
    bool curved;

    public PolyLine()
    {
        Hittable = false;
        Color = SKColors.Black;
    }

    public float Thickness { get => thickness; set => Set(ref thickness, value); }

    /// <summary>Four points are taken as a curve: start, two control points, end.</summary>
    public bool Curved { get => curved; set { Set(ref curved, value); Forget(); } }

    public IReadOnlyList<Vector2> Points
    {
        get => points;
        set
        {
            points = [.. value];
            reach = points.Length == 0 ? 0 : points.Max(static p => MathF.Max(MathF.Abs(p.X), MathF.Abs(p.Y)));
            Forget();
        }
    }

    void Forget()
    {
        path?.Dispose();
        path = null;
        Redraw();
    }

    protected internal override float Overhang => reach + thickness;

    protected internal override void Draw(SKCanvas inCanvas, SKSize inSize, float inAlpha)
    {
        if (points.Length < 2) return;
        path ??= Trace();
        inCanvas.Save();
        inCanvas.Translate(-Rect.Min.X, Rect.Max.Y);
        inCanvas.DrawPath(path, Host.Display.Paints.Stroke(Color, inAlpha, thickness));
        inCanvas.Restore();
    }

    SKPath Trace()
    {
        builder.Reset();
        builder.MoveTo(points[0].X, -points[0].Y);
        if (curved && points.Length == 4)
            builder.CubicTo(points[1].X, -points[1].Y, points[2].X, -points[2].Y, points[3].X, -points[3].Y);
        else
            for (var i = 1; i < points.Length; i++) builder.LineTo(points[i].X, -points[i].Y);
        return builder.Detach();
    }

    protected internal override void OnDestroyed()
    {
        path?.Dispose();
        builder.Dispose();
    }
}
