using SkiaSharp;

namespace Norvel.Engine;

/// <summary>Takes pictures out of compressed sheets. The last sheet stays decoded until memory is collected: the next picture mostly lies on it too.</summary>
sealed class SheetCutter
{
    readonly WeakReference<SKImage?> decoded = new(null);
    byte[]? file;

    /// <exception cref="InvalidDataException">The file is not a picture.</exception>
    public static SKSizeI SizeOf(string inName, byte[] inFile)
    {
        using var codec = SKCodec.Create(new MemoryStream(inFile));
        return codec?.Info.Size ?? throw new InvalidDataException($"The sheet {inName} is not a picture");
    }

    /// <summary>From any thread; who comes while another decodes the same sheet waits for it.</summary>
    public SKImage Cut(byte[] inFile, SKRectI inCell)
    {
        lock (decoded)
        {
            var isLast = decoded.TryGetTarget(out var sheet) && file == inFile;
            if (!isLast)
            {
                sheet?.Dispose();
                using var coded = SKImage.FromEncodedData(inFile);
                sheet = coded.ToRasterImage(ensurePixelData: true);
                decoded.SetTarget(sheet);
                file = inFile;
            }
            // Own pixels: scaled down, a cell would otherwise take colours from its neighbours.
            return sheet!.Subset(inCell);
        }
    }
}
