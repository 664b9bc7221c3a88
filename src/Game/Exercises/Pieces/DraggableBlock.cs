using System.Numerics;

namespace Norvel.Exercises.Pieces;

/// <summary>A label that pupils drag, such as the name of a part of a picture. All labels of a question have the same size.</summary>
public class DraggableBlock : DraggableParagraphBlock
{
    const float TextEdge = 14;

    public static new DraggableBlock Build(Builder inParent) => Make<DraggableBlock>(inParent);

    protected static new T Make<T>(Builder inParent) where T : DraggableBlock, new()
    {
        var label = DraggableParagraphBlock.Make<T>(inParent);
        // A long name takes two lines before its letters shrink.
        label.multiStyleText.Renderer.Wrap = true;
        return label;
    }

    /// <summary>Returns the width that the label needs for its text at this font size.</summary>
    public float WidthFor(float inFontSize)
    {
        multiStyleText.SetFontSize(inFontSize);
        return multiStyleText.SetAutoWidth().X + 2 * (TextEdge + Side) + 1;
    }

    /// <summary>Sets the size of the label and its text. A text that doesn't fit becomes smaller.</summary>
    public void Resize(Vector2 inSize, float inFontSize)
    {
        multiStyleText.SetFontSize(inFontSize);
        Resize(inSize);
        multiStyleText.Fill(TextEdge, 0, TextEdge);
    }

    public override void SetAutoSize() { }
}
