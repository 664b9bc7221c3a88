using SkiaSharp;

namespace Norvel.Ui.Scenery;

/// <summary>
/// A light that fades towards the edge, or a vignette that grows stronger towards it,
/// in this object's colour. In a rectangle that isn't square, it becomes an ellipse.
/// </summary>
public sealed class Shine : Graphic
{
    /// <summary>The image's side in pixels. Such a soft picture needs no more.</summary>
    const int Side = 128;

    static readonly SKSamplingOptions smooth = new(SKFilterMode.Linear);

    SKImage? image;
    SKColor imageColour;

    public Shine() => Hittable = false;

    public bool IsVignette { get; init; }

    protected override void Draw(SKCanvas inCanvas, SKSize inSize, float inAlpha)
    {
        if (image == null || imageColour != Color) Make();
        inCanvas.DrawImage(image, new SKRect(0, 0, inSize.Width, inSize.Height), smooth, inAlpha >= 1 ? null : Host.Display.Paints.Layer(inAlpha));
    }

    /// <summary>Creates the image in its final colour. To colour it while it is stretched over the window would take twenty times as long.</summary>
    void Make()
    {
        image?.Dispose();
        using var surface = SKSurface.Create(new SKImageInfo(Side, Side, SKColorType.Bgra8888, SKAlphaType.Premul));
        const float half = Side / 2f;
        var clear = Color.WithAlpha(0);
        // The vignette begins inside the edge and is complete beyond the corners.
        using var shader = IsVignette
            ? SKShader.CreateRadialGradient(new SKPoint(half, half), half * 1.6f, [clear, Color], [0.37f, 1], SKShaderTileMode.Clamp)
            : SKShader.CreateRadialGradient(new SKPoint(half, half), half, [Color, clear], SKShaderTileMode.Clamp);
        using var paint = new SKPaint { Shader = shader };
        surface.Canvas.DrawPaint(paint);
        image = surface.Snapshot();
        imageColour = Color;
    }

    protected override void OnDestroyed() => image?.Dispose();
}
