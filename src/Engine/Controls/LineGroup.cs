using System.Numerics;

namespace Norvel.Engine;

/// <summary>A component that knows the size that its content needs.</summary>
public interface IPreferredSize
{
    float PreferredWidth { get; }
    /// <summary>The height that is needed at the present width.</summary>
    float PreferredHeight { get; }
}

/// <summary>The free space inside the edges of a rectangle.</summary>
public readonly record struct Edges(float Left, float Top, float Right, float Bottom)
{
    public Edges(float inAll) : this(inAll, inAll, inAll, inAll) { }
}

/// <summary>
/// Places the active children one after the other: when the group is enabled, when a setting changes, on <see cref="Layout"/>, and before a frame
/// is drawn in which the children, their sizes or the group's size have changed. A child that is stretched across the line keeps its position in
/// that direction.
/// </summary>
public abstract class LineGroup : Component, IPreferredSize
{
    readonly int along;
    float spacing;
    Edges padding;
    Anchor alignment;
    bool reversed;
    int seen;

    private protected LineGroup(int inAlong) => along = inAlong;

    public float Spacing { get => spacing; set => Set(ref spacing, value); }
    public Edges Padding { get => padding; set => Set(ref padding, value); }
    public Anchor Alignment { get => alignment; set => Set(ref alignment, value); }
    /// <summary>Whether a row begins on the right, as for a right-to-left language, and a column at the bottom.</summary>
    public bool Reversed { get => reversed; set => Set(ref reversed, value); }

    internal int Along => along;

    void Set<T>(ref T inField, T inValue)
    {
        inField = inValue;
        if (Object is { ActiveInTree: true } && Enabled) Layout();
    }

    public float PreferredWidth => Extent(0) + padding.Left + padding.Right;
    public float PreferredHeight => Extent(1) + padding.Top + padding.Bottom;

    float Extent(int inAxis)
    {
        var extent = 0f;
        var count = 0;
        foreach (var child in Object.ChildArray)
        {
            if (!child.Active) continue;
            count++;
            var length = child.Rect.Size[inAxis];
            // A child that is stretched over the group's own size needs no space.
            if (child.Rect.AnchorMin[inAxis] != child.Rect.AnchorMax[inAxis]) length = 0;
            extent = inAxis == along ? extent + length : Math.Max(extent, length);
        }
        return inAxis == along && count > 1 ? extent + spacing * (count - 1) : extent;
    }

    public void Layout()
    {
        if (Get<SizeFitter>() is { Enabled: true } fitter) fitter.Fit();
        else
        {
            FitChildren();
            Place();
        }
    }

    internal void FitChildren()
    {
        foreach (var child in Object.ChildArray)
            if (child.Active && child.Get<SizeFitter>() is { Enabled: true } fitter) fitter.Fit();
    }

    internal void PlaceIfChanged()
    {
        if (Signature() != seen) Place();
    }

    internal void Place()
    {
        seen = Signature();
        var size = Rect.Size;
        var inner = new Vector2(size.X - padding.Left - padding.Right, size.Y - padding.Top - padding.Bottom);
        var corner = Rect.Min + new Vector2(padding.Left, padding.Bottom);
        var share = new Vector2((int)alignment % 3 * 0.5f, 1 - (int)alignment / 3 * 0.5f);
        var free = inner[along] - Extent(along);
        // A row runs in the direction of x, but a column against that of y.
        var isRising = along == 0 != reversed;
        var at = corner[along] + (isRising ? free * share[along] : inner[along] - free * (1 - share[along]));
        foreach (var child in Object.ChildArray)
        {
            if (!child.Active) continue;
            var rect = child.Rect;
            var length = rect.Size;
            if (!isRising) at -= length[along];
            var position = rect.LocalPosition;
            position[along] = at + rect.Pivot[along] * length[along];
            var across = 1 - along;
            if (rect.AnchorMin[across] == rect.AnchorMax[across])
                position[across] = corner[across] + (inner[across] - length[across]) * share[across] + rect.Pivot[across] * length[across];
            at += isRising ? length[along] + spacing : -spacing;
            // A dragged item follows the pointer; its place in the line stays free.
            if (child.Get<ReorderItem>() is not { IsDragged: true }) rect.LocalPosition = position;
        }
    }

    int Signature()
    {
        var hash = new HashCode();
        hash.Add(Rect.Size);
        foreach (var child in Object.ChildArray)
        {
            if (!child.Active) continue;
            hash.Add(child);
            hash.Add(child.Rect.Size);
        }
        return hash.ToHashCode();
    }

    protected internal override void OnEnabled() => Layout();

    protected internal override void OnLateUpdate()
    {
        FitChildren();
        PlaceIfChanged();
    }
}

/// <summary>Places its children from left to right.</summary>
public sealed class RowGroup() : LineGroup(0);

/// <summary>Places its children from top to bottom.</summary>
public sealed class ColumnGroup() : LineGroup(1);
