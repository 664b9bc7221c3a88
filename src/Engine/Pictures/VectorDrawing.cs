using SkiaSharp;

namespace Norvel.Engine;

/// <summary>
/// Reads the part of SVG that the program's own drawings and the picture set use: shapes, groups, gradients, clips and opacity. A full SVG library
/// draws the same (the tests compare them), but needs 100 ms for its first drawing: the program's first picture would appear that much later.
/// </summary>
sealed class VectorDrawing
{
    readonly VectorNode root;
    readonly Dictionary<string, VectorNode> byId = [];

    public VectorDrawing(string inText)
    {
        root = VectorNode.Parse(inText);
        foreach (var node in root.Tree())
            if (node.Id is { } id) byId.TryAdd(id, node);
        var box = root["viewBox"] is { } text ? VectorStyle.Numbers(text) : [0, 0, VectorStyle.Number(root["width"], 1), VectorStyle.Number(root["height"], 1)];
        Box = SKRect.Create(box[0], box[1], box[2], box[3]);
    }

    /// <summary>The area of the drawing, in its own units.</summary>
    public SKRect Box { get; }

    public VectorNode? Find(string inId) => byId.GetValueOrDefault(inId);

    public SKPicture Record(Func<string, SKColor> inColour, params string[] inLeftOut)
    {
        using var recorder = new SKPictureRecorder();
        var canvas = recorder.BeginRecording(Box);
        new VectorPainter(canvas, byId, inColour, inLeftOut).DrawChildren(root, VectorStyle.Default.With(root));
        return recorder.EndRecording();
    }

    /// <summary>
    /// Records one element at its position in the drawing, even if the drawing hides it. Its own rotation and opacity are left to the caller.
    /// </summary>
    public (SKPicture Picture, SKRect Bounds) Record(VectorNode inPart, Func<string, SKColor> inColour)
    {
        using var recorder = new SKPictureRecorder();
        var canvas = recorder.BeginRecording(Box);
        canvas.Concat(PlaceOf(inPart));
        var painter = new VectorPainter(canvas, byId, inColour, []);
        painter.DrawContent(inPart, StyleOf(inPart));
        return (recorder.EndRecording(), painter.Bounds);
    }

    /// <summary>Returns the matrix that converts the coordinates of the groups around the element to those of the whole drawing.</summary>
    public SKMatrix PlaceOf(VectorNode inPart)
    {
        var matrix = SKMatrix.Identity;
        for (var group = inPart.Parent; group is not null; group = group.Parent)
            matrix = matrix.PostConcat(VectorStyle.Transform(group["transform"]));
        return matrix;
    }

    static VectorStyle StyleOf(VectorNode inNode) => (inNode.Parent is { } parent ? StyleOf(parent) : VectorStyle.Default).With(inNode);
}
