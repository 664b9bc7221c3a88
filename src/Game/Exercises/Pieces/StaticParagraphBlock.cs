using System.Numerics;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>A fixed word of a paragraph, or a whole mathematical expression.</summary>
public sealed class StaticParagraphBlock : BlockBase
{
    const float Height = 100;

    string label = "", wordWithoutMarks = "";
    LayoutType layout;
    MultiTypeText type;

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

    public void BindData(string inContent, LayoutType inLayout, bool hasMathExpression)
    {
        label = inContent.Replace("\n", "");
        wordWithoutMarks = ArabicText.StripMarks(label);
        layout = inLayout;
        type = MultiStyleText.KindFor(inLayout, hasMathExpression);
        multiStyleText.SetText(label, type, layout);
    }

    /// <param name="updateSize">The font size has changed; else Arabic and mathematics get a width by their letters.</param>
    public void SetAutoSize(bool updateSize)
    {
        Rect.Size = new Vector2(WidthOf(multiStyleText.SetAutoWidth().X, updateSize), Height);
        multiStyleText.StretchAll();
    }

    float WidthOf(float inMeasured, bool inHasNewSize)
    {
        if (type == MultiTypeText.Plain || ArabicWidths.IsNumber(label) || !ArabicText.HasArabic(label)) return inMeasured;
        if (inHasNewSize) return inMeasured * ArabicWidths.PartKept(wordWithoutMarks.Length);
        if (label.AsSpan().IndexOfAny("()") >= 0) wordWithoutMarks += ' ';
        return ArabicWidths.Of(wordWithoutMarks);
    }

    public void UpdateFontSize(float inSize)
    {
        multiStyleText.SetFontSize(MathF.Truncate(inSize));
        SetAutoSize(true);
    }

    public void FixMathText() => multiStyleText.FixTextDraw();

    public override void ResetBlock() { }
    public override bool IsCorrect() => true;
}
