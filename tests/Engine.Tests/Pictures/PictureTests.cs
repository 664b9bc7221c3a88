/*
 * Checks how drawings and sheet images become pixels, and how long the cache keeps them. The
 * drawing tests take pictures from a PictureLibrary over the assets folder, paint them on a white
 * bitmap with Paint or PixelOf, and compare colours. The cache tests build a Picture around a
 * small image factory and ask PictureCache directly which sizes it holds. The library logs to a
 * MainThread, whose Lines show whether a drawing caused a complaint.
 */
using Norvel.Engine;
using SkiaSharp;

namespace Norvel.Tests.Pictures;

public class PictureTests
{
    static readonly string Assets = Path.Combine(AppContext.BaseDirectory, "assets");

    readonly MainThread main = new();
    readonly PictureLibrary library;

    public PictureTests() => library = new PictureLibrary(Assets, main.Log);

    /// <summary>The program's own SVG reader supports only a part of SVG. A drawing that uses more would look wrong without any error.</summary>
    [Fact]
    public void OurDrawingsLookAsAFullSvgLibraryDrawsThem()
    {
        var files = Directory.GetFiles(Assets, "*.svg");
        Assert.NotEmpty(files);
        foreach (var file in files)
        {
            var picture = library.Get(Path.GetFileNameWithoutExtension(file));
            using var full = new Svg.Skia.SKSvg();
            full.Load(file);
            // The height follows the shape of the drawing but is cut to whole pixels, so the
            // expected image is scaled separately in each direction to fill the same area.
            var size = new SKSizeI(480, (int)(480 * picture.Height / picture.Width));
            using var expected = Paint(size, inCanvas =>
            {
                inCanvas.Scale(size.Width / picture.Width, size.Height / picture.Height);
                inCanvas.DrawPicture(full.Picture);
            });
            using var drawn = Paint(size, inCanvas => picture.Draw(inCanvas, SKRect.Create(size.Width, size.Height)));
            // This is the mean distance per colour byte on a scale of 0 to 255. A small missing
            // shape changes few bytes of a large image, so the limit has to stay low.
            var difference = drawn.Bytes.Zip(expected.Bytes, (inOne, inOther) => Math.Abs(inOne - inOther)).Average();
            Assert.True(difference < 0.6, $"{Path.GetFileName(file)} differs by {difference:F2}");
        }
        Assert.Empty(main.Lines);
    }

    [Fact]
    public void ColoursAreExchangedOnlyWhereAsked()
    {
        SKColor pale = new(0xFFE3ECFC), red = SKColors.Red;
        Assert.Equal(red, PixelOf(library.Get("scene-play", (pale, red)), 2, 2));
        // Asking for the plain drawing after the recoloured one shows that the two variants are
        // kept apart.
        Assert.Equal(pale, PixelOf(library.Get("scene-play"), 2, 2));
        Assert.Equal(red, PixelOf(library.Glyph("play", red), 50, 50));
    }

    [Fact]
    public void AMovingPartAndTheRestMakeTheWholeDrawing()
    {
        var cloud = library.Part("scene-valley", "cloud-1");
        var rest = library.Without(["cloud-1"], "scene-valley");
        // Reads one point that lies inside the cloud when the drawing fills 1920 by 1080.
        SKColor InTheCloud(Action<SKCanvas> inDraw)
        {
            using var drawn = Paint(new(1920, 1080), inDraw);
            return drawn.GetPixel(240, 270);
        }
        var frame = SKRect.Create(1920, 1080);
        var whole = InTheCloud(inCanvas => library.Get("scene-valley").Draw(inCanvas, frame));
        // The point must change without the cloud. Otherwise the comparison below would also pass
        // if the part were never taken out.
        Assert.NotEqual(whole, InTheCloud(inCanvas => rest.Draw(inCanvas, frame)));
        Assert.Equal(whole, InTheCloud(inCanvas =>
        {
            rest.Draw(inCanvas, frame);
            // Bounds is in the coordinates of the whole drawing, so the part lands in its old
            // place only because the frame has the drawing's own size.
            cloud.Picture!.Draw(inCanvas, cloud.Bounds);
        }));
    }

