/*
 * Compares the cost of showing 500 moving things through a GameHost with direct SkiaSharp calls
 * that draw a like picture. Run builds the scene with Fill, shifts it with Move and times its
 * frames with Measure, while Bare times its own loop on the same canvas. Place gives both sides
 * their positions from a thing's index and the frame number, so they stay comparable while scene
 * order and index ranges agree. The last two runs reuse the scene as the moving run left it.
 */
using System.Numerics;
using Norvel.Engine;
using SkiaSharp;

namespace Norvel.Bench;

/// <summary>A screen full of moving things, against the same picture drawn by bare calls from prepared objects.</summary>
static class BusyScreen
{
    const int Boxes = 200, Texts = 200, Pictures = 100, Frames = 300;
    static readonly SKSizeI window = new(1280, 720);

    public static void Run(Report inReport)
    {
        using var picture = new SKBitmap(window.Width, window.Height, SKColorType.Bgra8888, SKAlphaType.Premul);
        using var canvas = new SKCanvas(picture);
        using var host = new GameHost();
        host.Resize(window.Width, window.Height);
        var things = host.Build(null, Fill);
        var (engine, bytes) = Measure(frame =>
        {
            Move(things, frame);
            host.Step(1 / 36f);
            host.Draw(canvas);
        });
        var bare = Bare(canvas);
        inReport.Add("500 moving things, one frame, this engine", engine, "ms");
        inReport.Add("the same picture by bare drawing calls", bare, "ms");
        inReport.Add("this engine, times the bare calls", engine / bare, "x", 1.3);
        inReport.Add("allocated in a frame", bytes, "bytes", 0);
        // Must follow a run that ended in Draw, because a change still waiting to be drawn would
        // throw here. The median is in milliseconds a step: times 36 gives milliseconds a second,
        // and 10 of those are one percent, so 0.1 ms becomes 0.36 %.
        var still = Measure(_ => { host.Step(1 / 36f); if (host.NeedsDraw) throw new InvalidOperationException("A still screen was drawn"); }).time;
        inReport.Add("a still screen, share of a core at 36 steps a second", still * 36 / 10, "%", 1);
        // Thing 0 circles around (0, 0) and thing 16 around (1552, 976), so the two lie near
        // opposite corners.
        var corners = things.Object.Children.Where(static (_, i) => i is 0 or 16).ToArray();
        var few = Measure(frame =>
        {
            // Adds -10 in even frames and +10 in odd ones: a change in each frame, undone after
            // two.
            foreach (var thing in corners) thing.Rect.AnchoredPosition += new Vector2(frame % 2 * 20 - 10, 0);
            host.Step(1 / 36f);
            host.Draw(canvas);
        }).time;
        inReport.Add("two of them moving in far corners, at 36 pictures a second", few * 36 / 10, "%", 10);
    }

    static Vector2 Place(int inThing, int inFrame) =>
        new(inThing * 97 % 1800 + 40 * MathF.Sin(inFrame * 0.1f + inThing), inThing * 61 % 1000 + 40 * MathF.Cos(inFrame * 0.1f + inThing));

    static Component Fill(Builder inScene)
    {
        var all = inScene.Group("All").Fill();
        var inside = all.Inside();
        // Boxes, texts, pictures: Bare splits its index in the same order, so a change here needs
        // one there. The largest colour step, 199 * 777, does not carry into the top byte, which
        // keeps the boxes opaque.
        for (var i = 0; i < Boxes; i++)
            inside.Box("Box", new SKColor((uint)(0xFF204060 + i * 777)), 20).At(Anchor.LowerLeft).Size(120, 60);
        for (var i = 0; i < Texts; i++)
            inside.Text("Text", "Thing " + i, 32, 700, SKColors.Black).At(Anchor.LowerLeft).Size(160, 40);
        for (var i = 0; i < Pictures; i++)
            inside.Image("Picture", inScene.Host.Pictures.Get("star")).At(Anchor.LowerLeft).Size(64, 64);
        return all;
    }

    static void Move(Component inAll, int inFrame)
    {
        var things = inAll.Object.Children;
        for (var i = 0; i < things.Count; i++) things[i].Rect.AnchoredPosition = Place(i, inFrame);
    }

    static double Bare(SKCanvas inCanvas)
    {
        using var host = new GameHost();
        var paints = Enumerable.Range(0, Boxes).Select(static i => new SKPaint { IsAntialias = true, Color = new SKColor((uint)(0xFF204060 + i * 777)) }).ToArray();
        using var font = new SKFont(Fonts.Get(null, 700), 32) { Subpixel = true };
        var words = Enumerable.Range(0, Texts).Select(i => SKTextBlob.Create("Thing " + i, font)).ToArray();
        using var ink = new SKPaint { IsAntialias = true, Color = SKColors.Black };
        // 64 units at 1280 / 1920 are 42.67 pixels, cut to 42. The star is drawn once at this size
        // before the timed loop, which then copies it.
        var side = (int)(64 * window.Width / 1920f);
        using var drawn = new SKBitmap(side, side, SKColorType.Bgra8888, SKAlphaType.Premul);
        using (var drawing = new SKCanvas(drawn)) host.Pictures.Get("star").Draw(drawing, new SKRect(0, 0, side, side));
        using var star = SKImage.FromBitmap(drawn);
        var scale = window.Width / 1920f;
        return Measure(frame =>
        {
            inCanvas.ResetMatrix();
            inCanvas.Clear(SKColors.White);
            for (var i = 0; i < Boxes + Texts + Pictures; i++)
            {
                var place = Place(i, frame) * scale;
                // Place counts y upwards, the canvas downwards. At a scale of 2/3 a thing at (300,
                // 150) gets its origin at pixel (200, 620).
                inCanvas.SetMatrix(new SKMatrix(scale, 0, place.X, 0, scale, window.Height - place.Y, 0, 0, 1));
                if (i < Boxes) inCanvas.DrawRoundRect(new SKRect(-60, -30, 60, 30), 20, 20, paints[i]);
                else if (i < Boxes + Texts) inCanvas.DrawText(words[i - Boxes], -50, 10, ink);
                else
                {
                    // The star is already in screen pixels, so the scale must not apply a second
                    // time.
                    inCanvas.ResetMatrix();
                    inCanvas.DrawImage(star, MathF.Round(place.X), MathF.Round(window.Height - place.Y), SKSamplingOptions.Default);
                }
            }
        }).time;
    }

    /// <summary>The middle of all frames, in milliseconds, and the bytes that an average frame allocates.</summary>
    static (double time, long bytes) Measure(Action<int> inFrame)
    {
        // Sixty frames run untimed to warm up; the timed ones then start again from frame 0.
        for (var i = 0; i < 60; i++) inFrame(i);
        var times = new double[Frames];
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < Frames; i++)
        {
            var start = MainThread.Worked;
            inFrame(i);
            times[i] = MainThread.Worked - start;
        }
        // Whole-number division: fewer than 300 bytes over the whole run are reported as 0.
        var bytes = (GC.GetAllocatedBytesForCurrentThread() - before) / Frames;
        Array.Sort(times);
        return (times[Frames / 2], bytes);
    }
}
