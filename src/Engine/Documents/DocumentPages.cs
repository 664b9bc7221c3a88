using SkiaSharp;

namespace Norvel.Engine;

/// <summary>
/// The pages of a document, one below the other or side by side. Only visible pages are drawn, one after the other in the
/// background. Until a new picture of a page is ready, it stays white or shows the previous one.
/// </summary>
sealed class DocumentPages : Graphic
{
    const float Gap = 20, Margin = 24;

    static readonly SKColor Edge = new(0x1427304F);
    static readonly SKSamplingOptions Smooth = new(SKFilterMode.Linear);

    readonly Dictionary<int, (SKImage? image, int width)> drawn = [];
    PagedDocument? document;
    float[] tops = [0];
    float pageWidth;
    int columns = 1;
    bool fromRight, isDrawing;

    /// <summary>Raised when a page can't be drawn, with its index and the reason.</summary>
    public event Action<int, string>? OnDamaged;

    public int DrawnCount => drawn.Count;
    public int RowCount => tops.Length - 1;
    public float TopOf(int inRow) => tops[inRow];

    /// <summary>Returns the row at this distance from the top.</summary>
    public int RowAt(float inDown)
    {
        var place = Array.BinarySearch(tops, inDown);
        return Math.Clamp(place >= 0 ? place : ~place - 1, 0, Math.Max(0, RowCount - 1));
    }

    public void Show(PagedDocument? inDocument)
    {
        foreach (var (image, _) in drawn.Values) image?.Dispose();
        drawn.Clear();
        document = inDocument;
        isDrawing = false;
        Redraw();
    }

    /// <returns>The size of all pages together.</returns>
    public System.Numerics.Vector2 Arrange(float inPageWidth, int inColumns, bool inFromRight)
    {
        (pageWidth, columns, fromRight) = (inPageWidth, inColumns, inFromRight);
        var count = document?.PageCount ?? 0;
        tops = new float[(count + columns - 1) / columns + 1];
        tops[0] = Margin;
        for (var row = 0; row < RowCount; row++)
        {
            var height = 0f;
            for (var page = row * columns; page < Math.Min(count, (row + 1) * columns); page++) height = MathF.Max(height, pageWidth * document!.ShapeOf(page));
            tops[row + 1] = tops[row] + height + Gap;
        }
        Redraw();
        return new(columns * (pageWidth + Gap) - Gap + 2 * Margin, tops[^1] - Gap + Margin);
    }

    SKRect PlaceOf(int inPage, float inWidth)
    {
        var column = inPage % columns;
        if (fromRight) column = columns - 1 - column;
        var left = (inWidth - columns * (pageWidth + Gap) + Gap) / 2 + column * (pageWidth + Gap);
        return SKRect.Create(left, tops[inPage / columns], pageWidth, pageWidth * document!.ShapeOf(inPage));
    }

    /// <summary>Releases the pictures of pages that were scrolled out of sight.</summary>
    public void ReleaseHidden(float inTop, float inBottom)
    {
        foreach (var (page, (image, _)) in drawn)
        {
            var row = page / columns;
            if (tops[row + 1] > inTop && tops[row] < inBottom || image == null) continue;
            image.Dispose();
            drawn.Remove(page);
        }
    }

    protected internal override void Draw(SKCanvas inCanvas, SKSize inSize, float inAlpha)
    {
        if (document == null || !inCanvas.GetLocalClipBounds(out var seen)) return;
        var paints = Host.Display.Paints;
        var end = Math.Min(document.PageCount, (RowAt(seen.Bottom) + 1) * columns);
        for (var page = RowAt(seen.Top) * columns; page < end; page++)
        {
            var place = PlaceOf(page, inSize.Width);
            if (place.Top > seen.Bottom || place.Bottom < seen.Top) continue;
            var around = place;
            around.Inflate(3, 3);
            inCanvas.DrawRect(around, paints.Fill(Edge, inAlpha));
            inCanvas.DrawRect(place, paints.Fill(SKColors.White, inAlpha));
            var width = (int)MathF.Round(place.Width * inCanvas.TotalMatrix.ScaleX);
            var (image, isWide) = drawn.GetValueOrDefault(page);
            if (image != null) inCanvas.DrawImage(image, place, Smooth, inAlpha < 1 ? paints.Layer(inAlpha) : null);
            if (isWide != width && !isDrawing) DrawPage(document, page, width);
        }
    }

    void DrawPage(PagedDocument inDocument, int inPage, int inWidth)
    {
        isDrawing = true;
        var queue = Host.Main;
        PagedDocument.InBackground(() =>
        {
            SKImage? image = null;
            var fault = "";
            try { image = inDocument.Draw(inPage, inWidth); }
            catch (Exception error) { fault = error.Message; }
            queue.Post(() => Take(inDocument, inPage, inWidth, image, fault));
        });
    }

    void Take(PagedDocument inDocument, int inPage, int inWidth, SKImage? inImage, string inFault)
    {
        if (inDocument != document)
        {
            inImage?.Dispose();
            return;
        }
        isDrawing = false;
        if (drawn.Remove(inPage, out var old)) old.image?.Dispose();
        // A damaged page stays white and isn't drawn again at this size.
        drawn[inPage] = (inImage, inWidth);
        if (inImage == null) OnDamaged?.Invoke(inPage, inFault);
        Redraw();
    }

    protected internal override void OnDestroyed() => Show(null);
}
