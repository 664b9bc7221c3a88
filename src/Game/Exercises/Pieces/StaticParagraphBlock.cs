/*
 * Shows text that pupils can't change, in a piece as wide as that text, and counts as correct in
 * any case. Call BindData before UpdateFontSize, which measures the text it finds.
 */
using System.Numerics;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>A fixed word of a paragraph, or a whole mathematical expression.</summary>
public sealed class StaticParagraphBlock : BlockBase
{
    const float Height = 100;

    public MultiStyleText multiStyleText = null!;

    public static StaticParagraphBlock Build(Builder inParent)
    {
        var piece = inParent.Add<StaticParagraphBlock>("Fixed word");
        var text = piece.Inside().Text("Text", "", 48, 600, Look.Ink);
        text.Overflow = TextOverflow.Shrink;
        text.Wrap = false;
        piece.multiStyleText = text.Object.Add<MultiStyleText>();
        return piece;
    }

    /// <summary>
    /// Line breaks are dropped because the text has to stay on a single line.
    /// </summary>
    public void BindData(string inContent, LayoutType inLayout, bool hasMathExpression) =>
        multiStyleText.SetText(inContent.Replace("\n", ""), MultiStyleText.KindFor(inLayout, hasMathExpression), inLayout);

    public void UpdateFontSize(float inSize)
    {
        // The size is cut to a whole number, so 47.9 becomes 47, and is set before the width is
        // measured with it.
        multiStyleText.SetFontSize(MathF.Truncate(inSize));
        Rect.Size = new Vector2(multiStyleText.SetAutoWidth().X, Height);
        multiStyleText.StretchAll();
    }

    public override void ResetBlock() { }
    public override bool IsCorrect() => true;
}
