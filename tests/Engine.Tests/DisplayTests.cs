/*
 * Tests what the display draws again after a change, and how clips, canvases and opaque boxes
 * decide what is seen. A test changes objects, usually steps the host so that the changes take
 * effect, and then paints. Painting uses up the areas that were marked as changed, so a bitmap
 * that is painted again and again shows whether the partial drawings add up to the whole picture.
 * The reference for that is a drawing after RedrawAll. Positions count from the lower left corner,
 * but the rows of a bitmap count from the top, hence terms such as 1080 - 280.
 */
using Norvel.Engine;
using SkiaSharp;

namespace Norvel.Tests;

public class DisplayTests
{
    /// <summary>
    /// Doesn't clear the bitmap first: what the host leaves out keeps its earlier pixels, which the
    /// tests with a reused bitmap depend on. It returns the bitmap it was given, so that the caller
    /// can create it within the call and dispose of it later.
    /// </summary>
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
        // The box covered 250 to 350 and now covers 290 to 390. Both places must be drawn again,
        // which makes 140 pixels, and up to 6 more are accepted as a margin.
        Assert.InRange(host.DirtyAreas[0].Width, 140, 146);
        Paint(host, kept);
        // Without this, nothing would be marked as changed after the previous painting, and the
        // new bitmap would lack the picture.
        host.Display.RedrawAll();
        using var fresh = Paint(host, new SKBitmap(1920, 1080));
        Assert.Equal(fresh.GetPixelSpan().ToArray(), kept.GetPixelSpan().ToArray());
        // The blue box covered this point before it moved, so the red one below it must have been
        // drawn again here.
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
        // The inner box covers 50 to 150, but the frame's clip ends at 100, so x = 120 stays white
        // until the box gets a canvas with an order.
        Assert.Equal(SKColors.White, picture.GetPixel(120, 1040));
        inner.Object.Add<Canvas>().Order = 3;
        host.Frames();
        Paint(host, picture);
        Assert.Equal(SKColors.Red, picture.GetPixel(120, 1040));
    }

    [Fact]
    public void WhatAClipLetsThroughIsDrawnWhateverClipChanged()
    {
        using var host = new GameHost();
        host.Resize(1920, 1080);
        // Builds a box that clips its children to its own width. Nested windows therefore show the
        // narrowest of their widths.
        Box Window(SceneObject? inParent, float inWidth)
        {
            var box = host.Build(inParent, b => b.Add<Box>("window").At(Anchor.LowerLeft, 0, 0).Size(inWidth, 100));
            box.Object.Add<ClipArea>();
            return box;
        }
        var outer = Window(null, 200);
        var inner = Window(outer.Object, 100);
        host.Build(inner.Object, static b => b.Add<Box>("content").At(Anchor.LowerLeft, 0, 0).Size(500, 100).With(static x => x.Color = SKColors.Red));
        using var picture = new SKBitmap(1920, 1080);
        // Counts the red pixels in a row that crosses the windows. The bitmap is reused, so red
        // that should have been erased is counted too, and so is red that should have been added
        // but is missing. 600 columns are enough for the content's 500.
        int Seen()
        {
            host.Frames();
            Paint(host, picture);
            return Enumerable.Range(0, 600).Count(x => picture.GetPixel(x, 1030) == SKColors.Red);
        }
        Assert.Equal(100, Seen());
        inner.Width(300);
        // The content is 500 wide. With both clips on, the smaller of 200 and 300 counts; without
        // the outer clip 300 remain, without both all 500, and with the outer one alone 200.
        Assert.Equal(200, Seen());
        outer.Object.Get<ClipArea>()!.Enabled = false;
        Assert.Equal(300, Seen());
        inner.Object.Get<ClipArea>()!.Enabled = false;
        Assert.Equal(500, Seen());
        outer.Object.Get<ClipArea>()!.Enabled = true;
        Assert.Equal(200, Seen());
    }

    /// <summary>
    /// Paints nothing and only counts how often the display asks it to draw.
    /// </summary>
    sealed class Counted : Graphic
    {
        public int Times { get; private set; }
        protected internal override void Draw(SKCanvas inCanvas, SKSize inSize, float inAlpha) => Times++;
    }

    [Theory]
    [InlineData(300, 300, 255, false)]
    [InlineData(102, 300, 255, false)]
    [InlineData(102, 102, 255, true)]
    [InlineData(300, 480, 255, true)]
    [InlineData(300, 300, 254, true)]
    public void WhatLiesUnderACardIsDrawnOnlyWhereItCanBeSeen(float inX, float inY, byte inAlpha, bool inIsSeen)
    {
        // The card covers 100 to 500 both ways, with corners of radius 40. A change at (300, 300)
        // or at its straight left edge lies wholly on opaque card. At (102, 102) the round corner
        // leaves a gap, at (300, 480) the small box reaches up to 510, beyond the card, and with
        // an alpha of 254 the card lets something through.
        using var host = new GameHost();
        host.Resize(1920, 1080);
        var under = host.Build(null, static b => b.Add<Counted>("under").Fill());
        host.Build(null, b => b.Add<Box>("card").At(Anchor.LowerLeft, 100, 100).Size(400, 400).With(x => (x.Color, x.Corner) = (SKColors.Red.WithAlpha(inAlpha), 40)));
        var over = host.Build(null, b => b.Add<Box>("over").At(Anchor.LowerLeft, inX, inY).Size(30, 30));
        host.Frames();
        using var picture = Paint(host, new SKBitmap(1920, 1080));
        // The first picture has drawn the lower graphic already, so only the calls after this
        // point tell whether the small change reached it.
        var before = under.Times;
        over.Color = SKColors.Blue;
        host.Frames();
        Paint(host, picture);
        Assert.Equal(inIsSeen, under.Times > before);
    }

    [Fact]
    public void AScreenInsideTheScreenKeepsItsCanvasesTogether()
    {
        using var host = new GameHost();
        host.Resize(1920, 1080);
        var screen = host.Build(null, static b => b.Add<Box>("screen").At(Anchor.LowerLeft, 0, 0).Size(100, 100));
        screen.Object.Add(new Canvas { IsScreen = true });
        screen.Object.Add<ClipArea>();
        var floating = host.Build(screen.Object, static b => b.Add<Box>("floating").At(Anchor.LowerLeft, 0, 0).Size(200, 200).With(static x => x.Color = SKColors.Red));
        // This order counts only within the inner screen. It lifts the box above "later", which
        // was built after it, but neither above "over" nor out of the screen's clip.
        floating.Object.Add<Canvas>().Order = 3;
        host.Build(screen.Object, static b => b.Add<Box>("later").Fill().With(static x => x.Color = SKColors.Blue));
        host.Build(null, static b => b.Add<Box>("over").At(Anchor.LowerLeft, 0, 0).Size(50, 50).With(static x => x.Color = SKColors.Green));
        host.Frames();
        using var picture = Paint(host, new SKBitmap(1920, 1080));
        // The points lie 25, 75 and 125 units from the lower left corner: in "over", in the
        // floating box above the blue one, and outside the clip at 100.
        Assert.Equal((SKColors.Green, SKColors.Red, SKColors.White), (picture.GetPixel(25, 1055), picture.GetPixel(75, 1005), picture.GetPixel(125, 955)));
        // Hit takes canvas units from below, so the same three points need no conversion. It must
        // agree with what is seen and find nothing where the clip has cut the box off.
        Assert.Equal(("over", "floating", null), (host.Display.Hit(new(25))?.Name, host.Display.Hit(new(75))?.Name, host.Display.Hit(new(125))?.Name));
    }

    [Fact]
    public void MovingObjectsLeaveNoTracesOnTheScreen()
    {
        using var host = new GameHost();
        host.Resize(480, 270);
        // Boxes with an even number are translucent and turned, by 30 degrees more each time; the
        // others are opaque, upright and 300 high. The number added to the colour is at most 23 *
        // 7919 = 182,137, which changes the lower colour bytes but never the alpha.
        var things = Enumerable.Range(0, 24).Select(i => host.Build(null, b => b.Add<Box>("thing").At(Anchor.LowerLeft).Size(40 + i * 9, 60 + i % 2 * 240).Turned(i % 2 == 0 ? i * 15 : 0)
            .With(box => (box.Color, box.Corner, box.Shadow) = (new SKColor((uint)((i % 2 == 0 ? 0xA0204060 : 0xFF204060) + i * 7919)), 12, new Shadow(8, 10, SKColors.Black))))).ToArray();
        using var kept = new SKBitmap(480, 270);
        using var fresh = new SKBitmap(480, 270);
        // The fixed seed gives the same moves in each run, so the frame named in a failure can be
        // examined again.
        var random = new Random(7);
        for (var frame = 0; frame < 40; frame++)
        {
            // Moves only a few boxes in some frames, and most of them in others.
            for (var i = 0; i < 2 + frame % 23; i++) things[random.Next(things.Length)].Rect.AnchoredPosition = new(random.Next(-100, 2000), random.Next(-100, 1100));
            host.Frames();
            Paint(host, kept);
            // The order matters: the kept bitmap must first receive the partial drawing, because a
            // redraw of everything would repair it and hide the traces.
            host.Display.RedrawAll();
            Paint(host, fresh);
            // Round edges differ slightly when only a part of them is drawn.
            var traces = fresh.GetPixelSpan().ToArray().Zip(kept.GetPixelSpan().ToArray()).Count(static pair => Math.Abs(pair.First - pair.Second) > 64);
            Assert.True(traces == 0, $"{traces} in frame {frame}");
        }
    }

    [Fact]
    public void TwoObjectsInFarCornersRedrawOnlyTheirOwnAreas()
    {
        using var host = new GameHost();
        host.Resize(1920, 1080);
        // Two areas of 100 by 100 make 20,000 pixels. One rectangle around both corners would have
        // 2,073,600, so the upper limit leaves room for small margins but not for joining the
        // areas.
        Box[] corners = [.. new[] { Anchor.LowerLeft, Anchor.UpperRight }.Select(corner => host.Build(null, b => b.Add<Box>("thing").At(corner).Size(100, 100)))];
        using var picture = Paint(host, new SKBitmap(1920, 1080));
        foreach (var thing in corners) thing.Color = SKColors.Red;
        var pixels = 0;
        foreach (var area in host.DirtyAreas) pixels += area.Width * area.Height;
        Assert.InRange(pixels, 20_000, 22_000);
    }

    sealed class Broken : Graphic
    {
        protected internal override void Draw(SKCanvas inCanvas, SKSize inSize, float inAlpha) => throw new InvalidOperationException("broken");
    }

    [Fact]
    public void AFailingGraphicIsLoggedOnceAndHidesNoOther()
    {
        using var host = new GameHost();
        host.Resize(1920, 1080);
        var errors = 0;
        host.Log.OnEntry += _ => errors++;
        host.Build(null, static b => b.Add<Broken>("broken").Fill());
        host.Build(null, static b => b.Add<Box>("above").Fill().With(static x => x.Color = SKColors.Red));
        using var picture = new SKBitmap(1920, 1080);
        // The graphic gets several chances to fail, but a single log entry is allowed. The box
        // built after it must be drawn all the same.
        for (var i = 0; i < 3; i++)
        {
            host.Frames();
            Paint(host, picture);
        }
        Assert.Equal((1, SKColors.Red), (errors, picture.GetPixel(500, 500)));
    }
}
