using Norvel.Engine;
using SkiaSharp;

namespace Norvel.Tests;

public class LookTests
{
    /// <summary>Writes the page of all parts as pictures when LUMORA_PICTURES names a folder.</summary>
    [Theory]
    [InlineData(1280, 720, false)]
    [InlineData(1920, 1080, false)]
    [InlineData(1920, 1080, true)]
    [InlineData(1024, 768, false)]
    public void AllPartsAreDrawnWithoutAnError(int inWidth, int inHeight, bool inArabic)
    {
        using var host = new GameHost();
        var problems = new List<string>();
        host.Log.OnEntry += entry => { if (entry.Kind != LogKind.Log) problems.Add(entry.Text); };
        host.Resize(inWidth, inHeight);
        host.Assets.AddScene("components", scene => ComponentsPage.Build(scene, inArabic));
        host.Assets.LoadScene("components");
        for (var i = 0; i < 3; i++) host.Step(1 / 60f);
        Press(host, "Pressed0");
        using var picture = new SKBitmap(inWidth, inHeight);
        using (var canvas = new SKCanvas(picture)) host.Draw(canvas);
        if (Environment.GetEnvironmentVariable("LUMORA_PICTURES") is { } folder)
            File.WriteAllBytes(Path.Combine(folder, $"components-{inWidth}{(inArabic ? "-ar" : "")}.png"), picture.Encode(SKEncodedImageFormat.Png, 100).ToArray());
        Assert.Empty(problems);
    }

    static void Press(GameHost host, string name)
    {
        var rect = host.Scenes.Active.Find(name)!.Rect;
        var point = rect.ToWorld(rect.Center) * host.Display.PixelsPerUnit;
        host.Post(new InputEvent(InputKind.PointerDown) { X = point.X, Y = host.Display.PixelSize.Height - point.Y });
        host.Step(0.1f);
    }
}
