using System.Numerics;
using Norvel.App;

namespace Norvel.Presentation;

/// <summary>How something is turned round for the other reading direction.</summary>
public enum FlipType
{
    None = 0,
    /// <summary>When the direction changes.</summary>
    IfDifferent = 1,
    /// <summary>As the direction wants it.</summary>
    ToLayout = 2,
    /// <summary>Against the direction, or always.</summary>
    Opposite = 3,
}

/// <summary>How a rectangle is held by its parent.</summary>
public enum LayoutElementTypes
{
    /// <summary>At one point.</summary>
    FreeAnchors = 0,
    /// <summary>By a row or column, which places it itself.</summary>
    LayoutGroup = 1,
    /// <summary>As a strip along the left or right edge.</summary>
    SideStretched = 2,
    /// <summary>By all edges.</summary>
    FullStretched = 3,
}

/// <summary>Mirrors one rectangle, and if wanted its picture, when the reading direction changes.</summary>
public sealed class LayoutElement : SceneBehaviour
{
    /// <summary>The direction it was designed in, then the one applied last.</summary>
    public LayoutType startLayout = LayoutType.LTR;
    public LayoutElementTypes type;
    public FlipType flipShape = FlipType.None;
    public FlipType flipLayout = FlipType.ToLayout;
    /// <summary>Further shift of the left edge (x) and the right edge (y).</summary>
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

/// <summary>Mirrors the things that lie directly in one rectangle, all at once. Centred ones stay.</summary>
public sealed class MLElement : TJBehaviour
{
    /// <summary>The direction that the children are in.</summary>
    public LayoutType currentLayout = LayoutType.LTR;
    public List<RectTransform> childElements = [];

    /// <summary>Takes the direct children that are not in the list yet.</summary>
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
