using SkiaSharp;

namespace Norvel.Ui.Scenery;

/// <summary>
/// A picture that moves slightly all the time. It is drawn once into an image, which is then
/// stretched and turned: drawing its shapes in every frame would take many times as long.
/// </summary>
public sealed class Cutout : Graphic
{
    /// <summary>The image has a higher resolution than the screen, so that it stays sharp when it is drawn between whole pixels.</summary>
    const float Reserve = 1.3f;

    static readonly SKSamplingOptions smooth = new(SKFilterMode.Linear);

    Picture? picture;
    SKImage? image;
    (Picture? picture, SKSizeI size) imageOf;

    public Cutout() => Hittable = false;

    /// <summary>
    /// The figure that this picture is a part of. The image's resolution follows the scale of the figure, not the small movements of the part.
    /// </summary>
    internal RectTransform? Owner { get; init; }

    /// <summary>True for one plain shape, which is drawn in every frame. For a large shape that is faster than turning its image.</summary>
    public bool IsPlain { get; init; }

    public Picture? Picture { get => picture; set => Set(ref picture, value); }

    protected override void Draw(SKCanvas inCanvas, SKSize inSize, float inAlpha)
    {
        if (!picture.IsAlive() || inSize.Width <= 0 || inSize.Height <= 0) return;
        var alpha = inAlpha * Color.Alpha / 255;
        if (alpha <= 0) return;
        var frame = new SKRect(0, 0, inSize.Width, inSize.Height).AspectFit(new SKSize(picture.Width, picture.Height));
        if (IsPlain)
        {
            DrawPlain(inCanvas, picture, frame, alpha);
            return;
        }
        var detail = Reserve * Host.Display.PixelsPerUnit * Step((Owner ?? Rect).WorldScale.X);
        var size = new SKSizeI((int)MathF.Ceiling(frame.Width * detail), (int)MathF.Ceiling(frame.Height * detail));
        if (size.Width < 1 || size.Height < 1) return;
        if (image == null || imageOf != (picture, size)) Keep(picture, size);
        // A transparent pixel around the image gives it smooth edges when it is turned.
        frame.Inflate(frame.Width / size.Width, frame.Height / size.Height);
        inCanvas.DrawImage(image, frame, smooth, alpha >= 1 ? null : Host.Display.Paints.Layer(alpha));
    }

    void DrawPlain(SKCanvas inCanvas, Picture inPicture, SKRect inFrame, float inAlpha)
    {
        if (inAlpha < 1) inCanvas.SaveLayer(inFrame, Host.Display.Paints.Layer(inAlpha));
        inPicture.DrawOnce(inCanvas, inFrame);
        if (inAlpha < 1) inCanvas.Restore();
    }

    /// <summary>
    /// Rounds the scale to a power of two. An object that appears with an animation has many scales, and shouldn't need a new image for each.
    /// </summary>
    static float Step(float inScale)
    {
        var scale = MathF.Abs(inScale);
        return scale is > 0.01f and < 100 ? MathF.Pow(2, MathF.Ceiling(MathF.Log2(scale) - 0.15f)) : 1;
    }

    void Keep(Picture inPicture, SKSizeI inSize)
    {
        image?.Dispose();
        using var surface = SKSurface.Create(new SKImageInfo(inSize.Width + 2, inSize.Height + 2));
        inPicture.DrawOnce(surface.Canvas, SKRect.Create(1, 1, inSize.Width, inSize.Height));
        image = surface.Snapshot();
        imageOf = (inPicture, inSize);
    }

    protected override void OnDestroyed() => image?.Dispose();
}
