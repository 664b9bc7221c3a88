using Norvel.Engine;
using SkiaSharp;

namespace Norvel.Ui.Scenery;

/// <summary>
/// Light that fades towards the edge, or a vignette that grows towards it, in its colour. It fills its rectangle, as an
/// ellipse where that is not square.
/// </summary>
public sealed class Shine : Graphic
{
    /// <summary>So soft a picture needs no more.</summary>
    const int Side = 128;

    static readonly SKSamplingOptions smooth = new(SKFilterMode.Linear);

    SKImage? image;

    public Shine() => Hittable = false;

    public bool IsVignette { get; init; }

    protected override void Draw(SKCanvas inCanvas, SKSize inSize, float inAlpha)
    {
        image ??= Make();
        inCanvas.DrawImage(image, new SKRect(0, 0, inSize.Width, inSize.Height), smooth, Host.Display.Paints.Fill(Color, inAlpha));
    }

    SKImage Make()
    {
        using var surface = SKSurface.Create(new SKImageInfo(Side, Side, SKColorType.Alpha8));
        const float half = Side / 2f;
        // The vignette begins inside the edge and is full beyond the corners.
        using var shader = IsVignette
            ? SKShader.CreateRadialGradient(new SKPoint(half, half), half * 1.6f, [SKColors.Transparent, SKColors.Black], [0.37f, 1], SKShaderTileMode.Clamp)
            : SKShader.CreateRadialGradient(new SKPoint(half, half), half, [SKColors.Black, SKColors.Transparent], SKShaderTileMode.Clamp);
        using var paint = new SKPaint { Shader = shader };
        surface.Canvas.DrawPaint(paint);
        return surface.Snapshot();
    }

    protected override void OnDestroyed() => image?.Dispose();
}
