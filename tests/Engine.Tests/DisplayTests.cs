using Norvel.Engine;
using SkiaSharp;

namespace Norvel.Tests;

public class DisplayTests
{
    static SKBitmap Paint(GameHost host, SKBitmap bitmap)
    {
        using var canvas = new SKCanvas(bitmap);
        host.Draw(canvas);
        return bitmap;
    }

    [Fact]
    public void OnlyWhatChangedIsDrawnAgainAndTheResultIsTheWholePicture()
    {
        using var host = new GameHost();
        host.Resize(1920, 1080);
        var still = host.Build(null, static b => b.Add<Box>("still").At(Anchor.LowerLeft, 100, 100).Size(200, 200).With(static x => x.Color = SKColors.Red));
        var moving = host.Build(null, static b => b.Add<Box>("moving").At(Anchor.LowerLeft, 250, 250).Size(100, 100).With(static x => x.Color = SKColors.Blue));
        host.Frames();
        using var kept = Paint(host, new SKBitmap(1920, 1080));
        host.Frames(3);
        Assert.False(host.NeedsDraw);
        moving.Rect.AnchoredPosition += new System.Numerics.Vector2(40, 0);
        host.Frames();
        Assert.InRange(host.DirtyRegion.Width, 140, 146);
        Paint(host, kept);
        host.Display.RedrawAll();
        using var fresh = Paint(host, new SKBitmap(1920, 1080));
        Assert.Equal(fresh.GetPixelSpan().ToArray(), kept.GetPixelSpan().ToArray());
        Assert.Equal(SKColors.Red, kept.GetPixel(280, 1080 - 280));
        still.Object.Destroy();
        Paint(host, kept);
        Assert.Equal(SKColors.White, kept.GetPixel(150, 1080 - 150));
    }

    [Fact]
    public void AClipCutsWhatIsBelowItButNotACanvasWithAnOrderOfItsOwn()
    {
        using var host = new GameHost();
        host.Resize(1920, 1080);
        var frame = host.Build(null, static b => b.Add<Box>("frame").At(Anchor.LowerLeft, 0, 0).Size(100, 100));
        frame.Object.Add<ClipArea>();
        var inner = host.Build(frame.Object, static b => b.Add<Box>("inner").At(Anchor.LowerLeft, 50, 0).Size(100, 100).With(static x => x.Color = SKColors.Red));
        host.Frames();
        using var picture = Paint(host, new SKBitmap(1920, 1080));
        Assert.Equal(SKColors.White, picture.GetPixel(120, 1040));
        inner.Object.Add<Canvas>().Order = 3;
        host.Frames();
        Paint(host, picture);
        Assert.Equal(SKColors.Red, picture.GetPixel(120, 1040));
    }
}
