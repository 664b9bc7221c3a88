using PDFtoImage;
using PDFtoImage.Exceptions;
using SkiaSharp;

// CA1416 warns about the library on older mobile systems, where this program never runs.
#pragma warning disable CA1416

namespace Norvel.Engine;

/// <summary>A PDF in memory. Reading it and drawing its pages take long: do both with <see cref="InBackground"/>.</summary>
sealed class PagedDocument
{
    /// <summary>The maximum number of pixels of a page. If a zoomed page is larger, it is drawn at a lower resolution.</summary>
    const float MostPixels = 12e6f;
    // The maximum ratio between the sides of a page. All pages are shown equally wide, so one that is nearly a line would become extremely high or low.
    const float Longest = 8;

    // The library's native code allows only one caller at a time in the whole process.
    static readonly Lock core = new();
    // Always the same thread, because the library allocates separate memory for each thread that calls it.
    static readonly OwnThread background = new("Documents");

    readonly byte[] file;
    readonly float[] shapes;

    PagedDocument(byte[] inFile, float[] inShapes) => (file, shapes) = (inFile, inShapes);

    /// <summary>Runs an action on the thread that reads and draws documents.</summary>
    public static void InBackground(Action inAction) => background.Do(inAction);

    public int PageCount => shapes.Length;
    /// <summary>The height of a page divided by its width.</summary>
    public float ShapeOf(int inPage) => shapes[inPage];

    /// <exception cref="InvalidDataException">The file isn't a PDF or can't be read.</exception>
    public static PagedDocument Read(byte[] inFile)
    {
        try
        {
            lock (core)
            {
                float[] shapes = [.. Conversion.GetPageSizes(inFile).Select(static size => size.Width > 0 ? Math.Clamp(size.Height / size.Width, 1 / Longest, Longest) : 1)];
                if (shapes.Length > 0) return new PagedDocument(inFile, shapes);
            }
        }
        catch (PdfException error) { throw new InvalidDataException(error.Message, error); }
        throw new InvalidDataException("The document has no page");
    }

    /// <exception cref="InvalidDataException">The page is damaged.</exception>
    public SKImage Draw(int inPage, int inWidth)
    {
        var width = MathF.Min(inWidth, MathF.Sqrt(MostPixels / shapes[inPage]));
        var options = new RenderOptions { Width = Math.Max(1, (int)width), Height = Math.Max(1, (int)MathF.Round(width * shapes[inPage])), WithAnnotations = true };
        try
        {
            lock (core)
            {
                using var bitmap = Conversion.ToImage(file, inPage, null, options);
                // An immutable bitmap gives its pixels to the image; otherwise they would be copied.
                bitmap.SetImmutable();
                return SKImage.FromBitmap(bitmap);
            }
        }
        catch (PdfException error) { throw new InvalidDataException(error.Message, error); }
    }
}
