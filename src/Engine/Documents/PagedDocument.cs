using PDFtoImage;
using PDFtoImage.Exceptions;
using SkiaSharp;

// The library also lists older telephones, where this program never runs.
#pragma warning disable CA1416

namespace Norvel.Engine;

/// <summary>A PDF in memory. Opening it and drawing its pages takes a while: do both with <see cref="InBackground"/>.</summary>
sealed class PagedDocument
{
    /// <summary>Pixels of one page, whatever the zoom; beyond that it is drawn coarser.</summary>
    const float MostPixels = 12e6f;
    // A page that is nearly a line would be endlessly high or wide.
    const float Longest = 8;

    // The library's core bears only one caller at a time in the whole process.
    static readonly Lock core = new();
    // Always the same thread: the library keeps memory of its own for each one that calls it.
    static readonly OwnThread background = new("Documents");

    readonly byte[] file;
    readonly float[] shapes;

    PagedDocument(byte[] inFile, float[] inShapes) => (file, shapes) = (inFile, inShapes);

    /// <summary>For whatever opens or draws documents.</summary>
    public static void InBackground(Action inAction) => background.Do(inAction);

    public int PageCount => shapes.Length;
    /// <summary>The height of a page as a part of its width.</summary>
    public float ShapeOf(int inPage) => shapes[inPage];

    /// <exception cref="InvalidDataException">This is no document, or nobody can read it.</exception>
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
                // The image takes the pixels over in place of copying them.
                bitmap.SetImmutable();
                return SKImage.FromBitmap(bitmap);
            }
        }
        catch (PdfException error) { throw new InvalidDataException(error.Message, error); }
    }
}
