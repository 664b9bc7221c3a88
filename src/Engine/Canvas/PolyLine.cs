using System.Numerics;
using SkiaSharp;

namespace Norvel.Engine;

/// <summary>A line through points, which are relative to the pivot, with y pointing up.</summary>
public sealed class PolyLine : Graphic
{
    // The curves that Join draws, from (0, 0) to (1, 1): the first leaves and arrives horizontally, the second vertically.
    static readonly SKPath across = Bent(0.5f, 0, 0.5f, 1), upwards = Bent(0, 0.5f, 1, 0.5f);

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

    /// <summary>Whether a line of exactly four points is drawn as a curve: start, two control points, end.</summary>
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

    /// <summary>Draws a curve between two points that leaves and arrives horizontally, or vertically. The ends may move in every frame.</summary>
    public void Join(Vector2 inFrom, Vector2 inTo, bool inAcross)
    {
        var middle = (inFrom + inTo) / 2;
        var (leave, arrive) = inAcross ? (inFrom with { X = middle.X }, inTo with { X = middle.X }) : (inFrom with { Y = middle.Y }, inTo with { Y = middle.Y });
        if (points.Length != 4) points = new Vector2[4];
        else if (points[0] == inFrom && points[1] == leave && points[2] == arrive && points[3] == inTo) return;
        (points[0], points[1], points[2], points[3]) = (inFrom, leave, arrive, inTo);
        reach = MathF.Max(MathF.Max(MathF.Abs(inFrom.X), MathF.Abs(inFrom.Y)), MathF.Max(MathF.Abs(inTo.X), MathF.Abs(inTo.Y)));
        path ??= new SKPath();
        var way = inTo - inFrom;
        (inAcross ? across : upwards).Transform(new SKMatrix(way.X, 0, inFrom.X, 0, -way.Y, -inFrom.Y, 0, 0, 1), path);
        Redraw();
    }

    static SKPath Bent(float inX1, float inY1, float inX2, float inY2)
    {
        using var path = new SKPathBuilder();
        path.MoveTo(0, 0);
        path.CubicTo(inX1, inY1, inX2, inY2, 1, 1);
        return path.Detach();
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
