/*
 * Paints one planned sheet as a PNG: the library supplies the SVG and its size in drawing units,
 * and the canvas is scaled to the sheet's pixels before it is drawn.
 */
using SkiaSharp;
using Svg.Skia;

namespace Norvel.Content.Pictures;

static class SheetPainter
{
    public static byte[] Paint(Sheet inSheet, PictureLibrary inLibrary)
    {
        using var surface = SKSurface.Create(new SKImageInfo(inSheet.Width, inSheet.Height, SKColorType.Rgba8888, SKAlphaType.Premul));
        using var svg = new SKSvg();
        if (svg.FromSvg(inLibrary.GetSvg(inSheet.Picture)) is { } picture)
        {
            var (width, height) = inLibrary.GetSize(inSheet.Picture);
            // Two factors, because SheetPlan rounds both sides to whole pixels.
            surface.Canvas.Scale(inSheet.Width / width, inSheet.Height / height);
            surface.Canvas.DrawPicture(picture);
        }

        using var image = surface.Snapshot();
        using var data = image.Encode(SKEncodedImageFormat.Png, 100);
        return data.ToArray();
    }
}
