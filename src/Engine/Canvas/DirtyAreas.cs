using SkiaSharp;

namespace Norvel.Engine;

/// <summary>
/// The parts of the window that have to be drawn again. They are a few rectangles, so that two
/// small changes in opposite corners don't redraw everything between them.
/// </summary>
sealed class DirtyAreas
{
    const int Most = 6;
    // Pixels that may be redrawn without need. A further rectangle must save more than that, because it costs another pass over all graphics.
    const long Slack = 4096;

    readonly SKRectI[] areas = new SKRectI[Most];
    int count;

    public ReadOnlySpan<SKRectI> All => areas.AsSpan(0, count);

    public void Clear() => count = 0;

    public void Add(SKRectI inArea)
    {
        if (inArea.Width <= 0 || inArea.Height <= 0) return;
        while (Nearest(inArea) is var (nearest, waste) && (waste <= Slack || count == Most))
        {
            inArea = SKRectI.Union(areas[nearest], inArea);
            areas[nearest] = areas[--count];
        }
        areas[count++] = inArea;
    }

    /// <summary>Returns the rectangle whose union with this one adds the fewest pixels that belong to neither.</summary>
    (int index, long waste)? Nearest(SKRectI inArea)
    {
        (int index, long waste)? best = null;
        for (var i = 0; i < count; i++)
        {
            var waste = Pixels(SKRectI.Union(areas[i], inArea)) - Pixels(areas[i]) - Pixels(inArea);
            if (best == null || waste < best.Value.waste) best = (i, waste);
        }
        return best;
    }

    static long Pixels(SKRectI inArea) => (long)inArea.Width * inArea.Height;
}
