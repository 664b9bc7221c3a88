using System.Numerics;

namespace Norvel.Engine;

/// <summary>
/// Lets the hand change the order of its children, each of which carries a <see cref="ReorderItem"/>. The sibling order
/// follows the held piece at once; a row or column on the same object puts the others in their places.
/// </summary>
public sealed class ReorderList : Component
{
    /// <summary>The held piece took another place.</summary>
    public event Action<ReorderItem>? OnReordered;
    public event Action<ReorderItem>? OnDropped;

    public ReorderItem? Dragged { get; private set; }
    LineGroup Line => Get<LineGroup>() ?? throw new InvalidOperationException($"The list {Name} needs a row or a column");

    internal void Begin(ReorderItem inItem) => Dragged = inItem;

    internal void Move(ReorderItem inItem)
    {
        var line = Line;
        var axis = line.Along;
        var at = Middle(inItem.Object, axis);
        var falling = axis == 1 != line.Reversed;
        var index = 0;
        foreach (var other in Object.ChildArray)
            if (other != inItem.Object && (falling ? Middle(other, axis) > at : Middle(other, axis) < at)) index++;
        if (index == inItem.Object.SiblingIndex) return;
        inItem.Object.SiblingIndex = index;
        line.Layout();
        OnReordered?.Invoke(inItem);
    }

    internal void End(ReorderItem inItem)
    {
        Dragged = null;
        Line.Layout();
        OnDropped?.Invoke(inItem);
    }

    static float Middle(SceneObject inObject, int inAxis) => (inObject.Rect.LocalPosition + inObject.Rect.Center)[inAxis];
}

/// <summary>One piece of a <see cref="ReorderList"/>.</summary>
public sealed class ReorderItem : Component, IDragged
{
    Vector2 grip;
    Canvas? lifted;

    public bool IsDragged { get; private set; }

    ReorderList? List => Object.Parent?.Get<ReorderList>();

    public void OnDragBegin(PointerEvent inEvent)
    {
        if (List is not { IsActiveAndEnabled: true } list || !CanvasGroup.AllInteractable(Object)) return;
        IsDragged = true;
        grip = Rect.Position - inEvent.PressPosition;
        // Above its siblings while the order of the siblings changes.
        if (Get<Canvas>() == null)
        {
            lifted = Object.Add<Canvas>();
            lifted.Order = OrderAbove();
        }
        list.Begin(this);
    }

    int OrderAbove()
    {
        for (var o = Object.Parent; o != null; o = o.Parent)
            if (o.Get<Canvas>()?.Order is { } order) return order;
        return 0;
    }

    public void OnDrag(PointerEvent inEvent)
    {
        if (!IsDragged) return;
        Rect.Position = inEvent.Position + grip;
        List?.Move(this);
    }

    public void OnDragEnd(PointerEvent inEvent) => Drop();

    void Drop()
    {
        if (!IsDragged) return;
        IsDragged = false;
        if (lifted != null) Object.Remove(lifted);
        lifted = null;
        List?.End(this);
    }

    protected internal override void OnDisabled() => Drop();
}
