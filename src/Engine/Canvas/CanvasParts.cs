using System.Numerics;

namespace Norvel.Engine;

/// <summary>
/// Groups what is drawn and hit together. Off: nothing below is drawn or hit, while the objects go on living.
/// A canvas with an <see cref="Order"/> of its own lies above or below others by that number and is not clipped by what is around it.
/// </summary>
public sealed class Canvas : Component
{
    int? order;

    /// <summary>
    /// A screen inside the screen: canvases below it are ordered among themselves, over nothing that lies outside, and are clipped like all the rest.
    /// Set it before anything is put in.
    /// </summary>
    public bool IsScreen { get; init; }

    public int? Order
    {
        get => order;
        set
        {
            if (order == value) return;
            order = value;
            Object?.Host.Display.StructureChanged();
            Object?.Rect.Redraw();
        }
    }

    protected internal override void OnEnabled() => Host.Display.StructureChanged();
    protected internal override void OnDisabled() => Host.Display.StructureChanged();
}

/// <summary>Points on a screen, from its lower left corner, in its own units.</summary>
public readonly record struct ScreenSpace(RectTransform? Holder, Vector2 Size)
{
    public Vector2 From(Vector2 inWorld) => Holder == null ? inWorld : Holder.ToLocal(inWorld) - Holder.Min;
    public Vector2 ToWorld(Vector2 inPoint) => Holder == null ? inPoint : Holder.ToWorld(inPoint + Holder.Min);
}

/// <summary>Opacity and reach of everything below. Opacity 0 alone still takes taps.</summary>
public sealed class CanvasGroup : Component
{
    float alpha = 1;
    bool interactable = true, blocksPointer = true;

    public float Alpha
    {
        get => alpha;
        set
        {
            if (alpha == value) return;
            alpha = value;
            Object?.Rect.MarkDirty();
        }
    }

    /// <summary>Controls below refuse input when this is off.</summary>
    public bool Interactable
    {
        get => interactable;
        set
        {
            if (interactable == value) return;
            interactable = value;
            if (Object != null) TellControls();
        }
    }

    void TellControls()
    {
        foreach (var listener in Object.GetAll<IGroupListener>()) listener.GroupChanged();
    }

    /// <summary>When off, taps pass through to what lies beneath.</summary>
    public bool BlocksPointer { get => blocksPointer; set => blocksPointer = value; }

    protected internal override void OnEnabled() => Switched();
    protected internal override void OnDisabled() => Switched();

    void Switched()
    {
        Rect.MarkDirty();
        if (!interactable) TellControls();
    }

    internal static bool AllInteractable(SceneObject inObject)
    {
        for (var o = inObject; o != null; o = o.Parent)
            if (o.Get<CanvasGroup>() is { Enabled: true, Interactable: false }) return false;
        return true;
    }

    internal static bool AllBlock(SceneObject inObject)
    {
        for (var o = inObject; o != null; o = o.Parent)
            if (o.Get<CanvasGroup>() is { Enabled: true, BlocksPointer: false }) return false;
        return true;
    }
}

/// <summary>Told when a group above was switched between interactable and not.</summary>
public interface IGroupListener
{
    void GroupChanged();
}

/// <summary>What lies below is drawn and hit only inside this rectangle.</summary>
public sealed class ClipArea : Component
{
    /// <summary>The next clip area around this one, and the display's listing in which that last changed, here or further out.</summary>
    internal ClipArea? Above;
    internal long AboveSince;
    float corner;

    public float Corner
    {
        get => corner;
        set { corner = value; Object?.Host.Display.RedrawAll(); }
    }

    protected internal override void OnEnabled() => Host.Display.StructureChanged();
    protected internal override void OnDisabled() => Host.Display.StructureChanged();
}
