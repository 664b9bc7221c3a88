using SkiaSharp;
using Svg.Skia;

namespace Norvel.Content.Pictures;

static class SheetPainter
{
    public static byte[] Paint(Sheet inSheet, PictureLibrary inLibrary)
    {
        using var surface = SKSurface.Create(new SKImageInfo(inSheet.Width, inSheet.Height, SKColorType.Rgba8888, SKAlphaType.Premul));
        foreach (var cell in inSheet.Cells)
        {
            using var svg = new SKSvg();
            if (svg.FromSvg(inLibrary.GetSvg(cell.Picture)) is not { } picture)
                continue;
            var (width, height) = inLibrary.GetSize(cell.Picture);
            var canvas = surface.Canvas;
            canvas.Save();
            canvas.ClipRect(SKRect.Create(cell.X, cell.Y, cell.Width, cell.Height));
            canvas.Translate(cell.X, cell.Y);
            canvas.Scale(cell.Width / width, cell.Height / height);
            canvas.DrawPicture(picture);
            canvas.Restore();
        }

        using var image = surface.Snapshot();
        using var data = image.Encode(SKEncodedImageFormat.Png, 100);
        return data.ToArray();
    }
}
