using System.Globalization;
using System.Numerics;
using SkiaSharp;
using Topten.RichTextKit;

namespace Norvel.Engine;

/// <summary>
/// Turns a source into rows. The text library shapes the letters and finds directions and line breaks. The order of the runs in a
/// row and the heights of the rows are computed here, because they must not depend on the fonts in use.
/// </summary>
sealed class TextComposer
{
    sealed class RunStyle : Style
    {
        public required SKTypeface Face;
        public required TextSource.Look Look;
        public required SetApart.Piece? Piece;
        public required bool IsStroke;
    }

    sealed class FaceOfStyle : FontMapper
    {
        public override SKTypeface TypefaceFromStyle(IStyle style, bool ignoreFontVariants) => ((RunStyle)style).Face;
    }

    // Sums of floats differ in their last digits, but a text must fit into exactly the width that it was measured with.
    const float Tolerance = 0.1f;
    // The letters of the program's font lie high in their line. Moved down by this, they look centred in a button, and accents stay inside.
    const float Drop = 0.05f, DropWithMarks = 0.13f;

    static readonly FaceOfStyle faceOfStyle = new();
    [ThreadStatic] static TextBlock? scratch;
    [ThreadStatic] static int scratchLength;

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
            var end = text.IndexOfAny(['\n', '\r', '\u2029'], start);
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
        var block = Scratch(inEnd - inStart);
        block.BaseDirection = rightToLeft ? TextDirection.RTL : TextDirection.LTR;
        block.MaxWidth = inWidth > 0 && float.IsFinite(inWidth) ? inWidth + Tolerance : null;
        block.MaxLines = inMaxRows == int.MaxValue ? null : inMaxRows - rows.Count;
        var characters = Fill(block, inStart, inEnd);
        foreach (var line in block.Lines) rows.Add(MakeRow(line, characters));
        var firm = block.Lines.Count > 1 ? LineBreaks.FirmBlanks(text[inStart..inEnd]) : "";
        for (var i = 0; i + 1 < block.Lines.Count; i++)
        {
            var next = block.Lines[i + 1].Start;
            var (before, after) = (characters[next - 1] - inStart, characters[next] - inStart);
            if (firm[before] == '\u00A0' || firm[after] == '\u00A0' || char.IsLetterOrDigit(firm[before]) && char.IsLetterOrDigit(firm[after])) BrokenWords++;
        }
        // Releases the library's pooled objects. Everything that is needed was copied.
        block.Clear();
    }

    /// <summary>
    /// Returns the text library's work area, of which each thread has one. If it is too short for a paragraph that is added in parts, the
    /// library enlarges it for each part and copies everything before. So a filler text first makes it as long as the paragraph.
    /// </summary>
    TextBlock Scratch(int inLength)
    {
        var block = scratch ??= new TextBlock { FontMapper = faceOfStyle, Alignment = TextAlignment.Left };
        // An exception may have left text in it.
        block.Clear();
        if (inLength <= scratchLength) return block;
        // The length is rounded up, because a user who types into a long text makes it longer each time.
        scratchLength = (int)BitOperations.RoundUpToPowerOf2((uint)inLength);
        (block.MaxWidth, block.MaxLines) = (null, null);
        block.AddText(new string('a', scratchLength), StyleOf(looks[0].look, null, false, false));
        block.Layout();
        block.Clear();
        return block;
    }

    /// <summary>Adds the paragraph in parts. Returns the position in the text of every code point and of the end.</summary>
    int[] Fill(TextBlock inBlock, int inStart, int inEnd)
    {
        var paragraph = text[inStart..inEnd];
        var cuts = new SortedSet<int> { 0, paragraph.Length };
        foreach (var (start, _) in looks)
            if (start > inStart && start < inEnd) cuts.Add(start - inStart);
        var pieces = new Queue<SetApart.Piece>(hasArabic || rightToLeft ? SetApart.In(paragraph, rightToLeft, style.IsFinished) : []);
        foreach (var piece in pieces) cuts.UnionWith([piece.Start, piece.End]);
        paragraph = LineBreaks.KeepTogether(paragraph);
        for (var i = paragraph.IndexOf(LineBreaks.FirmStroke); i >= 0; i = paragraph.IndexOf(LineBreaks.FirmStroke, i + 1)) cuts.UnionWith([i, i + 1]);
        var foreign = new Queue<(int start, int end)>();
        if (hasArabic)
        {
            var face = Fonts.Get(style.Font, style.Weight);
            paragraph = Spelling.For(face, paragraph);
            foreach (var (start, end) in Spelling.ForeignWords(face, paragraph))
            {
                foreign.Enqueue((start, end));
                cuts.UnionWith([start, end]);
            }
        }

        var look = 0;
        var from = 0;
        foreach (var to in cuts)
        {
            if (to == 0) continue;
            while (look + 1 < looks.Count && looks[look + 1].start <= inStart + from) look++;
            while (pieces.TryPeek(out var passed) && passed.End <= from) pieces.Dequeue();
            while (foreign.TryPeek(out var read) && read.end <= from) foreign.Dequeue();
            var isStroke = paragraph[from] == LineBreaks.FirmStroke;
            var isForeign = foreign.TryPeek(out var word) && word.start <= from;
            inBlock.AddText(paragraph.AsSpan(from, to - from), StyleOf(looks[look].look, pieces.TryPeek(out var piece) && piece.Start <= from ? piece : null, isForeign, isStroke));
            from = to;
        }

        var characters = new int[inBlock.Length + 1];
        for (int i = 0, n = 0; i < paragraph.Length; i++)
            if (i == 0 || !char.IsLowSurrogate(paragraph[i]) || !char.IsHighSurrogate(paragraph[i - 1])) characters[n++] = inStart + i;
        characters[^1] = inEnd;
        return characters;
    }

    RunStyle StyleOf(in TextSource.Look inLook, SetApart.Piece? inPiece, bool inIsForeign, bool inIsStroke)
    {
        var weight = inLook.Bold ? Math.Max(700, Math.Min(800, style.Weight + 200)) : style.Weight;
        var face = inIsForeign ? Fonts.ForForeignWord(weight) : Fonts.Get(style.Font, weight);
        return new RunStyle
        {
            Face = face,
            IsStroke = inIsStroke,
            Look = inLook with { Italic = inLook.Italic || style.Italic },
            Piece = inPiece,
            FontFamily = style.Font ?? Fonts.Default,
            FontWeight = weight,
            FontItalic = inLook.Italic || style.Italic,
            // A box is added as a glyph that is too small to see, followed by the space that the box needs.
            FontSize = inLook.Box == null ? size : 0.001f,
            LetterSpacing = inLook.Box?.Width ?? (inIsStroke ? Glyph(face, '/').width - Glyph(face, LineBreaks.FirmStroke).width : 0),
            TextDirection = inPiece == null ? TextDirection.Auto : TextDirection.LTR,
        };
    }

    (ushort glyph, float width) Glyph(SKTypeface inFace, char inLetter)
    {
        using var font = new SKFont(inFace, size) { Subpixel = true, Hinting = SKFontHinting.None };
        var glyph = font.GetGlyph(inLetter);
        return (glyph, font.MeasureText([glyph]));
    }

    TextRow MakeRow(TextLine inLine, int[] inCharacters)
    {
        var runs = new TextRun[inLine.Runs.Count];
        float width = 0;
        for (var i = 0; i < runs.Length; i++)
        {
            runs[i] = MakeRun(inLine, inLine.Runs[i], inCharacters, Level(inLine, i, inCharacters, i > 0 ? runs[i - 1].Level : 0));
            if (inLine.Runs[i].RunKind != FontRunKind.TrailingWhitespace) width += runs[i].Width;
        }
        Order(runs);
        // Blanks at the end of a row lie outside its edge, on the left when the text is read from right to left.
        float x = 0;
        if (rightToLeft)
            foreach (var run in inLine.Runs)
                if (run.RunKind == FontRunKind.TrailingWhitespace) x -= run.Width;
        foreach (var run in runs)
        {
            run.X = x;
            x += run.Width;
        }
        return new TextRow
        {
            Runs = runs,
            Start = origins[inCharacters[inLine.Start]],
            End = origins[inCharacters[Math.Min(inLine.End, inCharacters.Length - 1)]],
            Width = width,
            RightToLeft = rightToLeft,
        };
    }

    TextRun MakeRun(TextLine inLine, FontRun inRun, int[] inCharacters, int inLevel)
    {
        var run = (RunStyle)inRun.Style;
        var fromRight = inLevel % 2 == 1;
        var isText = inRun.RunKind != FontRunKind.Ellipsis;
        var points = inRun.GlyphPositions.ToArray();
        for (var i = 0; i < points.Length; i++)
            points[i] = new(points[i].X - inRun.XCoord, points[i].Y - inLine.YCoord - inLine.BaseLine);

        // The ellipsis has no characters of its own, so it gets the position of the end of its row.
        var first = isText ? inRun.Start : Math.Min(inLine.End, inCharacters.Length - 1);
        var count = isText ? inRun.Length : 0;
        var places = new int[count + 1];
        for (var i = 0; i <= count; i++) places[i] = origins[inCharacters[first + i]];
        return new TextRun
        {
            Start = places[0],
            End = places[^1],
            Origins = places,
            RightToLeft = fromRight,
            Width = inRun.Width,
            Carets = isText ? Carets(inRun, inCharacters, fromRight) : [fromRight ? inRun.Width : 0],
            Glyphs = run.IsStroke ? [Glyph(run.Face, '/').glyph] : inRun.Glyphs.ToArray(),
            Points = points,
            Face = run.IsStroke ? run.Face : inRun.Typeface,
            Size = run.FontSize,
            Weight = run.FontWeight,
            Look = run.Look,
            Level = inLevel,
        };
    }

    /// <summary>
    /// Returns how deeply directions are nested: even numbers run from left to right, odd ones from right to left.
    /// The text library has computed this, but reports only the direction of each run.
    /// </summary>
    int Level(TextLine inLine, int inIndex, int[] inCharacters, int inPrevious)
    {
        var run = inLine.Runs[inIndex];
        var piece = ((RunStyle)run.Style).Piece;
        if (run.RunKind != FontRunKind.Normal || piece is { IsSign: true }) return rightToLeft ? 1 : 0;
        if (run.Direction == TextDirection.RTL) return 1;
        if (rightToLeft || IsApartFromRight(inCharacters[run.Start])) return 2;
        // After Arabic words in a text that is read from left to right, only a number can belong to them.
        return inPrevious > 0 && (piece != null || char.IsDigit(text[inCharacters[run.Start]])) ? 2 : 0;
    }

    bool IsApartFromRight(int inPlace) =>
        text[inPlace] != ArabicText.EndApart && text.AsSpan(0, inPlace).LastIndexOfAny(ArabicText.ApartFromRight, ArabicText.EndApart) is >= 0 and var last && text[last] == ArabicText.ApartFromRight;

    /// <summary>Sorts runs from reading order into their order on the screen. The most deeply nested ones are reversed first.</summary>
    static void Order(TextRun[] ioRuns)
    {
        for (var level = 2; level > 0; level--)
            for (var i = 0; i < ioRuns.Length; i++)
            {
                var from = i;
                while (i < ioRuns.Length && ioRuns[i].Level >= level) i++;
                if (i - from > 1) Array.Reverse(ioRuns, from, i - from);
            }
    }

    /// <summary>
    /// Returns the caret positions. Joined letters such as lam-alef are one glyph, so a caret between them is
    /// placed inside it. Before a mark, the caret stands at the same point as after it.
    /// </summary>
    float[] Carets(FontRun inRun, int[] inCharacters, bool inFromRight)
    {
        var result = new float[inRun.Length + 1];
        var isTurned = inFromRight != (inRun.Direction == TextDirection.RTL);
        for (var i = 0; i < inRun.Length; i++) result[i] = isTurned ? inRun.Width - inRun.RelativeCodePointXCoords[i] : inRun.RelativeCodePointXCoords[i];
        result[^1] = inFromRight ? 0 : inRun.Width;

        var starts = new bool[inRun.Length + 1];
        foreach (var cluster in inRun.Clusters.ToArray()) starts[cluster - inRun.Start] = true;
        starts[0] = starts[^1] = true;
        for (var from = 0; from < inRun.Length;)
        {
            var to = from + 1;
            while (!starts[to]) to++;
            var letters = 0;
            for (var i = from; i < to; i++) letters += IsMark(inCharacters[inRun.Start + i]) ? 0 : 1;
            for (int i = from + 1, before = 1; i < to; i++)
            {
                if (IsMark(inCharacters[inRun.Start + i])) result[i] = result[from] + (result[to] - result[from]) * before / Math.Max(1, letters);
                else result[i] = result[from] + (result[to] - result[from]) * before++ / letters;
            }
            from = to;
        }
        return result;
    }

    bool IsMark(int inPlace) =>
        char.GetUnicodeCategory(text[inPlace]) is UnicodeCategory.NonSpacingMark or UnicodeCategory.EnclosingMark;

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
