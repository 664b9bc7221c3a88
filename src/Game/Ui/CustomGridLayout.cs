using System.Numerics;
using Norvel.App;
using Norvel.Presentation;

namespace Norvel.Ui;

public enum Alignment { UpperLeft = 0, UpperCenter = 1, UpperRight = 2, MiddleLeft = 3, MiddleCenter = 4, MiddleRight = 5, LowerLeft = 6, LowerCenter = 7, LowerRight = 8 }

/// <summary>
/// Places its children in rows, like the words of a paragraph, each time <see cref="UpdateLayout"/> is called. Their pivot must
/// be in the middle. Afterwards they are anchored to the middle of this rectangle, so it must be resized before the layout.
/// </summary>
public sealed class CustomGridLayout : SceneBehaviour
{
    const float Left = 0, Right = 1;

    readonly List<float> linesWidthList = [];
    float currentLineWidth, totalLinesHeight, parentWidth;

    public Alignment alignment;
    public Vector2 padding, spacing;
    public LayoutType layout = LayoutType.LTR;
    public bool includeDisabledChildren;
    /// <summary>The tag of a child that ends its row.</summary>
    public string newLineTag = "LayoutNewLine";
    /// <summary>Children that can't begin a row. If one doesn't fit any more, the child before it moves to the next row with it.</summary>
    public readonly HashSet<SceneObject> joined = [];
    /// <summary>Whether the rows may have different heights. Only centred rows support this.</summary>
    public bool isVertical;

    public int LineCount => linesWidthList.Count;
    /// <summary>The width that the widest row leaves free.</summary>
    public float FreeWidth => Rect.Width - linesWidthList.DefaultIfEmpty().Max();
    public string NewLineTag => newLineTag;
    public RectTransform RectTransform => Rect;

    int Across => (int)alignment % 3;
    int Down => (int)alignment / 3;

    bool IsIncluded(SceneObject inChild) => includeDisabledChildren || inChild.Active;
    bool IsMarker(SceneObject inChild) => inChild.Tag == newLineTag;

    public void UpdateLayout()
    {
        var children = Object.Children;
        linesWidthList.Clear();
        if (children.Count == 0) return;
        if (!children[0].Active)
        {
            Host.Log.Error("Custom Grid Layout Error");
            return;
        }
        parentWidth = Rect.Width;
        Measure(children);
        Place(children);
        foreach (var child in children)
        {
            var place = child.Rect.LocalPosition;
            child.Rect.AnchorMin = child.Rect.AnchorMax = new Vector2(0.5f);
            child.Rect.LocalPosition = place;
        }
    }

    void Measure(IReadOnlyList<SceneObject> inChildren)
    {
        var first = inChildren[0].Rect.Size;
        currentLineWidth = padding.X + first.X;
        totalLinesHeight = first.Y;
        var last = inChildren.Count - 1;
        while (last > 0 && !inChildren[last].Active) last--;
        if (last == 0) linesWidthList.Add(currentLineWidth);
        for (var i = 1; i < inChildren.Count; i++)
        {
            var child = inChildren[i];
            if (!IsIncluded(child)) continue;
            // The marker's negative width cancels the spacing before it.
            if (IsMarker(child)) child.Rect.Size = new Vector2(-spacing.X, inChildren[i - 1].Rect.SizeDelta.Y);
            if (IsMarker(inChildren[i - 1]))
            {
                linesWidthList.Add(currentLineWidth);
                // The first child of a row has no spacing before it, so that is subtracted here.
                currentLineWidth = padding.X - spacing.X;
                totalLinesHeight += first.Y + spacing.Y;
            }
            var size = child.Rect.Size;
            if (!HasRoom(inChildren, i))
            {
                linesWidthList.Add(currentLineWidth);
                currentLineWidth = padding.X + size.X;
                totalLinesHeight += size.Y + spacing.Y;
            }
            else currentLineWidth += size.X + spacing.X;
            if (i == last) linesWidthList.Add(currentLineWidth);
        }
    }

    bool HasRoom(IReadOnlyList<SceneObject> inChildren, int inPlace)
    {
        var needed = spacing.X + inChildren[inPlace].Rect.Width;
        for (var next = inPlace + 1; next < inChildren.Count && joined.Contains(inChildren[next]); next++) needed += spacing.X + inChildren[next].Rect.Width;
        // The child before has reserved this space already, so only a rounding error must be allowed for.
        return currentLineWidth + needed <= parentWidth + (joined.Contains(inChildren[inPlace]) ? 0.1f : 0);
    }

