using Norvel.Engine;
using SkiaSharp;

namespace Norvel.Tests.Figure;

/// <summary>Draws what a host shows. With LUMORA_PICTURES set to a folder the pictures are kept there, to lay them beside the designs.</summary>
static class Sheet
{
    public static SKBitmap Paint(GameHost inHost, string? inName = null)
    {
        var size = inHost.Display.PixelSize;
        var bitmap = new SKBitmap(size.Width, size.Height);
        using var canvas = new SKCanvas(bitmap);
        inHost.Display.RedrawAll();
        inHost.Draw(canvas);
        if (inName != null && Environment.GetEnvironmentVariable("LUMORA_PICTURES") is { Length: > 0 } folder)
        {
            using var data = bitmap.Encode(SKEncodedImageFormat.Png, 90);
            File.WriteAllBytes(Path.Combine(folder, inName + ".png"), data.ToArray());
        }
        return bitmap;
    }

    public static void Pass(this GameHost inHost, float inSeconds)
    {
        for (var i = 0; i < inSeconds * 60; i++) inHost.Step(1 / 60f);
    }
}
