using System.Numerics;
using Norvel.App;

namespace Norvel.Presentation;

/// <summary>When a rectangle or its picture is mirrored for the other reading direction.</summary>
public enum FlipType
{
    None = 0,
    /// <summary>Mirrored only when the direction changes.</summary>
    IfDifferent = 1,
    /// <summary>Like <see cref="IfDifferent"/>, but a rectangle stretched along an edge is placed again even if the direction stays the same.</summary>
    ToLayout = 2,
    /// <summary>
    /// The rectangle is mirrored at every update, its picture only if the direction stays the same.
    /// A rectangle stretched along an edge is placed for the opposite direction.
    /// </summary>
    Opposite = 3,
}

/// <summary>How a rectangle is anchored in its parent.</summary>
public enum LayoutElementTypes
{
    /// <summary>Anchored at one point.</summary>
    FreeAnchors = 0,
    /// <summary>Placed by a row or a column.</summary>
    LayoutGroup = 1,
    /// <summary>Stretched along the left or right edge.</summary>
    SideStretched = 2,
    /// <summary>Stretched to all edges.</summary>
    FullStretched = 3,
}

/// <summary>Mirrors one rectangle, and optionally its picture, when the reading direction changes.</summary>
public sealed class LayoutElement : SceneBehaviour
{
    /// <summary>The direction of the original layout, later the one that was last applied.</summary>
    public LayoutType startLayout = LayoutType.LTR;
    public LayoutElementTypes type;
    public FlipType flipShape = FlipType.None;
    public FlipType flipLayout = FlipType.ToLayout;
    /// <summary>Added to the left edge (x) and the right edge (y) when the direction changes; subtracted when it stays the same.</summary>
    public Vector2 offset;

    public LayoutType CurrentLayout => startLayout;

    public void UpdateLayout(LayoutType inLayout)
    {
        var isSame = inLayout == startLayout;
        if (flipShape != FlipType.None && isSame == (flipShape == FlipType.Opposite) && Get<Image>() is { } image) image.Mirrored = !image.Mirrored;
        if (flipLayout != FlipType.None)
        {
            if (type == LayoutElementTypes.SideStretched) StretchAlongSide(inLayout, isSame);
            else if (!isSame || flipLayout == FlipType.Opposite) Mirror();
            var shift = isSame ? -offset : offset;
            Rect.OffsetMin += new Vector2(shift.X, 0);
            Rect.OffsetMax += new Vector2(shift.Y, 0);
        }
        startLayout = inLayout;
    }

    void Mirror()
    {
        if (type == LayoutElementTypes.FreeAnchors)
        {
            Rect.SetAnchorsByType(Rect.GetFreeAnchorsType().Mirrored());
            Rect.SetAnchorX(-Rect.AnchoredPosition.X);
        }
        if (type != LayoutElementTypes.FullStretched) return;
        var (left, right) = (Rect.GetLeft(), Rect.GetRight());
        Rect.SetLeft(right);
        Rect.SetRight(left);
    }

    void StretchAlongSide(LayoutType inLayout, bool inIsSame)
    {
        if (flipLayout == FlipType.IfDifferent && inIsSame) return;
        var side = inLayout == LayoutType.RTL != (flipLayout == FlipType.Opposite) ? 1 : 0;
        if (!inIsSame) Rect.SetAnchorX(-Rect.AnchoredPosition.X);
        Rect.AnchorMin = new Vector2(side, 0);
        Rect.AnchorMax = new Vector2(side, 1);
    }

    public override void ReleaseReferences() { }
}

/// <summary>Mirrors the direct children of one rectangle together. Centred ones stay.</summary>
public sealed class MLElement : TJBehaviour
{
    /// <summary>The direction for which the children are arranged now.</summary>
    public LayoutType currentLayout = LayoutType.LTR;
    public List<RectTransform> childElements = [];

    /// <summary>Adds the direct children that are not in the list yet.</summary>
    public void FillElements()
    {
        foreach (var child in Rect.GetChildren())
            if (!childElements.Contains(child)) childElements.Add(child);
    }

    public void SwitchLayout(LayoutType inLayout)
    {
        if (inLayout == currentLayout || childElements.Count == 0) return;
        foreach (var child in childElements)
        {
            var anchors = child.GetFreeAnchorsType();
            if (anchors is FreeAnchorsTypes.MiddleCenter or FreeAnchorsTypes.TopCenter or FreeAnchorsTypes.BottomCenter) continue;
            var place = child.AnchoredPosition;
            child.SetAnchorsAndPivotByType(anchors.Mirrored());
            child.AnchoredPosition = place with { X = -place.X };
        }
        currentLayout = inLayout;
    }

    public override void ReleaseReferences() => childElements = [];
}
