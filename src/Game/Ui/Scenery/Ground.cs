using SkiaSharp;

namespace Norvel.Ui.Scenery;

/// <summary>
/// The part of a background that doesn't move. It is stored as one opaque image in its size on the screen, so that drawing it is only a copy.
/// </summary>
sealed class Ground : Graphic
{
    static readonly SKSamplingOptions smooth = new(SKFilterMode.Linear);
    static readonly SKColor grass = new(0xFF8FD7A3);

    SKImage? image;

    public Ground() => Hittable = false;

    /// <summary>The background's plan, with lamp posts and a clearing to add to the drawing. Without a plan, the whole drawing fills the rectangle.</summary>
    public SceneryPlan? Plan { get; init; }
    public required Picture Picture { get; init; }
    public bool IsMirrored { get; init; }

    protected override void Draw(SKCanvas inCanvas, SKSize inSize, float inAlpha)
    {
        var detail = Host.Display.PixelsPerUnit;
        var size = new SKSizeI((int)MathF.Round(inSize.Width * detail), (int)MathF.Round(inSize.Height * detail));
        if (size.Width < 1 || size.Height < 1) return;
        if (image == null || image.Width != size.Width || image.Height != size.Height) Keep(size);
        var paint = inAlpha >= 1 ? null : Host.Display.Paints.Layer(inAlpha);
        var matrix = inCanvas.TotalMatrix;
        if (matrix is { SkewX: 0, SkewY: 0 } && MathF.Abs(matrix.ScaleX - detail) < 1e-4f && MathF.Abs(matrix.ScaleY - detail) < 1e-4f)
        {
            // On whole pixels the image can be copied; anywhere else it must be filtered.
            inCanvas.Save();
            inCanvas.ResetMatrix();
            inCanvas.DrawImage(image, MathF.Round(matrix.TransX), MathF.Round(matrix.TransY), SKSamplingOptions.Default, paint);
            inCanvas.Restore();
        }
        else inCanvas.DrawImage(image, new SKRect(0, 0, inSize.Width, inSize.Height), smooth, paint);
    }

    void Keep(SKSizeI inSize)
    {
        image?.Dispose();
        using var surface = SKSurface.Create(new SKImageInfo(inSize.Width, inSize.Height, SKImageInfo.PlatformColorType, SKAlphaType.Opaque));
        var canvas = surface.Canvas;
        if (IsMirrored) canvas.Scale(-1, 1, inSize.Width / 2f, 0);
        var page = Plan == null ? SKRect.Create(inSize.Width, inSize.Height) : Backdrop.Cover(inSize.Width, inSize.Height);
        Picture.DrawOnce(canvas, page);
        if (Plan != null) DrawPlaced(canvas, Plan, page);
        image = surface.Snapshot();
    }

    void DrawPlaced(SKCanvas inCanvas, SceneryPlan inPlan, SKRect inPage)
    {
        inCanvas.Translate(inPage.Left, inPage.Top);
        inCanvas.Scale(inPage.Width / Page.Scene.Width);
        if (!inPlan.Clearing.IsEmpty) inCanvas.DrawOval(inPlan.Clearing, Host.Display.Paints.Fill(grass, 1));
        foreach (var (x, y, radius, post) in inPlan.Lamps)
            inCanvas.DrawRoundRect(x - 0.14f * radius, y, 0.28f * radius, post, 0.14f * radius, 0.14f * radius, Host.Display.Paints.Fill(inPlan.Post, 1));
    }

    protected override void OnDestroyed() => image?.Dispose();
}