    [Fact]
    public void AMissingPictureIsAPlainShapeAndOneLineInTheLog()
    {
        Assert.NotEqual(SKColors.White, PixelOf(library.Get("no-such-thing"), 50, 50));
        Assert.NotEqual(SKColors.White, PixelOf(library.Get("no-such-thing", (SKColors.Red, SKColors.Blue)), 50, 50));
        // Both requests, with and without exchanged colours, share one log line.
        Assert.Contains("no-such-thing", Assert.Single(main.Lines));
    }

    [Fact]
    public void PartsOfADrawingKeepTheirPlace()
    {
        // In the file, this part is drawn on the left side, inside a group that mirrors it.
        var ear = library.Part("tumbo", "ear-right-1");
        Assert.Equal(new SKPoint(270, 110), ear.Pivot);
        // The edges are left, top, right and bottom, which makes 80 by 80. The pivot is a separate
        // point and not the centre, which would be (296, 104).
        Assert.Equal(new SKRect(256, 64, 336, 144), ear.Bounds);
        // This part is hidden in the file, which shows another state.
        var mouth = library.Part("tumbo", "mouth-snore", (new SKColor(0xFF7A2B45), SKColors.Red));
        Assert.Equal(SKColors.Red, PixelOf(mouth.Picture!, 50, 50));
        var veil = library.Part("scene-room-lights", "veil");
        // The opacity is handed over beside the picture and not painted into it. With 0.36 mixed
        // in, the pixel on white would be much paler.
        Assert.Equal((new SKColor(0xFF1E2747), 0.36f), (PixelOf(veil.Picture!, 50, 50), veil.Opacity));
        var hat = library.Part("tumbo", "slot-hat");
        // An empty slot has no picture, but still tells where something is to be placed and how
        // large it is.
        Assert.Equal((null, new SKPoint(200, 36), 130f), (hat.Picture, hat.Pivot, hat.Side));
    }

    [Theory]
    [InlineData(0, 0, 100, 100, 0)]
    [InlineData(10.4f, 10.4f, 40, 40, 0)]
    [InlineData(50, 10, 30, 30, 45)]
    [InlineData(90, 90, -60, 40, 0)]
    [InlineData(0, 0, float.NaN, 0, 0)]
    public void ACachedImageLooksLikeTheDrawing(float inX, float inY, float inWidth, float inHeight, float inTurn)
    {
        // The cases cover a place between pixels, a turned canvas, a negative width, where the
        // right edge is 90 - 60 = 30, and a width that is no number, which must not throw.
        var scene = library.Get("scene-evening");
        void Draw(SKCanvas inCanvas)
        {
            inCanvas.RotateDegrees(inTurn);
            scene.Draw(inCanvas, SKRect.Create(inX, inY, inWidth, inHeight));
        }
        using var first = Paint(new(100, 100), Draw);
        using var second = Paint(new(100, 100), Draw);
        Assert.True(first.Bytes.Zip(second.Bytes, (inOne, inOther) => Math.Abs(inOne - inOther)).Average() < 3);
    }

    /// <summary>The metadata of the photo says that it is rotated by 90 degrees.</summary>
    [Fact]
    public void ASheetWithAnExifOrientationIsCutWhole()
    {
        using var bitmap = new SKBitmap(60, 20);
        var plain = bitmap.Encode(SKEncodedImageFormat.Jpeg, 90).ToArray();
        byte[] note = [0xFF, 0xE1, 0, 34, .. "Exif\0\0II*\0"u8, 8, 0, 0, 0, 1, 0, 0x12, 0x01, 3, 0, 1, 0, 0, 0, 6, 0, 0, 0, 0, 0, 0, 0];
        // The note goes behind the first two bytes, because a JPEG has to begin with its start
        // marker.
        byte[] turned = [.. plain[..2], .. note, .. plain[2..]];
        var size = SheetCutter.SizeOf("sheet", turned);
        // The size is the one after turning, so 60 by 20 becomes 20 by 60. A cut that ignored the
        // rotation would not fit this rectangle.
        Assert.Equal(new SKSizeI(20, 60), size);
        using var cut = new SheetCutter().Cut(turned, SKRectI.Create(size));
        Assert.Equal((20, 60), (cut.Width, cut.Height));
    }

