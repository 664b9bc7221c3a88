/*
 * Draws the ribbon in three layers: the ends, then the rectangle over their inner parts, then a
 * darker triangle below each lower corner, where the ribbon folds back. Draw has Trace build the
 * two paths at first use and after a change of size, and otherwise reuses them. Trace and
 * OnDestroyed release the previous paths through Forget.
 */
using SkiaSharp;

namespace Norvel.Rewards.AfterPlay;

/// <summary>A white ribbon whose ends are folded behind it. Its text fills the rectangle; the ends reach beyond it.</summary>
public sealed class Banner : Graphic
{
    const float Tail = 100, Notch = 45, Fold = 80, Drop = 24;

    static readonly SKColor tail = new(0xFFD3DAEA), fold = new(0xFFA9B2CF);

    SKPath? tails, folds;
    SKSize drawnFor;

    public Banner()
    {
        Hittable = false;
        Color = SKColors.White;
    }

    protected override float Overhang => Tail;

    protected override void Draw(SKCanvas inCanvas, SKSize inSize, float inAlpha)
    {
        if (tails == null || drawnFor != inSize) Trace(inSize);
        var paints = Host.Display.Paints;
        inCanvas.DrawPath(tails, paints.Fill(tail, inAlpha));
        inCanvas.DrawRect(0, 0, inSize.Width, inSize.Height, paints.Fill(Color, inAlpha));
        inCanvas.DrawPath(folds, paints.Fill(fold, inAlpha));
    }

    void Trace(SKSize inSize)
    {
        Forget();
        drawnFor = inSize;
        using SKPathBuilder ends = new(), shades = new();
        float low = inSize.Height, lowest = low + Drop;
        // The second value points outwards: -1 at the left edge, 1 at the right. With a height of
        // 100, the left end spans x from -100 to 80 and y from 24 to 124, and its notch reaches in
        // to (-55, 74).
        foreach (var (edge, way) in (ReadOnlySpan<(float, float)>)[(0, -1), (inSize.Width, 1)])
        {
            Add(ends, (edge + way * Tail, Drop), (edge - way * Fold, Drop), (edge - way * Fold, lowest), (edge + way * Tail, lowest), (edge + way * (Tail - Notch), (Drop + lowest) / 2));
            Add(shades, (edge, low), (edge - way * Fold, low), (edge - way * Fold, lowest));
        }
        (tails, folds) = (ends.Detach(), shades.Detach());
    }

    static void Add(SKPathBuilder inPath, params ReadOnlySpan<(float x, float y)> inPoints)
    {
        inPath.MoveTo(inPoints[0].x, inPoints[0].y);
        foreach (var (x, y) in inPoints[1..]) inPath.LineTo(x, y);
        inPath.Close();
    }

    void Forget()
    {
        tails?.Dispose();
        folds?.Dispose();
    }

    protected override void OnDestroyed() => Forget();
}
