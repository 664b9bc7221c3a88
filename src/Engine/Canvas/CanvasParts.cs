using System.Numerics;

namespace Norvel.Engine;

/// <summary>
/// Groups graphics that are drawn and hit together. While the canvas is disabled, nothing below it is drawn or hit, but the objects stay active. A
/// canvas with an <see cref="Order"/> is drawn above or below other canvases by that number, and the clip areas around it don't apply to it.
/// </summary>
public sealed class Canvas : Component
{
    int? order;

    /// <summary>
    /// Makes this canvas a screen inside the screen: the canvases below it are ordered among themselves, never cover
    /// graphics outside it, and are clipped like everything else in it. Set this before adding children.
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

/// <summary>The coordinates of a screen (see <see cref="Canvas.IsScreen"/>), in its own units. Its lower left corner is (0, 0).</summary>
public readonly record struct ScreenSpace(RectTransform? Holder, Vector2 Size)
{
    public Vector2 From(Vector2 inWorld) => Holder == null ? inWorld : Holder.ToLocal(inWorld) - Holder.Min;
    public Vector2 ToWorld(Vector2 inPoint) => Holder == null ? inPoint : Holder.ToWorld(inPoint + Holder.Min);
}

/// <summary>Sets the opacity of everything below it, and whether it takes input. Graphics with opacity 0 still take taps.</summary>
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

    /// <summary>When this is false, the controls below refuse input.</summary>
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

    /// <summary>When this is false, taps pass through to the graphics beneath.</summary>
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

/// <summary>Notified when a group above the component becomes interactable or stops being so.</summary>
public interface IGroupListener
{
    void GroupChanged();
}

/// <summary>Clips everything below it to this rectangle: outside, nothing is drawn or hit.</summary>
public sealed class ClipArea : Component
{
    /// <summary>The next clip area around this one.</summary>
    internal ClipArea? Above;
    /// <summary>The value of the display's counter <c>listing</c> when the clip areas around this one last changed.</summary>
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
