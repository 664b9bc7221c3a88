using SkiaSharp;

namespace Norvel.Engine;

/// <summary>
/// Extracts pictures from compressed sheets. The last sheet stays decoded until the next
/// garbage collection, because the next picture is mostly on the same one.
/// </summary>
sealed class SheetCutter
{
    /// <summary>How many sheets are decoded at the same time. Each takes up to 16 MB.</summary>
    const int SheetsAtOnce = 3;

    readonly WeakReference<SKImage?> decoded = new(null);
    readonly Dictionary<byte[], List<(SKRectI cell, TaskCompletionSource<SKImage> image)>> waiting = [];
    readonly HashSet<byte[]> open = [];
    byte[]? file;
    int workers;

    /// <exception cref="InvalidDataException">The file is not a picture.</exception>
    public static SKSizeI SizeOf(string inName, byte[] inFile)
    {
        using var codec = SKCodec.Create(new MemoryStream(inFile));
        if (codec == null) throw new InvalidDataException($"The sheet {inName} is not a picture");
        var size = codec.Info.Size;
        // The metadata of a photo may say that it is rotated by 90 degrees.
        return codec.EncodedOrigin >= SKEncodedOrigin.LeftTop ? new(size.Height, size.Width) : size;
    }

    /// <summary>Extracts a picture at once, on the caller's thread.</summary>
    public SKImage Cut(byte[] inFile, SKRectI inCell)
    {
        var sheet = Open(inFile);
        // The picture gets pixels of its own. Otherwise, when it is scaled down, colours of its neighbours on the sheet would mix in.
        try { return sheet.Subset(inCell); }
        finally { Keep(inFile, sheet); }
    }

    /// <summary>
    /// Extracts a picture on another thread. If pictures of many sheets are requested together, they
    /// are extracted sheet by sheet, so that each sheet is decoded once.
    /// </summary>
    public Task<SKImage> CutSoon(byte[] inFile, SKRectI inCell)
    {
        var image = new TaskCompletionSource<SKImage>(TaskCreationOptions.RunContinuationsAsynchronously);
        lock (waiting)
        {
            if (!waiting.TryGetValue(inFile, out var cells)) waiting[inFile] = cells = [];
            cells.Add((inCell, image));
            if (workers == SheetsAtOnce || open.Contains(inFile)) return image.Task;
            workers++;
        }
        Task.Run(Work);
        return image.Task;
    }

    void Work()
    {
        while (NextSheet() is { } next)
        {
            SKImage? sheet = null;
            while (CellsOf(next) is { } cells)
                foreach (var (cell, image) in cells)
                {
                    try { image.SetResult((sheet ??= Open(next)).Subset(cell)); }
                    catch (Exception error) { image.SetException(error); }
                }
            if (sheet != null) Keep(next, sheet);
        }
    }

    byte[]? NextSheet()
    {
        lock (waiting)
        {
            var next = waiting.Keys.FirstOrDefault(sheet => !open.Contains(sheet));
            if (next == null) workers--;
            else open.Add(next);
            return next;
        }
    }

    /// <summary>Removes and returns the waiting requests for pictures of this sheet. If there are none, returns null and ends the work on it.</summary>
    List<(SKRectI cell, TaskCompletionSource<SKImage> image)>? CellsOf(byte[] inFile)
    {
        lock (waiting)
        {
            if (!waiting.Remove(inFile, out var cells)) open.Remove(inFile);
            return cells;
        }
    }

    /// <summary>Returns the decoded sheet. No other thread can use it until the caller passes it to <see cref="Keep"/>.</summary>
    SKImage Open(byte[] inFile)
    {
        lock (decoded)
            if (file == inFile && decoded.TryGetTarget(out var last))
            {
                decoded.SetTarget(null);
                return last;
            }
        using var coded = SKImage.FromEncodedData(inFile);
        return coded.ToRasterImage(ensurePixelData: true);
    }

    void Keep(byte[] inFile, SKImage inSheet)
    {
        lock (decoded)
        {
            if (decoded.TryGetTarget(out var last)) last.Dispose();
            decoded.SetTarget(inSheet);
            file = inFile;
        }
    }
}
