using Norvel.Engine;
using SkiaSharp;

namespace Norvel.Tests;

/// <summary>Draws what a host shows. When LUMORA_PICTURES names a folder, the pictures are saved there for comparison with the designs.</summary>
static class Sheet
{
    static readonly string? Folder = Environment.GetEnvironmentVariable("LUMORA_PICTURES") is { Length: > 0 } folder ? Directory.CreateDirectory(folder).FullName : null;

    /// <summary>Draws only when pictures are saved.</summary>
    public static void Keep(GameHost inHost, string inName)
    {
        if (Folder != null) Paint(inHost, inName).Dispose();
    }

    public static SKBitmap Paint(GameHost inHost, string? inName = null)
    {
        var size = inHost.Display.PixelSize;
        var bitmap = new SKBitmap(size.Width, size.Height);
        using var canvas = new SKCanvas(bitmap);
        inHost.Display.RedrawAll();
        inHost.Draw(canvas);
        if (inName != null && Folder != null)
        {
            using var data = bitmap.Encode(SKEncodedImageFormat.Png, 90);
            File.WriteAllBytes(Path.Combine(Folder, inName + ".png"), data.ToArray());
        }
        return bitmap;
    }

    public static void Pass(this GameHost inHost, float inSeconds)
    {
        for (var i = 0; i < inSeconds * 60; i++) inHost.Step(1 / 60f);
    }
}
