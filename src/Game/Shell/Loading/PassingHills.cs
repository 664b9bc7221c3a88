using SkiaSharp;

namespace Norvel.Shell.Loading;

/// <summary>
/// One of two strips that together show hills with lamps. Each strip draws every second section of 800 units. So it looks the same after it has
/// moved by two sections, and can then jump back unnoticed.
/// </summary>
public sealed class PassingHills : Graphic
{
    const float Width = 800, Height = 1080, Apart = 2 * Width, Copies = 3;

    static readonly (float x, float y, float radius, float foot)[] lamps = [(485, 553, 30, 694), (654, 511, 42, 672)];

    SKPath? far, near, lights;

    public PassingHills() => Hittable = false;

    protected override float Overhang => Apart * Copies;

    protected override void Draw(SKCanvas inCanvas, SKSize inSize, float inAlpha)
    {
        far ??= Hills(670, 829);
        near ??= Hills(945, 1020);
        lights ??= Lamps();
        var paints = Host.Display.Paints;
        for (var copy = -1; copy < Copies; copy++)
        {
            var saved = inCanvas.Save();
            inCanvas.Translate(copy * Apart, inSize.Height - Height);
            inCanvas.DrawPath(lights, paints.Fill(Color, inAlpha * 0.2f));
            inCanvas.DrawPath(far, paints.Fill(Color, inAlpha * 0.1f));
            inCanvas.DrawPath(near, paints.Fill(Color, inAlpha * 0.13f));
            inCanvas.RestoreToCount(saved);
        }
    }

    static SKPath Hills(float inCrest, float inTrough)
    {
        const float crest = 572, trough = crest - Width / 2, soft = 150;
        using var shape = new SKPathBuilder();
        // Each hill begins and ends at its lowest height, so that neighbouring sections join without a step.
        shape.MoveTo(trough, inTrough);
        shape.CubicTo(trough + soft, inTrough, crest - soft, inCrest, crest, inCrest);
        shape.CubicTo(crest + soft, inCrest, trough + Width - soft, inTrough, trough + Width, inTrough);
        shape.LineTo(trough + Width, Height);
        shape.LineTo(trough, Height);
        shape.Close();
        return shape.Detach();
    }

    static SKPath Lamps()
    {
        using var shape = new SKPathBuilder();
        foreach (var (x, y, radius, foot) in lamps)
        {
            shape.AddCircle(x, y, radius);
            shape.AddRoundRect(new SKRoundRect(new SKRect(x - radius * 0.6f, y - radius * 1.35f, x + radius * 0.6f, y - radius * 0.95f), 6));
            shape.AddRect(new SKRect(x - 4, y + radius, x + 4, foot));
        }
        return shape.Detach();
    }

    protected override void OnDestroyed()
    {
        far?.Dispose();
        near?.Dispose();
        lights?.Dispose();
    }
}
