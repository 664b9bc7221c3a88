using SkiaSharp;

namespace Norvel.Engine;

/// <summary>A laid-out text as a few native drawing calls, which can be repeated without allocating memory.</summary>
sealed class TextDrawing
{
    readonly record struct Step(SKColor? Color, SKTextBlob? Glyphs, SKPath? Line, float LineWidth, SKRect Bar, string? Picture);

    readonly List<Step> steps = [];
    readonly List<(SKColor? color, SKTextBlobBuilder builder)> open = [];
    readonly SKPaint paint = new() { IsAntialias = true, StrokeCap = SKStrokeCap.Round, StrokeJoin = SKStrokeJoin.Round };
    // With an outline of width 0, Skia fills the letters itself. The font library would leave notches in stems that consist of overlapping parts.
    readonly SKPaint ink = new() { IsAntialias = true, Style = SKPaintStyle.StrokeAndFill };
    readonly InlinePicture? pictures;
    // Whether a half-transparent text has to be drawn as one layer: joined letters overlap a
    // little, which would be visible, and pictures don't use the text's colour.
    bool fadesAsOne;

    public TextDrawing(IEnumerable<TextRow> inRows, float inWidth, float inAlign, InlinePicture? inPictures)
    {
        pictures = inPictures;
        foreach (var row in inRows) row.Emit(this, (inWidth - row.Width) * inAlign, row.Baseline, null);
        foreach (var (color, builder) in open)
        {
            if (builder.Build() is { } glyphs) steps.Add(new(color, glyphs, null, 0, default, null));
            builder.Dispose();
        }
        open.Clear();
    }

    public void Add(TextRun inRun, float inX, float inBaseline, SKColor? inColor)
    {
        fadesAsOne |= inRun.RightToLeft;
        // Glyph 0 is the empty box that a font has for missing characters. A gap is easier to read.
        var count = inRun.Glyphs.Count(glyph => glyph != 0);
        if (count == 0) return;
        var glyphs = new ushort[count];
        var points = new SKPoint[count];
        for (int i = 0, n = 0; i < inRun.Glyphs.Length; i++)
        {
            if (inRun.Glyphs[i] == 0) continue;
            glyphs[n] = inRun.Glyphs[i];
            points[n++] = new(inX + inRun.Points[i].X, inBaseline + inRun.Points[i].Y);
        }
        using var font = inRun.MakeFont();
        BuilderFor(inColor).AddPositionedRun(glyphs, font, points);
    }

    SKTextBlobBuilder BuilderFor(SKColor? inColor)
    {
        foreach (var (color, builder) in open)
            if (color == inColor) return builder;
        open.Add((inColor, new()));
        return open[^1].builder;
    }

    public void AddBar(SKRect inBar, SKColor? inColor) => steps.Add(new(inColor, null, null, 0, inBar, null));

    public void AddLine(SKPoint[] inCorners, float inWidth, SKColor? inColor)
    {
        using var line = new SKPathBuilder();
        line.AddPoly(inCorners, false);
        steps.Add(new(inColor, null, line.Detach(), inWidth, default, null));
    }

    public void AddPicture(string inName, SKRect inPlace)
    {
        fadesAsOne = true;
        steps.Add(new(null, null, null, 0, inPlace, inName));
    }

    public void Draw(SKCanvas inCanvas, SKPoint inOrigin, SKColor inColor, SKRect inBounds)
    {
        var layered = fadesAsOne && inColor.Alpha < 255;
        var count = inCanvas.Save();
        inCanvas.Translate(inOrigin);
        if (layered)
        {
            paint.Color = SKColors.Black.WithAlpha(inColor.Alpha);
            inCanvas.SaveLayer(inBounds, paint);
            inColor = inColor.WithAlpha(255);
        }
        foreach (var step in steps)
        {
            paint.Color = step.Color is { } own ? own.WithAlpha((byte)(own.Alpha * inColor.Alpha / 255)) : inColor;
            if (step.Glyphs != null)
            {
                ink.Color = paint.Color;
                inCanvas.DrawText(step.Glyphs, 0, 0, ink);
            }
            else if (step.Picture != null) pictures?.Invoke(inCanvas, step.Picture, step.Bar);
            else if (step.Line != null)
            {
                paint.IsStroke = true;
                paint.StrokeWidth = step.LineWidth;
                inCanvas.DrawPath(step.Line, paint);
                paint.IsStroke = false;
            }
            else inCanvas.DrawRoundRect(step.Bar, step.Bar.Height / 2, step.Bar.Height / 2, paint);
        }
        inCanvas.RestoreToCount(count);
    }
}
