using SkiaSharp;

namespace Norvel.Engine;

/// <summary>
/// A picture that can be drawn at any size: a recorded drawing, or a cell of a loaded sheet. Once it was drawn twice at the same size, it is
/// cached as an image of exactly that size. The sheet stays compressed; only cells that are drawn are extracted.
/// </summary>
public sealed class Picture : IMortal
{
    /// <summary>From this number of pixels on, drawing the picture again always costs more than caching it.</summary>
    const int LargeArea = 512 * 512;
    const int LongestSide = 8192;

    static readonly SKSamplingOptions Smooth = new(SKFilterMode.Linear, SKMipmapMode.Linear);
    static readonly SKSamplingOptions Exact = new(SKFilterMode.Linear);

    readonly PictureCache cache;
    readonly Lazy<SKPicture>? drawing;
    readonly SKRect box;
    readonly Func<SKImage>? cut;
    readonly Func<Task<SKImage>>? cutSoon;
    Task arrival = Task.CompletedTask;
    SKSizeI drawn;

    /// <param name="inBox">The part of the drawing that is shown, in the drawing's units.</param>
    internal Picture(string inName, PictureCache inCache, SKRect inBox, Func<SKPicture> inDrawing)
    {
        (Name, cache, box) = (inName, inCache, inBox);
        drawing = new Lazy<SKPicture>(inDrawing);
    }

    /// <param name="inCut">Extracts the picture from its sheet, on any thread.</param>
    /// <param name="inCutSoon">Does the same on another thread.</param>
    internal Picture(string inName, PictureCache inCache, SKSizeI inSize, Func<SKImage> inCut, Func<Task<SKImage>>? inCutSoon = null)
    {
        (Name, cache, cut, cutSoon) = (inName, inCache, inCut, inCutSoon);
        box = SKRect.Create(inSize.Width, inSize.Height);
    }

    public string Name { get; }
    public float Width => box.Width;
    public float Height => box.Height;

    /// <summary>True when the picture's sheet was released. Its name and size can still be read, but it draws nothing.</summary>
    public bool IsDestroyed { get; private set; }

    /// <summary>
    /// Draws the picture so that it fills the target. The canvas must be the screen's own, not a recording: its matrix gives the size in pixels.
    /// </summary>
    public void Draw(SKCanvas inCanvas, SKRect inTarget, SKPaint? inPaint = null)
    {
        if (IsDestroyed) return;
        var matrix = inCanvas.TotalMatrix;
        var width = inTarget.Width * MathF.Sqrt(matrix.ScaleX * matrix.ScaleX + matrix.SkewY * matrix.SkewY);
        var height = inTarget.Height * MathF.Sqrt(matrix.ScaleY * matrix.ScaleY + matrix.SkewX * matrix.SkewX);
        // This condition is also false for NaN.
        if (!(width > 0.1f && height > 0.1f)) return;
        if (width > LongestSide || height > LongestSide)
        {
            DrawSource(inCanvas, inTarget, inPaint);
            return;
        }
        var size = drawn = Whole(width, height);
        var isUpright = matrix is { SkewX: 0, SkewY: 0, ScaleX: > 0, ScaleY: > 0 };
        var target = isUpright ? OnWholePixels(inTarget, matrix, size) : inTarget;
        // The lock also keeps another thread from removing the image from the cache while it is being drawn.
        lock (cache)
        {
            if (cache.Find(this, size, inMustKeep: size.Width * size.Height >= LargeArea) is { } kept)
                inCanvas.DrawImage(kept, target, isUpright ? Exact : Smooth, inPaint);
            else DrawSource(inCanvas, target, inPaint);
        }
    }

    /// <summary>Draws the picture without caching it. For callers that store the result themselves.</summary>
    public void DrawOnce(SKCanvas inCanvas, SKRect inTarget)
    {
        if (!IsDestroyed) DrawSource(inCanvas, inTarget, null);
    }

