using System.Numerics;
using Norvel.App;
using Norvel.Engine;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Exercises;

/// <summary>Words and gaps in rows. A long text shrinks as far as it can be read, then it scrolls.</summary>
public sealed class TextFlow : SceneBehaviour
{
    const float RowHeight = 100, SmallestText = 26, BarRoom = 30, Blank = 10;

    ScrollView view = null!;
    float scale = 1;

    public CustomGridLayout words = null!;

    public static TextFlow Build(Builder inInside)
    {
        var view = inInside.Scroll("Text");
        var flow = view.Object.Add(new TextFlow { view = view });
        view.Content.SetRight(0);
        flow.words = view.Content.Object.Inside().Add<CustomGridLayout>("Words");
        return flow;
    }

    public void Turn(bool inRightToLeft)
    {
        words.layout = inRightToLeft ? LayoutType.RTL : LayoutType.LTR;
        view.VerticalBar!.Edge(inRightToLeft ? Anchor.Left : Anchor.Right, 14);
    }

    /// <summary>Whatever a record says, there is a blank between words.</summary>
    public void Spread(float inBetweenWords, float inBetweenRows) => words.spacing = new Vector2(MathF.Max(inBetweenWords, Blank), inBetweenRows);

    /// <summary>Finds the largest scale at which all rows are seen.</summary>
    public void Fit(float inFontSize)
    {
        var smallest = MathF.Min(1, SmallestText / MathF.Max(1, inFontSize));
        for (scale = 1; Arrange() > Rect.Height && scale > smallest;) scale = MathF.Max(smallest, scale - 0.06f);
        Arrange();
    }

    /// <summary>Places the words anew, at the same scale.</summary>
    public void UpdateLayout() => Arrange();

    float Arrange()
    {
        var needed = Lay(Rect.Width);
        var isLong = needed > Rect.Height + 1;
        if (isLong) needed = Lay(Rect.Width - BarRoom);
        view.Content.Height = MathF.Max(needed, Rect.Height);
        view.Enabled = isLong;
        // A text that is seen whole may reach over its edge, with ticks and shadows.
        view.Get<ClipArea>()!.Enabled = isLong;
        if (!isLong) view.VerticalPosition = 1;
        return needed;
    }

    float Lay(float inWidth)
    {
        words.Rect.Scale = new Vector2(scale);
        words.Rect.Width = inWidth / scale;
        words.UpdateLayout();
        var needed = scale * (words.LineCount * (RowHeight + words.spacing.Y) - words.spacing.Y);
        // A single row stands in the middle, a text begins at its side.
        words.alignment = words.LineCount == 1 ? Alignment.MiddleCenter : words.layout == LayoutType.RTL ? Alignment.MiddleRight : Alignment.MiddleLeft;
        // The rows count from the middle of their rectangle, so it must have its height first.
        words.Rect.Height = MathF.Max(needed, Rect.Height) / scale;
        words.UpdateLayout();
        words.Rect.AnchoredPosition = new Vector2((words.layout == LayoutType.RTL ? 1 : -1) * (Rect.Width - inWidth) / 2, 0);
        return needed;
    }

    public override void ReleaseReferences() { }
}
