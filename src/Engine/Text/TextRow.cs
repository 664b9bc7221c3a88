using SkiaSharp;

namespace Norvel.Engine;

/// <summary>Glyphs of one font and direction, at their positions in the row.</summary>
sealed class TextRun
{
    /// <summary>The first character and the one after the last, as positions in the given text.</summary>
    public required int Start, End;
    public required bool RightToLeft;
    public required float Width;
    /// <summary>The position of a caret before each character and at the end, from the run's left edge.</summary>
    public required float[] Carets;
    public required int[] Origins;
    public required ushort[] Glyphs;
    public required SKPoint[] Points;
    public required SKTypeface Face;
    public required float Size;
    public required int Weight;
    public required TextSource.Look Look;
    public required int Level;
    public float X;

    public SKFont MakeFont() => new(Face, Size)
    {
        Subpixel = true,
        Hinting = SKFontHinting.None,
        Edging = SKFontEdging.Antialias,
        Embolden = Weight - Face.FontWeight >= 200,
        // Arabic letters are never slanted.
        SkewX = Look.Italic && !RightToLeft ? -0.2f : 0,
    };
}

/// <summary>One line of text, with its runs from left to right.</summary>
sealed class TextRow
{
    public required TextRun[] Runs;
    public required int Start, End;
    public required float Width;
    public required bool RightToLeft;
    /// <summary>Upper edge and baseline, measured from the top of the text, and the height. They are set when all rows are known.</summary>
    public float Top, Baseline, Height;

    /// <summary>Returns how far the drawn letters reach above and below the baseline.</summary>
    public (float above, float below) Ink()
    {
        float above = 0, below = 0;
        foreach (var run in Runs)
        {
            if (run.Look.Box is { } box)
            {
                above = Math.Max(above, box.Above);
                below = Math.Max(below, box.Below);
                continue;
            }
            if (run.Glyphs.Length == 0) continue;
            using var font = run.MakeFont();
            var widths = new float[run.Glyphs.Length];
            var bounds = new SKRect[run.Glyphs.Length];
            font.GetGlyphWidths(run.Glyphs, widths, bounds);
            for (var i = 0; i < bounds.Length; i++)
            {
                above = Math.Max(above, -bounds[i].Top - run.Points[i].Y);
                below = Math.Max(below, bounds[i].Bottom + run.Points[i].Y);
            }
        }
        return (above, below);
    }

    public void Emit(TextDrawing inDrawing, float inX, float inBaseline, SKColor? inColor)
    {
        foreach (var run in Runs)
        {
            var color = run.Look.Color ?? inColor;
            if (run.Look.Box is { } box) box.Emit(inDrawing, inX + run.X, inBaseline, color);
            else inDrawing.Add(run, inX + run.X, inBaseline, color);
        }
    }
}
