namespace Norvel.Engine;

/// <summary>Finds the letter size and the line breaks with which a text fits into its frame.</summary>
sealed class TextFit(string inText, TextStyle inStyle, TextMode inMode, float inWidth, float inHeight)
{
    const float OneLineLimit = 0.8f, WholeWordLimit = 0.5f, SmallestToRead = 20, SmallestStep = 0.93f, Slack = 0.1f;

    readonly bool limitsWidth = inWidth > 0 && float.IsFinite(inWidth);
    readonly bool limitsHeight = inHeight > 0 && float.IsFinite(inHeight);

    public (TextComposer composed, float size) Compose() => inStyle.Overflow switch
    {
        TextOverflow.Shrink => Shrink(),
        TextOverflow.Ellipsis => Cut(),
        _ => (At(inStyle.Size, inStyle.Wrap ? inWidth : 0), inStyle.Size),
    };

    TextComposer At(float inSize, float inBreak, int inMaxRows = int.MaxValue)
    {
        var source = inMode switch
        {
            TextMode.Math => MathReader.Read(inText, inStyle, inSize),
            TextMode.Rich => RichReader.Read(inText, inSize),
            _ => TextSource.Plain(inText),
        };
        return new TextComposer(source, inText.Length, inStyle, inMode, inSize, inBreak, limitsHeight ? inHeight : float.PositiveInfinity, inMaxRows);
    }

    bool Fits(TextComposer inComposed) =>
        (!limitsWidth || inComposed.Width <= inWidth + Slack) && (!limitsHeight || inComposed.Height <= inHeight + Slack);

    (TextComposer, float) Shrink()
    {
        var size = inStyle.Size;
        var oneLine = At(size, 0);
        if (Fits(oneLine)) return (oneLine, size);

        // All measures of a text except its frame grow with the letter size. So the factor that makes it fit is computed at once.
        var frame = 2 * oneLine.Frame;
        var factor = 0.9999f * Math.Min(limitsWidth ? inWidth / oneLine.Width : 1, limitsHeight ? Math.Max(1, inHeight - frame) / (oneLine.Height - frame) : 1);
        var small = size * Math.Min(1, factor);
        if (!inStyle.Wrap || !limitsWidth || factor >= OneLineLimit) return (At(small, 0), small);
        // A long text isn't composed at sizes at which it would need more than twice the room.
        var length = oneLine.Rows.Sum(static row => row.Width) / size;
        while (limitsHeight && size >= 1 && Math.Max(length * size, oneLine.Rows.Count * inWidth) * size > 2 * inWidth * inHeight) size *= SmallestStep;
        (TextComposer composed, float size)? broken = null;
        while (true)
        {
            var wrapped = At(size, inWidth);
            var fits = Fits(wrapped);
            if (fits && wrapped.BrokenWords == 0 || size < 1) return (wrapped, size);
            if (fits && (broken == null || wrapped.BrokenWords < broken.Value.composed.BrokenWords)) broken = (wrapped, size);
            // A word that would be too small to read in one piece is broken, at the size that breaks the fewest words.
            if (size < MathF.Min(SmallestToRead, inStyle.Size * WholeWordLimit) && broken is { } legible) return legible;
            size *= SmallestStep;
            // Several lines are used only if their letters are larger than those of one line.
            if (size < small) return (At(small, 0), small);
        }
    }

    (TextComposer, float) Cut()
    {
        var size = inStyle.Size;
        var rows = inStyle.Wrap ? int.MaxValue : 1;
        var composed = At(size, inWidth, rows);
        while (!Fits(composed) && composed.Rows.Count > 1)
        {
            // Rows can differ in height. All rows beyond the frame are removed, but at least one.
            rows = Math.Max(1, Math.Min(composed.Rows.Count - 1, composed.Rows.Count(row => row.Top + row.Height <= inHeight + Slack)));
            composed = At(size, inWidth, rows);
        }
        // Not even one row fits, or not even the ellipsis, so the letters are made smaller. One step may not be
        // enough: the row then holds more of the text, which may be higher, such as a fraction.
        while (!Fits(composed) && size > 1)
        {
            size *= Math.Min(limitsWidth ? inWidth / composed.Width : 1, limitsHeight ? inHeight / composed.Height : 1);
            composed = At(size, inWidth, 1);
        }
        return (composed, size);
    }
}
