/*
 * Holds the inherited drawing attributes as an immutable value and parses the numbers and
 * transforms of the drawings. A walk down the tree starts from Default and calls With once per
 * element, so each level gets a style of its own and siblings can't affect each other. The parsing
 * methods use the invariant culture, so a decimal point is read the same on every system.
 */
using System.Globalization;
using SkiaSharp;

namespace Norvel.Engine;

/// <summary>The attributes that elements inherit from the groups around them.</summary>
readonly record struct VectorStyle(string Fill, string Stroke, float StrokeWidth, SKStrokeCap Cap, SKStrokeJoin Join, SKPathFillType FillRule)
{
    public static readonly VectorStyle Default = new("#000", "none", 1, SKStrokeCap.Butt, SKStrokeJoin.Miter, SKPathFillType.Winding);

    /// <summary>
    /// A missing attribute, or an unknown keyword for cap, join or fill rule, keeps the inherited
    /// value. Opacity and transform aren't part of the style, because they act on a group as a
    /// whole; if children inherited them, they would apply twice.
    /// </summary>
    public VectorStyle With(VectorNode inNode) => new(
        inNode["fill"] ?? Fill,
        inNode["stroke"] ?? Stroke,
        Number(inNode["stroke-width"], StrokeWidth),
        inNode["stroke-linecap"] switch { "round" => SKStrokeCap.Round, "square" => SKStrokeCap.Square, "butt" => SKStrokeCap.Butt, _ => Cap },
        inNode["stroke-linejoin"] switch { "round" => SKStrokeJoin.Round, "bevel" => SKStrokeJoin.Bevel, "miter" => SKStrokeJoin.Miter, _ => Join },
        (inNode["fill-rule"] ?? inNode["clip-rule"]) switch { "evenodd" => SKPathFillType.EvenOdd, "nonzero" => SKPathFillType.Winding, _ => FillRule });

    /// <summary>
    /// Reads "50%" as 0.5. The default replaces only a missing attribute; text that isn't a number
    /// throws a FormatException.
    /// </summary>
    public static float Number(string? inText, float inDefault = 0)
    {
        if (inText is null) return inDefault;
        return inText.EndsWith('%')
            ? float.Parse(inText.AsSpan(0, inText.Length - 1), CultureInfo.InvariantCulture) / 100
            : float.Parse(inText, CultureInfo.InvariantCulture);
    }

    public static float[] Numbers(string inText)
    {
        // Empty entries are dropped, so "4, 2" gives two numbers, not three.
        var parts = inText.Split([' ', ','], StringSplitOptions.RemoveEmptyEntries);
        var numbers = new float[parts.Length];
        for (var i = 0; i < parts.Length; i++) numbers[i] = Number(parts[i]);
        return numbers;
    }

    /// <summary>Reads transforms such as "translate(4 2) rotate(30)". The last one is applied first.</summary>
    public static SKMatrix Transform(string? inText)
    {
        var matrix = SKMatrix.Identity;
        // Each round reads one name with its parentheses. In "translate(4 2) scale(3)", PreConcat
        // puts the scale before the translation, so the point (1, 1) becomes (3, 3) and then (7,
        // 5). Null gives the identity.
        for (var at = 0; inText is not null && inText.IndexOf('(', at) is > 0 and var open;)
        {
            var close = inText.IndexOf(')', open);
            if (close < 0) throw new FormatException($"Not a transform: {inText}");
            var n = Numbers(inText[(open + 1)..close]);
            // The trimmed characters separate this transform from the one before. The six numbers
            // of "matrix" come column by column, while SKMatrix takes them row by row, hence the
            // order 0, 2, 4, 1, 3, 5.
            matrix = matrix.PreConcat(inText[at..open].Trim(' ', ',') switch
            {
                "translate" => SKMatrix.CreateTranslation(n[0], n.Length > 1 ? n[1] : 0),
                "scale" => SKMatrix.CreateScale(n[0], n.Length > 1 ? n[1] : n[0]),
                "rotate" => n.Length > 2 ? SKMatrix.CreateRotationDegrees(n[0], n[1], n[2]) : SKMatrix.CreateRotationDegrees(n[0]),
                "matrix" => new SKMatrix(n[0], n[2], n[4], n[1], n[3], n[5], 0, 0, 1),
                var other => throw new FormatException($"Unknown transform {other}")
            });
            at = close + 1;
        }
        return matrix;
    }
}
