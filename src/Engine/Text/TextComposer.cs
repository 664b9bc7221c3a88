using SkiaSharp;

namespace Norvel.Engine;

/// <summary>Turns a source into rows: chooses the direction of the text, orders the runs of each row and computes the heights.</summary>
sealed class TextComposer
{
    // The letters of the program's font lie high in their line. Moved down by this, they look centred in a button, and accents stay inside.
    const float Drop = 0.05f, DropWithMarks = 0.13f;

    static readonly char[] lineEndings = ['\n', '\v', '\f', '\r', '\u0085', '\u2028', '\u2029'];

    readonly TextStyle style;
    readonly float size;
    readonly string text;
    readonly int[] origins;
    readonly IReadOnlyList<(int start, TextSource.Look look)> looks;
    readonly bool rightToLeft, hasArabic;
    readonly List<TextRow> rows = [];

    public IReadOnlyList<TextRow> Rows => rows;
    public bool RightToLeft => rightToLeft;
    public float Width { get; private set; }
    public float Height { get; private set; }
    /// <summary>The space above and below a text with vowel marks that is kept free for a frame, whatever the size of the letters.</summary>
    public float Frame { get; private set; }
    /// <summary>How many words were broken because they don't fit into the width.</summary>
    public int BrokenWords { get; private set; }

    /// <param name="inHeight">
    /// The available height. If it is too small for the usual space around vowel marks, lines take only what their own marks need.
    /// </param>
    public TextComposer(TextSource inSource, int inLength, in TextStyle inStyle, TextMode inMode, float inSize, float inWidth, float inHeight, int inMaxRows)
    {
        style = inStyle;
        size = inSize;
        text = inSource.Text;
        looks = inSource.Looks;
        origins = inSource.FinishOrigins(inLength);
        hasArabic = ArabicText.HasArabic(text);
        rightToLeft = Direction(inMode == TextMode.RightToLeft || style.RightToLeft == true);

        var start = 0;
        while (rows.Count < inMaxRows)
        {
            var end = text.IndexOfAny(lineEndings, start);
            AddParagraph(start, end < 0 ? text.Length : end, inWidth, inMaxRows);
            if (end < 0) break;
            start = end + (end + 1 < text.Length && text[end] == '\r' && text[end + 1] == '\n' ? 2 : 1);
        }
        Stack(inHeight);
    }

    /// <summary>
    /// Returns whether the text is read from right to left. A text that begins in the screen's script, or contains
    /// only numbers and units, follows the screen. Any other text is read from right to left if enough of its letters
    /// are Arabic, such as "livre = كتاب" on an Arabic screen. A direction mark at the beginning decides alone.
    /// </summary>
    bool Direction(bool inWanted)
    {
        if (text is [ArabicText.FromLeft or ArabicText.FromRight, ..]) return text[0] == ArabicText.FromRight;
        if (!hasArabic && !inWanted) return false;
        int arabic = 0, others = 0, from = 0;
        foreach (var piece in SetApart.In(text, true, style.IsFinished).Append(new(text.Length, text.Length)))
        {
            foreach (var letter in text.AsSpan(from, piece.Start - from))
            {
                if (!char.IsLetter(letter)) continue;
                var isArabic = ArabicText.IsArabicLetter(letter);
                if (arabic + others == 0 && isArabic == inWanted) return inWanted;
                if (isArabic) arabic++;
                else others++;
            }
            if (!piece.HasWords) from = piece.End;
        }
        // On an Arabic screen, Arabic punctuation is enough, even without Arabic letters: "Paris ؟" is the end of an Arabic question.
        if (arabic + others == 0 || inWanted && arabic == 0 && text.AsSpan().ContainsAny('؟', '،', '؛')) return inWanted;
        return inWanted ? arabic * 4 > others : arabic * 2 >= others;
    }

    void AddParagraph(int inStart, int inEnd, float inWidth, int inMaxRows)
    {
        if (inStart == inEnd)
        {
            rows.Add(new TextRow { Runs = [], Start = origins[inStart], End = origins[inEnd], Width = 0, RightToLeft = rightToLeft });
            return;
        }
        var paragraph = new Paragraph(text[inStart..inEnd], inStart, origins, looks, style, size, rightToLeft);
        foreach (var line in paragraph.Lines(inWidth, inMaxRows - rows.Count, text.AsSpan(inEnd).IsWhiteSpace())) rows.Add(MakeRow(line));
        BrokenWords += paragraph.BrokenWords;
    }

    TextRow MakeRow(in Paragraph.Line inLine)
    {
        TextRun[] runs = [.. inLine.Runs];
        Order(runs);
        // Blanks at the end of a row lie outside its edge, on the left when the text is read from right to left.
        var x = rightToLeft ? -inLine.Outside : 0;
        foreach (var run in runs)
        {
            run.X = x;
            x += run.Width;
        }
        return new TextRow { Runs = runs, Start = inLine.Start, End = inLine.End, Width = runs.Sum(static run => run.Width) - inLine.Outside, RightToLeft = rightToLeft };
    }

    /// <summary>Sorts runs from reading order into their order on the screen. The most deeply nested ones are reversed first.</summary>
    static void Order(TextRun[] ioRuns)
    {
        for (var level = ioRuns.Max(static run => run.Level); level > 0; level--)
            for (var i = 0; i < ioRuns.Length; i++)
            {
                var from = i;
                while (i < ioRuns.Length && ioRuns[i].Level >= level) i++;
                if (i - from > 1) Array.Reverse(ioRuns, from, i - from);
            }
    }

    void Stack(float inHeight)
    {
        var hasMarks = ArabicText.HasMarks(text);
        // A single line needs no distance from others.
        var scale = size * (rows.Count > 1 ? style.LineSpacing : 1);
        // There is usually room for any vowel mark. If the height is too small for that, a line takes only what its own marks need.
        var isTight = hasMarks && rows.Count * scale * 1.7f > inHeight;
        var height = scale * (isTight ? 1.35f : hasMarks ? 1.7f : hasArabic ? 1.35f : 1.15f);
        using var font = new SKFont(Fonts.Get(style.Font, style.Weight), size);
        var metrics = font.Metrics;
        var above = (height - (metrics.Descent - metrics.Ascent)) / 2 - metrics.Ascent + size * (hasMarks && !isTight ? DropWithMarks : Drop);
        Frame = hasMarks ? style.Frame : 0;
        // The heights above fit only the program's own font. For other fonts, the drawn letters are measured.
        var looksAtInk = isTight || Frame > 0 || style.Font is not (null or Fonts.Default);
        foreach (var row in rows)
        {
            var ink = looksAtInk ? row.Ink() : default;
            if (row == rows[0]) ink.above += Frame;
            if (row == rows[^1]) ink.below += Frame;
            var up = Math.Max(ink.above, Math.Min(above, height - ink.below));
            var down = Math.Max(ink.below, height - up);
            foreach (var run in row.Runs)
            {
                if (run.Look.Box is not { } box) continue;
                up = Math.Max(up, box.Above + size * 0.08f);
                down = Math.Max(down, box.Below + size * 0.08f);
            }
            row.Top = Height;
            row.Height = up + down;
            row.Baseline = Height + up;
            Height += row.Height;
            Width = Math.Max(Width, row.Width);
        }
    }
}
