using SkiaSharp;

namespace Norvel.Engine;

/// <summary>Paints that all graphics share. A returned paint must be used at once, because the next call may change it.</summary>
public sealed class Paints
{
    readonly SKPaint fill = new() { IsAntialias = true };
    readonly SKPaint stroke = new() { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeJoin = SKStrokeJoin.Round };
    readonly SKPaint layer = new();
    readonly Dictionary<float, SKPaint> blurs = [];

    static SKColor Faded(SKColor inColor, float inAlpha) =>
        inAlpha >= 1 ? inColor : inColor.WithAlpha((byte)(inColor.Alpha * Math.Clamp(inAlpha, 0, 1) + 0.5f));

    public SKPaint Fill(SKColor inColor, float inAlpha)
    {
        fill.Color = Faded(inColor, inAlpha);
        return fill;
    }

    public SKPaint Stroke(SKColor inColor, float inAlpha, float inWidth, SKPathEffect? inEffect = null)
    {
        stroke.Color = Faded(inColor, inAlpha);
        stroke.StrokeWidth = inWidth;
        stroke.PathEffect = inEffect;
        // Round ends would close the gaps between dashes.
        stroke.StrokeCap = inEffect == null ? SKStrokeCap.Round : SKStrokeCap.Butt;
        return stroke;
    }

    public SKPaint Blurred(SKColor inColor, float inAlpha, float inBlur)
    {
        if (!blurs.TryGetValue(inBlur, out var paint))
            blurs[inBlur] = paint = new SKPaint { IsAntialias = true, MaskFilter = inBlur > 0 ? SKMaskFilter.CreateBlur(SKBlurStyle.Normal, inBlur / 2) : null };
        paint.Color = Faded(inColor, inAlpha);
        return paint;
    }

    /// <summary>Returns a paint that draws a whole layer at less than full opacity.</summary>
    public SKPaint Layer(float inAlpha)
    {
        layer.Color = SKColors.White.WithAlpha((byte)(Math.Clamp(inAlpha, 0, 1) * 255 + 0.5f));
        return layer;
    }
}
