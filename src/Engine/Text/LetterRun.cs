using System.Collections.Concurrent;
using HarfBuzzSharp;
using SkiaSharp;
using SkiaSharp.HarfBuzz;
using Buffer = HarfBuzzSharp.Buffer;

namespace Norvel.Engine;

/// <summary>Glyphs of one font and direction, as HarfBuzz has shaped them. Widths are numbers of 1/64 pixel, so that their sums are exact.</summary>
sealed class LetterRun
{
    public const int Unit = 64;

    static readonly ConcurrentDictionary<SKTypeface, Font> fonts = new();
    // Without a language, HarfBuzz chooses the forms of some letters by the computer's settings.
    static readonly Language anyLanguage = new("und");
    [ThreadStatic] static Buffer? buffer;

    /// <summary>One or more characters that are drawn together, such as a letter with its marks, or lam and alef.</summary>
    /// <param name="IsMissing">Whether the font lacks at least one of the characters.</param>
    public readonly record struct Cluster(int Start, int End, int Width, bool IsMissing);

    readonly int end;
    readonly bool fromRight;
    // The glyphs, from left to right in both directions.
    readonly ushort[] glyphs;
    // For each glyph the first character of its cluster, its width, and how far it is drawn from its place in the line.
    readonly int[] characters, widths;
    readonly SKPoint[] offsets;

    public SKTypeface Face { get; }

    /// <summary>Shapes a part of a paragraph. HarfBuzz also reads the characters around it, because letters may join them.</summary>
    public LetterRun(string inParagraph, int inStart, int inEnd, SKTypeface inFace, float inSize, bool inFromRight)
    {
        (end, fromRight, Face) = (inEnd, inFromRight, inFace);
        var font = fonts.GetOrAdd(inFace, Open);
        var letters = buffer ??= new Buffer();
        letters.Reset();
        letters.AddUtf16(inParagraph, inStart, inEnd - inStart);
        letters.Direction = inFromRight ? Direction.RightToLeft : Direction.LeftToRight;
        letters.Language = anyLanguage;
        // Otherwise the first letter sets the script, and after an x as multiplication sign Arabic letters wouldn't join.
        if (inFromRight && inParagraph.AsSpan(inStart, inEnd - inStart).ContainsAnyInRange('\u0620', '\u06FF')) letters.Script = Script.Arabic;
        letters.GuessSegmentProperties();
        font.Shape(letters);

        font.GetScale(out var scale, out _);
        var infos = letters.GetGlyphInfoSpan();
        var places = letters.GetGlyphPositionSpan();
        glyphs = new ushort[infos.Length];
        (characters, widths, offsets) = (new int[infos.Length], new int[infos.Length], new SKPoint[infos.Length]);
        for (var i = 0; i < infos.Length; i++)
        {
            glyphs[i] = (ushort)infos[i].Codepoint;
            characters[i] = (int)infos[i].Cluster;
            widths[i] = (int)MathF.Round(places[i].XAdvance * inSize * Unit / scale);
            // HarfBuzz's y points up.
            offsets[i] = new(places[i].XOffset * inSize / scale, -places[i].YOffset * inSize / scale);
        }
    }

    /// <summary>Returns the clusters in the order of the text.</summary>
    public IEnumerable<Cluster> Clusters()
    {
        var (at, step) = fromRight ? (glyphs.Length - 1, -1) : (0, 1);
        while (at >= 0 && at < glyphs.Length)
        {
            var (start, width, isMissing) = (characters[at], 0, false);
            for (; at >= 0 && at < glyphs.Length && characters[at] == start; at += step)
            {
                width += widths[at];
                isMissing |= glyphs[at] == 0;
            }
            yield return new(start, at >= 0 && at < glyphs.Length ? characters[at] : end, width, isMissing);
        }
    }

    /// <summary>Returns the glyphs of some of the characters, with their places from the left edge of the first one.</summary>
    public (ushort[] glyphs, SKPoint[] points) Cut(int inStart, int inEnd)
    {
        var (first, last) = fromRight ? (Find(inEnd), Find(inStart)) : (Find(inStart), Find(inEnd));
        var points = new SKPoint[last - first];
        var x = 0;
        for (var i = first; i < last; i++)
        {
            points[i - first] = new((float)x / Unit + offsets[i].X, offsets[i].Y);
            x += widths[i];
        }
        return (glyphs[first..last], points);
    }

    // Returns the number of glyphs on the left of the edge at which the character begins.
    int Find(int inCharacter)
    {
        var (from, to) = (0, glyphs.Length);
        while (from < to)
        {
            var middle = (from + to) / 2;
            if (characters[middle] < inCharacter != fromRight) from = middle + 1;
            else to = middle;
        }
        return from;
    }

    static Font Open(SKTypeface inFace)
    {
        using var data = inFace.OpenStream(out var index)?.ToHarfBuzzBlob() ?? Blob.Empty;
        using var face = new Face(data, index);
        return new Font(face);
    }
}
