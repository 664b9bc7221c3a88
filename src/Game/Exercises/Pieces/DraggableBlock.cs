using System.Numerics;

namespace Norvel.Exercises.Pieces;

/// <summary>A label, such as the name of a part of a picture. All labels of a question are equally large.</summary>
public class DraggableBlock : DraggableParagraphBlock
{
    const float TextEdge = 14;

    public static new DraggableBlock Build(Builder inParent) => Make<DraggableBlock>(inParent);

    protected static new T Make<T>(Builder inParent) where T : DraggableBlock, new()
    {
        var label = DraggableParagraphBlock.Make<T>(inParent);
        // A long name takes two lines before it becomes small.
        label.multiStyleText.Renderer.Wrap = true;
        return label;
    }

    /// <summary>How wide the label has to be for its text at this size.</summary>
    public float WidthFor(float inFontSize)
    {
        multiStyleText.SetFontSize(inFontSize);
        return multiStyleText.SetAutoWidth().X + 2 * (TextEdge + Side) + 1;
    }

    /// <summary>The text becomes smaller where it doesn't fit.</summary>
    public void Resize(Vector2 inSize, float inFontSize)
    {
        multiStyleText.SetFontSize(inFontSize);
        Resize(inSize);
        multiStyleText.Fill(TextEdge, 0, TextEdge);
    }

    public override void SetAutoSize() { }
}