    /// <summary>True while another thread extracts the picture from its sheet. Drawing it now would extract it a second time and delay the frame.</summary>
    internal bool IsArriving => !arrival.IsCompleted;

    /// <summary>Extracts the picture from its sheet and scales it on another thread, so that the first frame that shows it doesn't wait.</summary>
    /// <param name="inSize">The size in pixels at which the picture will probably be drawn.</param>
    internal void Prepare(SKSize inSize)
    {
        if (cutSoon is null || IsDestroyed || IsArriving) return;
        var size = Whole(inSize.Width, inSize.Height);
        lock (cache)
            if (size == drawn && cache.Get(this, size) is not null || cache.Get(this, OwnSize) is not null) return;
        // An error in here occurs again when the picture is drawn, and is reported then.
        arrival = Arrive();

        async Task Arrive()
        {
            var made = await cutSoon().ConfigureAwait(false);
            var scaled = size.Width < OwnSize.Width && size.Height < OwnSize.Height ? Render(size, (canvas, frame) => canvas.DrawImage(made, frame, Smooth)) : null;
            lock (cache)
            {
                cache.Add(this, OwnSize, made);
                if (scaled is not null) cache.Add(this, size, scaled);
            }
        }
    }

    internal SKImage Render(SKSizeI inSize) => Render(inSize, (canvas, frame) => DrawSource(canvas, frame, null));

    static SKImage Render(SKSizeI inSize, Action<SKCanvas, SKRect> inDraw)
    {
        using var surface = SKSurface.Create(new SKImageInfo(inSize.Width, inSize.Height));
        inDraw(surface.Canvas, SKRect.Create(inSize.Width, inSize.Height));
        return surface.Snapshot();
    }

    static SKSizeI Whole(float inWidth, float inHeight) => new(Math.Max(1, (int)MathF.Round(inWidth)), Math.Max(1, (int)MathF.Round(inHeight)));

    internal void Destroy()
    {
        if (IsDestroyed) return;
        IsDestroyed = true;
        lock (cache) cache.Remove(this);
    }

    /// <summary>True for the image that all other sizes are made from. To extract it from its sheet again would take long.</summary>
    internal bool IsSource(SKSizeI inSize) => cut is not null && inSize == OwnSize;

    SKSizeI OwnSize => new((int)box.Width, (int)box.Height);

    void DrawSource(SKCanvas inCanvas, SKRect inTarget, SKPaint? inPaint)
    {
        if (cut is not null)
        {
            lock (cache) inCanvas.DrawImage(cache.Get(this, OwnSize) ?? cache.Add(this, OwnSize, cut())!, inTarget, Smooth, inPaint);
            return;
        }
        inCanvas.Save();
        inCanvas.ClipRect(inTarget, antialias: true);
        if (inPaint is not null) inCanvas.SaveLayer(inTarget, inPaint);
        inCanvas.Translate(inTarget.Left, inTarget.Top);
        inCanvas.Scale(inTarget.Width / box.Width, inTarget.Height / box.Height);
        inCanvas.Translate(-box.Left, -box.Top);
        inCanvas.DrawPicture(drawing!.Value);
        if (inPaint is not null) inCanvas.Restore();
        inCanvas.Restore();
    }

    /// <summary>Moves the target to whole pixels, because an image that lies between two pixels looks blurred.</summary>
    static SKRect OnWholePixels(SKRect inTarget, SKMatrix inMatrix, SKSizeI inSize) => SKRect.Create(
        (MathF.Round(inTarget.Left * inMatrix.ScaleX + inMatrix.TransX) - inMatrix.TransX) / inMatrix.ScaleX,
        (MathF.Round(inTarget.Top * inMatrix.ScaleY + inMatrix.TransY) - inMatrix.TransY) / inMatrix.ScaleY,
        inSize.Width / inMatrix.ScaleX, inSize.Height / inMatrix.ScaleY);
}
