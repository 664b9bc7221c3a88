using System.Globalization;
using System.Text;
using SkiaSharp;

namespace Norvel.Engine;

/// <summary>A paragraph whose letters have been shaped. It can be cut into lines. All places are indexes in its text.</summary>
sealed class Paragraph
{
    /// <summary>A line with its runs in the order of the text.</summary>
    /// <param name="Outside">The width of the blanks at the end that lie outside the edge.</param>
    public readonly record struct Line(IReadOnlyList<TextRun> Runs, int Start, int End, float Outside);

    readonly record struct Part(int Start, int End, TextSource.Look Look, int Weight, LetterRun? Letters);

    // A text must fit into exactly the width that it was measured with, even if calculations have changed the last digits of that width.
    const float Tolerance = 0.1f;

    readonly string text;
    // The text with other letters for those that the font lacks.
    readonly string spelled;
    // The place of each character in the given text. Those of this paragraph begin at "first".
    readonly int[] origins;
    readonly int first;
    readonly TextStyle style;
    readonly float size;
    readonly int ownLevel;
    readonly byte[] levels;
    readonly List<Part> parts = [];
    // The width of each character, in the unit of LetterRun. Marks have none. Joined letters such as lam-alef share the width of their glyph.
    readonly int[] widths;
    // Whether a character is the first one of its cluster. Lines are only cut there.
    readonly bool[] begins;
    bool[]? mayBegin;
    // The part in which the next line begins.
    int next;

    /// <summary>How many words were broken because they don't fit into the width.</summary>
    public int BrokenWords { get; private set; }

    /// <param name="inStart">Where the paragraph begins in the text to which the origins and looks belong.</param>
    public Paragraph(string inText, int inStart, int[] inOrigins, IReadOnlyList<(int start, TextSource.Look look)> inLooks, in TextStyle inStyle, float inSize, bool inFromRight)
    {
        (first, origins, style, size, ownLevel) = (inStart, inOrigins, inStyle, inSize, inFromRight ? 1 : 0);
        text = LineBreaks.FirmBlanks(inText);
        widths = new int[text.Length];
        begins = new bool[text.Length];
        var hasArabic = text.AsSpan().ContainsAnyInRange('\u0590', '\u08FF');
        levels = Directions.Of(text, inFromRight, inFromRight || hasArabic ? [.. SetApart.In(inText, inFromRight, inStyle.IsFinished)] : []);

        spelled = text;
        bool[]? isForeign = null;
        if (hasArabic)
        {
            var face = Fonts.Get(inStyle.Font, inStyle.Weight);
            spelled = Spelling.For(face, text);
            foreach (var (start, end) in Spelling.ForeignWords(face, spelled)) Array.Fill(isForeign ??= new bool[text.Length], true, start, end - start);
        }
        var look = 0;
        for (int from = 0, to; from < text.Length; from = to)
        {
            while (look + 1 < inLooks.Count && inLooks[look + 1].start <= inStart + from) look++;
            var end = look + 1 < inLooks.Count ? Math.Min(text.Length, inLooks[look + 1].start - inStart) : text.Length;
            for (to = from + 1; to < end && levels[to] == levels[from] && isForeign?[to] == isForeign?[from];) to++;
            Add(from, to, inLooks[look].look, isForeign?[from] == true);
        }
    }

    void Add(int inStart, int inEnd, TextSource.Look inLook, bool inIsForeign)
    {
        if (inLook.Box is { } box)
        {
            (widths[inStart], begins[inStart]) = ((int)MathF.Ceiling(box.Width * LetterRun.Unit), true);
            parts.Add(new(inStart, inEnd, inLook, 0, null));
            return;
        }
        var weight = inLook.Bold ? Math.Max(700, Math.Min(800, style.Weight + 200)) : style.Weight;
        var look = inLook with { Italic = inLook.Italic || style.Italic };
        var face = inIsForeign ? Fonts.ForForeignWord(weight) : Fonts.Get(style.Font, weight);
        var letters = new LetterRun(spelled, inStart, inEnd, face, size, levels[inStart] % 2 == 1);
        // Neighbours that need the same other font are shaped together.
        var from = inStart;
        SKTypeface? present = null;
        foreach (var cluster in letters.Clusters())
        {
            var other = cluster.IsMissing ? SubstituteFor(cluster, face, weight) : null;
            if (other != present) AddLetters(cluster.Start);
            present = other;
            Measure(cluster);
        }
        AddLetters(inEnd);

        void AddLetters(int inTo)
        {
            if (inTo == from) return;
            var others = present == null ? null : new LetterRun(spelled, from, inTo, present, size, levels[from] % 2 == 1);
            foreach (var cluster in others?.Clusters() ?? []) Measure(cluster);
            parts.Add(new(from, inTo, look, weight, others ?? letters));
            from = inTo;
        }
    }

    // If the font lacks only a mark, the letter stays in its font. The last part of an emoji decides: several fonts have a thumb, but few its skin tone.
    SKTypeface? SubstituteFor(in LetterRun.Cluster inCluster, SKTypeface inFace, int inWeight)
    {
        var characters = spelled.AsSpan(inCluster.Start, inCluster.End - inCluster.Start);
        Rune.DecodeFromUtf16(characters, out var first, out _);
        Rune.DecodeLastFromUtf16(characters, out var last, out _);
        if (Fonts.Has(inFace, first.Value)) return null;
        return (last.IsBmp ? null : Fonts.Substitute(last.Value, inWeight)) ?? Fonts.Substitute(first.Value, inWeight);
    }

