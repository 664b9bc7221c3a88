using System.Numerics;

namespace Norvel.Engine;

/// <summary>Something that knows how large it would like to be.</summary>
public interface IPreferredSize
{
    float PreferredWidth { get; }
    /// <summary>At the present width.</summary>
    float PreferredHeight { get; }
}

/// <summary>Room inside a rectangle's edges.</summary>
public readonly record struct Edges(float Left, float Top, float Right, float Bottom)
{
    public Edges(float inAll) : this(inAll, inAll, inAll, inAll) { }
}

/// <summary>
/// Puts the active children one after the other. It acts when it is switched on, when a setting changes, on
/// <see cref="Layout"/>, and before the drawing of a frame in which a child changed its size. A child that is stretched
/// across the line keeps its place across.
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
    /// <summary>The last child comes first, as a row in a right-to-left screen needs it.</summary>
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
            // What is stretched over the group's own size asks for nothing.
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
        // A column runs downwards.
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
            // The hand decides where a held piece is; its place in the line stays free.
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

/// <summary>From left to right.</summary>
public sealed class RowGroup() : LineGroup(0);

/// <summary>From top to bottom.</summary>
public sealed class ColumnGroup() : LineGroup(1);
