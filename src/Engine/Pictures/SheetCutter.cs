using SkiaSharp;

namespace Norvel.Engine;

/// <summary>Takes pictures out of compressed sheets. The last sheet stays decoded until memory is collected: the next picture mostly lies on it too.</summary>
sealed class SheetCutter
{
    /// <summary>Decoded, a sheet fills up to 16 MB.</summary>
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
        // A camera's note may say that it lies on its side.
        return codec.EncodedOrigin >= SKEncodedOrigin.LeftTop ? new(size.Height, size.Width) : size;
    }

    /// <summary>Now, on the caller's thread.</summary>
    public SKImage Cut(byte[] inFile, SKRectI inCell)
    {
        var sheet = Open(inFile);
        // Own pixels: scaled down, a cell would otherwise take colours from its neighbours.
        try { return sheet.Subset(inCell); }
        finally { Keep(inFile, sheet); }
    }

    /// <summary>On another thread. Pictures of many sheets that are wanted together are taken sheet by sheet, so that each is decoded once.</summary>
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

    /// <summary>None once nobody waits for this sheet any more.</summary>
    List<(SKRectI cell, TaskCompletionSource<SKImage> image)>? CellsOf(byte[] inFile)
    {
        lock (waiting)
        {
            if (!waiting.Remove(inFile, out var cells)) open.Remove(inFile);
            return cells;
        }
    }

    /// <summary>The caller has the sheet for itself until it gives it back.</summary>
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
