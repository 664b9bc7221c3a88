/*
 * Walks the tree of a drawing and turns each element into canvas calls. VectorDrawing starts it
 * with DrawChildren for a whole drawing or with DrawContent for a single part. From there, Draw
 * combines the inherited style with the element's own attributes, sets up transform, clip and
 * opacity, and then draws a shape or descends into the children. References to gradients, clips
 * and reused elements are looked up by id. Bounds grows with each shape, so a painter serves one
 * recording.
 */
using SkiaSharp;
using static Norvel.Engine.VectorStyle;

namespace Norvel.Engine;

/// <summary>Draws the elements of a drawing onto a canvas and records the area that they cover.</summary>
sealed class VectorPainter(SKCanvas inCanvas, Dictionary<string, VectorNode> inById, Func<string, SKColor> inColour, string[] inLeftOut)
{
    /// <summary>
    /// In the units of the recording, with all transforms applied. It stays empty until a shape is
    /// drawn, and clips don't make it smaller.
    /// </summary>
    public SKRect Bounds { get; private set; }

    /// <summary>Draws an element without its own transform, opacity and visibility.</summary>
    public void DrawContent(VectorNode inNode, VectorStyle inStyle)
    {
        using var shape = ShapeOf(inNode);
        if (shape is null) DrawChildren(inNode, inStyle);
        else Draw(shape, inStyle, 1);
    }

    public void DrawChildren(VectorNode inNode, VectorStyle inStyle)
    {
        foreach (var child in inNode.Children) Draw(child, inStyle);
    }

    void Draw(VectorNode inNode, VectorStyle inParent)
    {
        // Returning here skips the whole subtree. Clips and the contents of "defs" take effect
        // only when another element refers to them by id.
        if (inNode["display"] == "none" || inNode.Name is "defs" or "title" or "desc" or "clipPath" or "filter") return;
        if (inLeftOut.Length > 0 && inLeftOut.Contains(inNode.Id)) return;
        var style = inParent.With(inNode);
        var opacity = Number(inNode["opacity"], 1);
        using var shape = ShapeOf(inNode);
        // The transform comes before the clip, because the clip path is given in the element's own
        // coordinates. The Restore at the end undoes both, so that the next sibling starts from
        // the parent's state.
        inCanvas.Save();
        inCanvas.Concat(Transform(inNode["transform"]));
        if (inNode.Name == "svg") Enter(inNode);
        if (Reference(inNode["clip-path"]) is { } clip)
        {
            // A clip without any shape gives an empty path, which hides the element completely.
            using var path = ClipOf(clip);
            inCanvas.ClipPath(path, antialias: true);
        }
        if (shape is not null)
        {
            // A stroke covers the inner half of its line's width on the fill, so a faded shape
            // that has both needs a layer, or the fill would show through the stroke. With only
            // one of them, the opacity goes directly into the paint. The shape gets 1 inside a
            // layer, so that the opacity isn't applied twice.
            var isLayered = opacity < 1 && style.Fill != "none" && style.Stroke != "none";
            if (isLayered) BeginLayer(opacity);
            Draw(shape, style, isLayered ? 1 : opacity);
            if (isLayered) inCanvas.Restore();
        }
        else
        {
            // A faded group is drawn as one layer, so that its members don't shine through each other.
            if (opacity < 1) BeginLayer(opacity);
            if (inNode.Name == "use" && Reference(inNode["href"] ?? inNode["xlink:href"]) is { } target)
            {
                // The target is drawn as if it were a child of this element: it is moved by x and
                // y and inherits the style from here, not from the groups where it is defined.
                inCanvas.Translate(Number(inNode["x"]), Number(inNode["y"]));
                Draw(target, style);
            }
            else DrawChildren(inNode, style);
            if (opacity < 1) inCanvas.Restore();
        }
        inCanvas.Restore();
    }

    /// <summary>Applies position and units of a drawing that is nested in another one.</summary>
    void Enter(VectorNode inDrawing)
    {
        inCanvas.Translate(Number(inDrawing["x"]), Number(inDrawing["y"]));
        if (inDrawing["viewBox"] is not { } text || Numbers(text) is not [var x, var y, > 0 and var width, > 0 and var height]) return;
        // Fits the view box into the given size without distortion and centres it. A box of 24 by
        // 24 in a size of 48 by 96 gets the scale min(2, 4) = 2 and moves down by (96 - 48) / 2 =
        // 24. A missing width or height is taken from the view box.
        float givenWidth = Number(inDrawing["width"], width), givenHeight = Number(inDrawing["height"], height), scale = Math.Min(givenWidth / width, givenHeight / height);
        inCanvas.Translate((givenWidth - width * scale) / 2, (givenHeight - height * scale) / 2);
        inCanvas.Scale(scale);
        inCanvas.Translate(-x, -y);
    }

    void BeginLayer(float inOpacity)
    {
        // Only the alpha of this paint matters when the layer is merged; its black doesn't tint
        // anything. The caller must call Restore to end the layer.
        using var paint = new SKPaint { ColorF = new SKColorF(0, 0, 0, inOpacity) };
        inCanvas.SaveLayer(paint);
    }

    void Draw(SKPath inShape, VectorStyle inStyle, float inOpacity)
    {
        // Both gradients, for fill and stroke, relate to the bounds without the stroke, so these
        // may be inflated only after the last SetColour.
        var bounds = inShape.Bounds;
        inShape.FillType = inStyle.FillRule;
        using var paint = new SKPaint { IsAntialias = true };
        if (SetColour(paint, inStyle.Fill, bounds, inOpacity)) inCanvas.DrawPath(inShape, paint);
        if (SetColour(paint, inStyle.Stroke, bounds, inOpacity))
        {
            paint.Style = SKPaintStyle.Stroke;
            paint.StrokeWidth = inStyle.StrokeWidth;
            paint.StrokeCap = inStyle.Cap;
            paint.StrokeJoin = inStyle.Join;
            inCanvas.DrawPath(inShape, paint);
            // A stroke reaches half its width beyond a straight edge. The full width leaves room
            // for corners and caps.
            bounds.Inflate(inStyle.StrokeWidth, inStyle.StrokeWidth);
        }
        var reach = inCanvas.TotalMatrix.MapRect(bounds);
        Bounds = Bounds.IsEmpty ? reach : SKRect.Union(Bounds, reach);
    }