    void Place(IReadOnlyList<SceneObject> inChildren)
    {
        var isLeftToRight = layout == LayoutType.LTR;
        var corner = new Vector2(Corner(isLeftToRight), Down == 2 ? 0 : 1);
        SceneObject? previous = null;
        var place = Vector2.Zero;
        var row = 0;
        for (var i = 0; i < inChildren.Count; i++)
        {
            var child = inChildren[i];
            if (!IsIncluded(child)) continue;
            child.Rect.AnchorMin = child.Rect.AnchorMax = corner;
            var size = child.Rect.Size;
            if (previous == null)
            {
                place = new Vector2(RowStart(row++, size.X, isLeftToRight), FirstY(size.Y));
                currentLineWidth = padding.X + size.X;
            }
            else if (linesWidthList.Count > 1 && (IsMarker(isLeftToRight ? child : previous) || !HasRoom(inChildren, i)))
            {
                place = new Vector2(RowStart(row++, size.X, isLeftToRight), place.Y - RowStep(previous.Rect.Height, size.Y, isLeftToRight));
                currentLineWidth = padding.X + size.X;
            }
            else
            {
                var step = spacing.X + (previous.Rect.Width + size.X) / 2;
                place.X += isLeftToRight ? step : -step;
                currentLineWidth += size.X + spacing.X;
            }
            child.Rect.AnchoredPosition = place;
            previous = child;
        }
    }

    // The side from which x is measured. For centred rows it is the side where they begin, except with LowerCenter: then it is always the left.
    float Corner(bool inIsLeftToRight) => Across switch
    {
        0 => Left,
        2 => Right,
        _ => inIsLeftToRight || Down == 2 ? Left : Right,
    };

    /// <summary>Returns the x of the middle of a row's first child, measured from the side that <see cref="Corner"/> returns.</summary>
    float RowStart(int inRow, float inWidth, bool inIsLeftToRight)
    {
        var line = linesWidthList[Math.Min(inRow, linesWidthList.Count - 1)];
        var centred = padding.X + (parentWidth - line) / 2;
        return (Across, inIsLeftToRight) switch
        {
            (0, true) => padding.X + inWidth / 2,
            (0, false) => line - inWidth / 2,
            (1, true) => centred + inWidth / 2,
            (1, false) => Down == 2 ? centred + line - inWidth / 2 : -(centred + inWidth / 2),
            (_, true) => inWidth / 2 - line,
            (_, false) => -inWidth / 2 - padding.X,
        };
    }

    float FirstY(float inHeight) => Down switch
    {
        0 => -inHeight / 2 - padding.Y,
        1 => padding.Y - inHeight / 2 - (Rect.Height - totalLinesHeight) / 2,
        _ => padding.Y - inHeight / 2 + totalLinesHeight,
    };

    float RowStep(float inPreviousHeight, float inHeight, bool inIsLeftToRight) =>
        isVertical && Across == 1 && (inIsLeftToRight || Down != 2) ? spacing.Y + (inPreviousHeight + inHeight) / 2 : inHeight + spacing.Y;

    public void ShuffleLayout()
    {
        if (Object.Children.Count == 0) return;
        Rect.ShuffleSiblingIndexes();
        UpdateLayout();
    }

    /// <summary>Returns the height of a scrolled area with this number of rows.</summary>
    public float CalculateScrollHeight(int inElementsOrRows, float inElementHeight) =>
        spacing.Y * (inElementsOrRows - 1) + inElementsOrRows * inElementHeight + 2 * padding.Y;

    RectTransform? FirstChild => Object.Children.FirstOrDefault(IsIncluded)?.Rect;

    public void UpdateRectHeight()
    {
        if (FirstChild is { } first) Rect.Height = (first.Height + spacing.Y) * LineCount;
    }

    public void UpdateRectWidth(int inNumberChildren)
    {
        if (FirstChild is not { } first) return;
        Rect.Width = (first.Width + spacing.X) * inNumberChildren;
        UpdateLayout();
    }

    public override void ReleaseReferences() => linesWidthList.Clear();
}
