using SkiaSharp;
using Svg.Skia;

namespace Norvel.Content.Pictures;

static class SheetPainter
{
    public static byte[] Paint(Sheet inSheet, PictureLibrary inLibrary)
    {
        using var surface = SKSurface.Create(new SKImageInfo(inSheet.Width, inSheet.Height, SKColorType.Rgba8888, SKAlphaType.Premul));
        foreach (var cell in inSheet.Cells)
            Paint(surface.Canvas, cell, inLibrary);
        using var image = surface.Snapshot();
        using var data = image.Encode(SKEncodedImageFormat.Png, 100);
        return data.ToArray();
    }

    static void Paint(SKCanvas inCanvas, Cell inCell, PictureLibrary inLibrary)
    {
        using var svg = new SKSvg();
        if (svg.FromSvg(inLibrary.GetSvg(inCell.Picture)) is not { } picture)
            return;
        var (width, height) = inLibrary.GetSize(inCell.Picture);
        inCanvas.Save();
        inCanvas.ClipRect(SKRect.Create(inCell.X, inCell.Y, inCell.Width, inCell.Height));
        inCanvas.Translate(inCell.X, inCell.Y);
        inCanvas.Scale(inCell.Width / width, inCell.Height / height);
        inCanvas.DrawPicture(picture);
        inCanvas.Restore();
    }
}