    [Fact]
    public void TheCacheOfSizesHasALimitAndKeepsTheNewest()
    {
        var cache = new PictureCache(inLimit: 1 << 20);
        var picture = new Picture("avatar_0", cache, new(64, 64), static () => SKImage.Create(new SKImageInfo(64, 64)));
        // The last size is 399, which takes 399 * 399 * 4 = 636804 bytes. Together with the 595984
        // bytes of size 386 it exceeds the limit of 1048576, so older images have to go.
        for (var size = 100; size < 400; size += 13) cache.Find(picture, new(size, size), inMustKeep: true);
        Assert.InRange(cache.Bytes, 399 * 399 * 4, 1 << 20);
        Assert.NotNull(cache.Get(picture, new(399, 399)));

        picture.Destroy();
        Assert.Equal(0, cache.Bytes);
        Assert.False(picture.IsAlive());
        // A destroyed picture draws nothing and leaves the canvas white, without an error.
        Assert.Equal(SKColors.White, PixelOf(picture, 50, 50));
    }

    [Fact]
    public void PictureSizesThatAreUsedOnceAreNotCached()
    {
        var cache = new PictureCache();
        var picture = new Picture("avatar_0", cache, new(64, 64), static () => SKImage.Create(new SKImageInfo(64, 64)));
        for (var play = 0; play < 5; play++)
        {
            // The same sizes return in each of the five plays but are wanted once between two
            // calls of Tidy, so uses must not add up across plays. Size 400 is wanted twice in a
            // play and earns its place.
            for (var size = 100; size < 400; size += 13) cache.Find(picture, new(size, size), inMustKeep: false);
            cache.Find(picture, new(400, 400), inMustKeep: false);
            cache.Find(picture, new(400, 400), inMustKeep: false);
            cache.Tidy();
        }
        Assert.NotNull(cache.Get(picture, new(400, 400)));
        Assert.NotNull(cache.Get(picture, new(64, 64)));
        // There is room for the two expected images and 4096 bytes more. Even the smallest other
        // size, 100 * 100 * 4 = 40000 bytes, would break the limit.
        Assert.InRange(cache.Bytes, 0, 400 * 400 * 4 + 64 * 64 * 4 + 4096);

        // Neither image is drawn any more. The one in the original size stays, because extracting it from its sheet again would take long.
        cache.Tidy();
        cache.Tidy();
        Assert.Null(cache.Get(picture, new(400, 400)));
        Assert.NotNull(cache.Get(picture, new(64, 64)));
    }

    [Fact]
    public void APictureThatIsExpectedComesInTheSizeThatWillBeSeen()
    {
        var cache = new PictureCache();
        static SKImage Cut() => SKImage.Create(new SKImageInfo(256, 256));
        var picture = new Picture("avatar_0", cache, new(256, 256), Cut, static () => Task.Run(Cut));
        picture.Prepare(new(58.7f, 58.7f));
        // The image is made on another thread, so the cache can be asked only after the picture
        // has stopped arriving. The wanted 58.7 becomes 59 whole pixels.
        Assert.True(SpinWait.SpinUntil(() => !picture.IsArriving, MainThread.Patience));
        Assert.NotNull(cache.Get(picture, new(59, 59)));
    }

    /// <summary>
    /// Stretches the picture over 100 by 100 pixels, so (50, 50) is its middle whatever its own
    /// size. White means that nothing was drawn there.
    /// </summary>
    static SKColor PixelOf(Picture inPicture, int inX, int inY)
    {
        using var drawn = Paint(new(100, 100), inCanvas => inPicture.Draw(inCanvas, SKRect.Create(100, 100)));
        return drawn.GetPixel(inX, inY);
    }

    /// <summary>
    /// The caller owns the returned bitmap and must dispose of it.
    /// </summary>
    static SKBitmap Paint(SKSizeI inSize, Action<SKCanvas> inDraw)
    {
        var bitmap = new SKBitmap(inSize.Width, inSize.Height);
        using var canvas = new SKCanvas(bitmap);
        canvas.Clear(SKColors.White);
        inDraw(canvas);
        return bitmap;
    }
}