    bool SetColour(SKPaint inPaint, string inText, SKRect inBounds, float inOpacity)
    {
        if (inText == "none") return false;
        // The same paint serves fill and stroke, so the shader is also set when it is null;
        // otherwise the stroke would keep the gradient of the fill.
        inPaint.Shader = Reference(inText) is { } gradient ? ShaderOf(gradient, inBounds) : null;
        // With a shader, only the alpha of the colour has an effect, which is how opacity fades a
        // gradient.
        var colour = inPaint.Shader is null ? inColour(inText) : SKColors.Black;
        inPaint.Color = WithOpacity(colour, inOpacity);
        return true;
    }

    SKShader ShaderOf(VectorNode inGradient, SKRect inBounds)
    {
        // Loops in place of LINQ: for numbers and colours, LINQ methods are compiled when they are first called, which would delay the program's first picture.
        var stops = inGradient.Children;
        var colours = new SKColor[stops.Count];
        var places = new float[stops.Count];
        for (var i = 0; i < stops.Count; i++)
        {
            colours[i] = WithOpacity(inColour(stops[i]["stop-color"] ?? "#000"), Number(stops[i]["stop-opacity"], 1));
            places[i] = Number(stops[i]["offset"]);
        }
        var matrix = Transform(inGradient["gradientTransform"]);
        // By default, gradient coordinates are fractions of the shape's bounds. The gradient's own
        // transform applies first, then this matrix: with Left 10 and Width 40, x = 0.5 becomes
        // 0.5 * 40 + 10 = 30.
        if (inGradient["gradientUnits"] != "userSpaceOnUse")
            matrix = matrix.PostConcat(SKMatrix.CreateScaleTranslation(inBounds.Width, inBounds.Height, inBounds.Left, inBounds.Top));
        if (inGradient.Name == "radialGradient")
            return SKShader.CreateRadialGradient(new(Number(inGradient["cx"], .5f), Number(inGradient["cy"], .5f)), Number(inGradient["r"], .5f),
                colours, places, SKShaderTileMode.Clamp, matrix);
        return SKShader.CreateLinearGradient(new(Number(inGradient["x1"]), Number(inGradient["y1"])), new(Number(inGradient["x2"], 1), Number(inGradient["y2"])),
            colours, places, SKShaderTileMode.Clamp, matrix);
    }

    SKPath ClipOf(VectorNode inClip)
    {
        var whole = new SKPath();
        foreach (var child in inClip.Children)
        {
            using var shape = ShapeOf(child.Name == "use" && Reference(child["href"]) is { } target ? target : child);
            if (shape is null) continue;
            // Must be set before Op, because the fill rule decides which areas belong to the shape
            // that is added.
            shape.FillType = Default.With(child).FillRule;
            shape.Transform(Transform(child["transform"]));
            // Op returns a new path, so the previous one is disposed at the end of each round. The
            // last one belongs to the caller.
            using var before = whole;
            whole = before.Op(shape, SKPathOp.Union);
        }
        return whole;
    }

    /// <summary>Returns the element that "url(#sky)" or "#sky" refers to, or null for a colour.</summary>
    VectorNode? Reference(string? inText)
    {
        if (inText is null) return null;
        if (inText.StartsWith("url(#", StringComparison.Ordinal)) inText = inText[4..^1];
        else if (inText.Length is 4 or 7 && SKColor.TryParse(inText, out _)) return null;
        return inText.StartsWith('#') ? inById.GetValueOrDefault(inText[1..]) : null;
    }

    static SKColor WithOpacity(SKColor inColour, float inOpacity) => inColour.WithAlpha((byte)MathF.Round(inColour.Alpha * inOpacity));

    /// <summary>
    /// Returns null for elements without an outline of their own, such as groups, which tells the
    /// callers to draw the children. The caller disposes the path.
    /// </summary>
    static SKPath? ShapeOf(VectorNode inNode)
    {
        using var path = new SKPathBuilder();
        switch (inNode.Name)
        {
            case "path":
                return SKPath.ParseSvgPathData(inNode["d"] ?? "") ?? throw new FormatException("A path can't be read");
            case "circle":
                path.AddCircle(Number(inNode["cx"]), Number(inNode["cy"]), Number(inNode["r"]));
                return path.Detach();
            case "ellipse":
                var (rx, ry) = (Number(inNode["rx"]), Number(inNode["ry"]));
                path.AddOval(SKRect.Create(Number(inNode["cx"]) - rx, Number(inNode["cy"]) - ry, 2 * rx, 2 * ry));
                return path.Detach();
            case "rect":
                var box = SKRect.Create(Number(inNode["x"]), Number(inNode["y"]), Number(inNode["width"]), Number(inNode["height"]));
                // If only one radius is given, it applies to both directions. Each is limited to
                // half the side: a radius of 15 in a width of 20 becomes 10.
                var (cornerX, cornerY) = (inNode["rx"] ?? inNode["ry"], inNode["ry"] ?? inNode["rx"]);
                path.AddRoundRect(box, Math.Min(Number(cornerX), box.Width / 2), Math.Min(Number(cornerY), box.Height / 2));
                return path.Detach();
            default:
                return null;
        }
    }
}
