using SkiaSharp;

namespace Norvel.Engine;

/// <summary>
/// A text that was shaped, ordered and broken into lines. It never changes; its owner keeps it until text, style or width change. Positions are
/// relative to the upper left corner of the text, which <see cref="OriginIn"/> places in a frame. Indexes count characters of the given text.
/// </summary>
public sealed class TextLayout
{
    readonly TextStyle style;
    readonly TextComposer composed;
    readonly float size;
    readonly int length;
    TextDrawing? drawing;

    public float Width => composed.Width;
    public float Height => composed.Height;
    public int LineCount => composed.Rows.Count;
    /// <summary>Whether a word was broken because it is longer than a line.</summary>
    public bool BreaksWord => composed.BrokenWords > 0;
    /// <summary>The size of the letters after fitting.</summary>
    public float Size => size;
    public bool RightToLeft => composed.RightToLeft;

    TextLayout(in TextStyle inStyle, TextComposer inComposed, float inSize, int inLength)
    {
        style = inStyle;
        composed = inComposed;
        size = inSize;
        length = inLength;
    }

    /// <param name="inWidth">The width at which lines are broken; 0 or infinity for no line breaks.</param>
    /// <param name="inHeight">The height that the text has to fit into; 0 for any height.</param>
    public static TextLayout Create(string inText, in TextStyle inStyle, TextMode inMode, float inWidth, float inHeight = 0)
    {
        var text = inText ?? "";
        var fit = new TextFit(text, inStyle, inMode, inWidth, inHeight);
        var (composed, size) = fit.Compose();
        return new TextLayout(inStyle, composed, size, text.Length);
    }

    /// <summary>Returns the width of the widest line without wrapping, and the height at the given width.</summary>
    public static (float width, float height) Measure(string inText, in TextStyle inStyle, TextMode inMode, float inWidth = 0)
    {
        var free = inStyle with { Overflow = TextOverflow.Overflow };
        var unwrapped = Create(inText, free, inMode, 0);
        var wraps = free.Wrap && inWidth > 0 && unwrapped.Width > inWidth;
        return (unwrapped.Width, wraps ? Create(inText, free, inMode, inWidth).Height : unwrapped.Height);
    }

    /// <summary>Returns the upper left corner of the text when it is drawn into the frame.</summary>
    public SKPoint OriginIn(SKRect inFrame) =>
        new(inFrame.Left + (inFrame.Width - Width) * Across, inFrame.Top + (inFrame.Height - Height) * Down);

    float Down => (int)style.Anchor / 3 / 2f;
    float Across => (int)style.Anchor % 3 / 2f;

    public void Draw(SKCanvas inCanvas, SKRect inFrame) => Draw(inCanvas, inFrame, style.Color);

    /// <summary>Draws the text in another colour. Parts with a colour of their own keep it.</summary>
    public void Draw(SKCanvas inCanvas, SKRect inFrame, SKColor inColor)
    {
        drawing ??= new TextDrawing(composed.Rows, Width, Across, style.Pictures);
        // Diacritics and slanted letters reach beyond the measured lines.
        drawing.Draw(inCanvas, OriginIn(inFrame), inColor, new SKRect(-size, -size, Width + size, Height + size));
    }

    /// <summary>Returns the vertical line, without width, where a caret before this character stands.</summary>
    public SKRect CaretAt(int inIndex)
    {
        var index = Math.Clamp(inIndex, 0, length);
        var row = RowOf(index);
        var x = RowLeft(row) + CaretIn(row, Math.Clamp(index, row.Start, row.End));
        return new SKRect(x, row.Baseline - size * 0.85f, x, row.Baseline + size * 0.25f);
    }

    /// <summary>Returns where the line with the caret before this character begins and ends. A wrapped line ends where the next one begins.</summary>
    public (int start, int end) LineAt(int inIndex)
    {
        var row = RowOf(inIndex);
        return (row.Start, row.End);
    }

    /// <summary>Returns the index at which a caret would be closest to the point.</summary>
    public int IndexAt(float inX, float inY)
    {
        var row = composed.Rows[^1];
        foreach (var candidate in composed.Rows)
            if (inY < candidate.Top + candidate.Height)
            {
                row = candidate;
                break;
            }
        var x = inX - RowLeft(row);
        var best = row.Start;
        var distance = float.MaxValue;
        foreach (var run in row.Runs)
            for (var i = 0; i < run.Carets.Length; i++)
            {
                var away = Math.Abs(run.X + run.Carets[i] - x);
                // Before and after a mark, the caret stands at the same point. The later index keeps a letter and its mark together.
                if (away > distance || away == distance && run.Origins[i] < best) continue;
                best = run.Origins[i];
                distance = away;
            }
        return best;
    }

    /// <summary>Returns the rectangles that a selection covers. There are several when it includes several lines or directions.</summary>
    public IReadOnlyList<SKRect> RangeRects(int inFrom, int inTo)
    {
        var boxes = new List<SKRect>();
        var (from, to) = (Math.Min(inFrom, inTo), Math.Max(inFrom, inTo));
        foreach (var row in composed.Rows)
            foreach (var run in row.Runs)
            {
                if (run.End <= from || run.Start >= to) continue;
                var a = run.Carets[Place(run, Math.Max(from, run.Start))];
                var b = run.Carets[Place(run, Math.Min(to, run.End))];
                if (a == b) continue;
                var left = RowLeft(row) + run.X;
                var box = new SKRect(left + Math.Min(a, b), row.Top, left + Math.Max(a, b), row.Top + row.Height);
                if (boxes.Count > 0 && boxes[^1].Top == box.Top && Math.Abs(boxes[^1].Right - box.Left) < 0.01f)
                    boxes[^1] = new SKRect(boxes[^1].Left, box.Top, box.Right, box.Bottom);
                else boxes.Add(box);
            }
        return boxes;
    }

    float RowLeft(TextRow inRow) => (Width - inRow.Width) * Across;

    TextRow RowOf(int inIndex)
    {
        var rows = composed.Rows;
        for (var i = rows.Count - 1; i > 0; i--)
            if (inIndex >= rows[i].Start) return rows[i];
        return rows[0];
    }

    /// <summary>Returns the position beside the character before the caret, so that the caret doesn't jump where the direction changes.</summary>
    static float CaretIn(TextRow inRow, int inIndex)
    {
        TextRun? before = null, after = null;
        foreach (var run in inRow.Runs)
        {
            if (run.Start < inIndex && inIndex <= run.End) before = run;
            if (run.Start <= inIndex && inIndex < run.End) after = run;
        }
        if ((before ?? after) is { } found) return found.X + found.Carets[Place(found, inIndex)];
        return inRow.RightToLeft ? inRow.Width : 0;
    }

    static int Place(TextRun inRun, int inIndex)
    {
        var place = Array.BinarySearch(inRun.Origins, inIndex);
        return place >= 0 ? place : Math.Max(0, ~place - 1);
    }
}
