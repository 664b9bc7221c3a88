/*
 * Places the parts of a fraction, a power or index, and a root around the baseline of the
 * surrounding text. MathReader lays out the rows first, at the size of the text times the box's
 * scale, and passes the unscaled size to the constructor. The constructor derives the offsets and
 * the box's extent from the rows' ink, and Emit draws with the same offsets, so both must change
 * together. Offsets grow downwards from the baseline, whereas Above and Below are distances from
 * it.
 */
using SkiaSharp;

namespace Norvel.Engine;

// All constants are fractions of the text size.

sealed class FractionBox : InlineBox
{
    public const float Scale = 0.74f;
    // The fraction bar lies at half the height of a digit, like plus and minus signs.
    const float Axis = 0.3f, BarHeight = 0.1f, Gap = 0.13f, Overhang = 0.09f, Margin = 0.05f, DigitHeight = 0.61f;

    readonly TextRow upper, lower;
    readonly float size, upperBaseline, lowerBaseline;

    public FractionBox(TextRow inUpper, TextRow inLower, float inSize)
    {
        (upper, lower, size) = (inUpper, inLower, inSize);
        var up = inUpper.Ink();
        var down = inLower.Ink();
        // Round digits reach a little further than flat ones. This is ignored, so that all fractions in a line have the same height.
        var digits = DigitHeight * Scale * size;
        // Parts that reach less than 0.03 of the size below their baseline count as flat. Deeper
        // ones, such as a "y", lift the upper row so that they don't touch the bar.
        var over = up.below < 0.03f * size ? 0 : up.below;
        upperBaseline = -(Axis + BarHeight / 2 + Gap) * size - over;
        // With digits at size 100, this is -12 + 45.14 = 33.14, and the upper baseline is at -48.
        // Taller content moves the lower row further down.
        lowerBaseline = (-Axis + BarHeight / 2 + Gap) * size + Math.Max(digits, down.above);
        Above = -upperBaseline + Math.Max(digits, up.above);
        Below = lowerBaseline + down.below;
        // The bar leaves out the margins, so it extends beyond the wider row by the overhang on
        // both sides.
        Width = Math.Max(upper.Width, lower.Width) + 2 * (Overhang + Margin) * size;
    }

    public override void Emit(TextDrawing inDrawing, float inX, float inBaseline, SKColor? inColor)
    {
        upper.Emit(inDrawing, inX + (Width - upper.Width) / 2, inBaseline + upperBaseline, inColor);
        lower.Emit(inDrawing, inX + (Width - lower.Width) / 2, inBaseline + lowerBaseline, inColor);
        var top = inBaseline - (Axis + BarHeight / 2) * size;
        inDrawing.AddBar(SKRect.Create(inX + Margin * size, top, Width - 2 * Margin * size, BarHeight * size), inColor);
    }
}

/// <summary>A power or an index: smaller text above or below the line.</summary>
sealed class ScriptBox : InlineBox
{
    public const float Scale = 0.62f;
    const float Raised = 0.36f, Lowered = 0.16f;

    readonly TextRow row;
    readonly float shift;

    public ScriptBox(TextRow inRow, float inSize, bool inRaised)
    {
        row = inRow;
        shift = (inRaised ? -Raised : Lowered) * inSize;
        var (above, below) = inRow.Ink();
        // Raising makes the shift negative, so it adds to the height above the line and reduces
        // the depth below it.
        Above = above - shift;
        Below = below + shift;
        Width = inRow.Width + 0.04f * inSize;
    }

    public override void Emit(TextDrawing inDrawing, float inX, float inBaseline, SKColor? inColor) =>
        row.Emit(inDrawing, inX, inBaseline + shift, inColor);
}

sealed class RootBox : InlineBox
{
    public const float DegreeScale = 0.45f;
    const float Stroke = 0.075f, Gap = 0.1f, Hook = 0.42f, DigitHeight = 0.61f;

    readonly TextRow content;
    readonly TextRow? degree;
    readonly float size, left, top, bottom;

    public RootBox(TextRow inContent, TextRow? inDegree, float inSize)
    {
        (content, degree, size) = (inContent, inDegree, inSize);
        var (above, below) = inContent.Ink();
        // The middle of the bar's stroke, hence half a stroke more here and in Above. Content
        // lower than a digit still gets a root of digit height.
        top = -Math.Max(above, DigitHeight * size) - (Gap + Stroke / 2) * size;
        bottom = Math.Max(below, 0.03f * size);
        // A degree may reach 0.14 of the size over the hook. Only a wider one pushes the root to
        // the right.
        left = Math.Max(0, (degree?.Width ?? 0) - 0.14f * size);
        Above = -top + Stroke / 2 * size;
        // The 0.4 must match the degree's baseline in Emit.
        if (degree != null) Above = Math.Max(Above, 0.4f * size + degree.Ink().above);
        Below = bottom + Stroke / 2 * size;
        Width = left + (Hook + 0.14f) * size + content.Width;
    }

    public override void Emit(TextDrawing inDrawing, float inX, float inBaseline, SKColor? inColor)
    {
        degree?.Emit(inDrawing, inX, inBaseline - 0.4f * size, inColor);
        var x = inX + left;
        SKPoint[] corners =
        [
            new(x + 0.05f * size, inBaseline - 0.24f * size),
            new(x + 0.13f * size, inBaseline - 0.3f * size),
            new(x + 0.24f * size, inBaseline + bottom),
            new(x + 0.38f * size, inBaseline + top),
            new(inX + Width - 0.06f * size, inBaseline + top),
        ];
        inDrawing.AddLine(corners, Stroke * size, inColor);
        content.Emit(inDrawing, x + Hook * size, inBaseline, inColor);
    }
}