    void Measure(in LetterRun.Cluster inCluster)
    {
        var letters = 0;
        for (var i = inCluster.Start; i < inCluster.End; i++)
            if (i == inCluster.Start || HasWidth(i)) letters++;
        for (int i = inCluster.Start, n = 0; i < inCluster.End; i++)
        {
            begins[i] = i == inCluster.Start;
            widths[i] = 0;
            if (!begins[i] && !HasWidth(i)) continue;
            widths[i] = inCluster.Width * (n + 1) / letters - inCluster.Width * n / letters;
            n++;
        }
    }

    bool HasWidth(int inPlace) => !char.IsLowSurrogate(text[inPlace])
        && char.GetUnicodeCategory(text[inPlace]) is not (UnicodeCategory.NonSpacingMark or UnicodeCategory.EnclosingMark or UnicodeCategory.Format);

    /// <param name="inWidth">0 or infinity for a single line.</param>
    /// <param name="inMaxLines">If the text needs more lines, the last one ends with "…".</param>
    /// <param name="inIsLast">Whether only blanks follow this paragraph.</param>
    public IEnumerable<Line> Lines(float inWidth, int inMaxLines, bool inIsLast)
    {
        var limit = inWidth > 0 && inWidth < int.MaxValue / LetterRun.Unit ? (int)((inWidth + Tolerance) * LetterRun.Unit) : int.MaxValue;
        var count = 0;
        next = 0;
        for (int from = 0, to; from < text.Length; from = to)
        {
            (to, var breaksWord) = EndOfLine(from, limit);
            if ((to < text.Length || !inIsLast) && ++count == inMaxLines)
            {
                yield return CutShort(from, to, limit);
                yield break;
            }
            if (breaksWord) BrokenWords++;
            yield return MakeLine(from, to, limit);
        }
    }

    (int end, bool breaksWord) EndOfLine(int inStart, int inLimit)
    {
        var width = 0;
        for (var i = inStart; i < text.Length; i++)
        {
            width += widths[i];
            // Blanks at the end may lie outside the edge.
            if (width <= inLimit || LineBreaks.IsBlank(text[i])) continue;
            mayBegin ??= LineBreaks.In(text);
            for (var end = i; end > inStart; end--)
                if (begins[end] && mayBegin[end]) return (end, false);
            for (var end = i; end > inStart; end--)
                if (begins[end]) return (end, true);
        }
        return (text.Length, false);
    }

    Line MakeLine(int inStart, int inEnd, int inLimit)
    {
        var blanks = inEnd;
        while (blanks > inStart && LineBreaks.IsBlank(text[blanks - 1])) blanks--;
        var runs = new List<TextRun>();
        AddRuns(runs, inStart, blanks, null);
        AddRuns(runs, blanks, inEnd, ownLevel);
        // At the end of the paragraph, the user may just have typed the blanks. They count as long as they fit.
        var inside = blanks;
        if (inEnd == text.Length)
            for (var width = WidthOf(inStart, blanks); inside < inEnd && (width += widths[inside]) <= inLimit;) inside++;
        return new(runs, origins[first + inStart], origins[first + inEnd], (float)WidthOf(inside, inEnd) / LetterRun.Unit);
    }

    /// <summary>Makes a line that ends with "…".</summary>
    Line CutShort(int inStart, int inEnd, int inLimit)
    {
        var look = parts.FindLast(part => part.Start < inEnd).Look with { Box = null };
        var place = new int[2];
        var dots = new Paragraph("…", 0, place, [(0, look)], style, size, ownLevel == 1);
        int end = inStart, width = dots.WidthOf(0, 1);
        for (var i = inStart; i < text.Length && (width += widths[i]) <= inLimit; i++)
            if (i + 1 == text.Length || begins[i + 1]) end = i + 1;
        while (end > inStart && LineBreaks.IsBlank(text[end - 1])) end--;
        // The dots have no characters of their own, so they get the position of the end of the text before them.
        Array.Fill(place, origins[first + end]);
        var runs = new List<TextRun>();
        AddRuns(runs, inStart, end, null);
        dots.AddRuns(runs, 0, 1, null);
        return new(runs, origins[first + inStart], origins[first + end], 0);
    }

    int WidthOf(int inStart, int inEnd)
    {
        var width = 0;
        for (var i = inStart; i < inEnd; i++) width += widths[i];
        return width;
    }

    void AddRuns(List<TextRun> ioRuns, int inStart, int inEnd, int? inLevel)
    {
        while (next < parts.Count && parts[next].End <= inStart) next++;
        for (var i = next; i < parts.Count && parts[i].Start < inEnd; i++)
            ioRuns.Add(MakeRun(parts[i], Math.Max(inStart, parts[i].Start), Math.Min(inEnd, parts[i].End), inLevel ?? levels[parts[i].Start]));
    }

    TextRun MakeRun(in Part inPart, int inStart, int inEnd, int inLevel)
    {
        var fromRight = inLevel % 2 == 1;
        var width = WidthOf(inStart, inEnd);
        var carets = new float[inEnd - inStart + 1];
        for (int i = 0, passed = 0; i < carets.Length; i++)
        {
            carets[i] = (float)(fromRight ? width - passed : passed) / LetterRun.Unit;
            if (inStart + i < inEnd) passed += widths[inStart + i];
        }
        var (glyphs, points) = inPart.Letters?.Cut(inStart, inEnd) ?? ([], []);
        return new TextRun
        {
            Start = origins[first + inStart],
            End = origins[first + inEnd],
            Origins = origins[(first + inStart)..(first + inEnd + 1)],
            RightToLeft = fromRight,
            Width = (float)width / LetterRun.Unit,
            Carets = carets,
            Glyphs = glyphs,
            Points = points,
            Face = inPart.Letters?.Face ?? Fonts.Get(style.Font, style.Weight),
            Size = size,
            Weight = inPart.Weight,
            Look = inPart.Look,
            Level = inLevel,
        };
    }
}
