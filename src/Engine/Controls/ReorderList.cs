using System.Collections;
using System.Numerics;

namespace Norvel.Engine;

/// <summary>
/// Lets the user change the order of the children by dragging them or with the arrow keys. Each child has a <see cref="ReorderItem"/>. The
/// sibling order follows the dragged item at once; a row or column on the same object places the other items.
/// </summary>
public sealed class ReorderList : Component
{
    public event Action<ReorderItem>? OnTaken;
    /// <summary>Raised when an item was moved to another position in the order.</summary>
    public event Action<ReorderItem>? OnReordered;
    public event Action<ReorderItem>? OnDropped;

    public ReorderItem? Dragged { get; private set; }
    /// <summary>Whether dragged items stay within the row or column.</summary>
    public bool StaysInLine { get; set; }
    LineGroup Line => Get<LineGroup>() ?? throw new InvalidOperationException($"The list {Name} needs a row or a column");

    internal void Begin(ReorderItem inItem)
    {
        Dragged = inItem;
        OnTaken?.Invoke(inItem);
    }

    internal Vector2 Limit(ReorderItem inItem, Vector2 inPlace)
    {
        if (StaysInLine) inPlace[1 - Line.Along] = inItem.Rect.Position[1 - Line.Along];
        return inPlace;
    }

    internal void Move(ReorderItem inItem)
    {
        var line = Line;
        var axis = line.Along;
        var at = Middle(inItem.Object, axis);
        var falling = axis == 1 != line.Reversed;
        var index = 0;
        foreach (var other in Object.ChildArray)
            if (other != inItem.Object && (falling ? Middle(other, axis) > at : Middle(other, axis) < at)) index++;
        if (index != inItem.Object.SiblingIndex) Put(inItem, index);
    }

    void Put(ReorderItem inItem, int inIndex)
    {
        Rearrange(() => inItem.Object.SiblingIndex = inIndex);
        OnReordered?.Invoke(inItem);
    }

    /// <summary>Moves the item by one position, in the direction of the arrow key.</summary>
    internal bool Step(ReorderItem inItem, Key inKey)
    {
        var line = Line;
        var (on, back) = line.Along == 1 ? (Key.Down, Key.Up) : (Key.Right, Key.Left);
        if (inKey != on && inKey != back) return false;
        var index = inItem.Object.SiblingIndex + (inKey == on != line.Reversed ? 1 : -1);
        if (Dragged == null && index >= 0 && index < Object.Children.Count) Put(inItem, index);
        return true;
    }

    internal void End(ReorderItem inItem)
    {
        Dragged = null;
        Rearrange(static () => { });
        OnDropped?.Invoke(inItem);
    }

    /// <summary>Changes the order, places all items again, and moves each one smoothly from where it was visible.</summary>
    public void Rearrange(Action inChange)
    {
        var items = Object.ChildArray.Select(static child => child.Get<ReorderItem>()).OfType<ReorderItem>().Where(static i => !i.IsDragged).Select(static i => (i, i.Rect.LocalPosition)).ToArray();
        foreach (var (item, _) in items) item.StopGliding();
        inChange();
        Line.Layout();
        foreach (var (item, from) in items) item.GlideFrom(from);
    }

    static float Middle(SceneObject inObject, int inAxis) =>
        ((inObject.Get<ReorderItem>()?.Place ?? inObject.Rect.LocalPosition) + inObject.Rect.Center)[inAxis];
}

/// <summary>An item of a <see cref="ReorderList"/>.</summary>
public sealed class ReorderItem : Control, IDragged
{
    const float GlideTime = 0.2f;

    Vector2 grip, home;
    Canvas? lifted;
    Routine? gliding;

    public bool IsDragged { get; private set; }

    /// <summary>The position of the item or, while it is gliding, the position where it will end.</summary>
    internal Vector2 Place => gliding is { IsRunning: true } ? home : Rect.LocalPosition;

    internal void StopGliding() => gliding?.Stop();

    internal void GlideFrom(Vector2 inFrom)
    {
        home = Rect.LocalPosition;
        if (IsActiveAndEnabled && Vector2.Distance(inFrom, home) > 1) gliding = StartRoutine(Glide(inFrom));
    }

    IEnumerator Glide(Vector2 inFrom)
    {
        try
        {
            for (var part = 0f; part < 1; part += Host.Clock.Delta / GlideTime)
            {
                Rect.LocalPosition = Vector2.Lerp(inFrom, home, part * part * (3 - 2 * part));
                yield return null;
            }
        }
        finally { Rect.LocalPosition = home; }
    }

    ReorderList? List => Object.Parent?.Get<ReorderList>();

    public void OnDragBegin(PointerEvent inEvent)
    {
        if (List is not { IsActiveAndEnabled: true } list || !CanvasGroup.AllInteractable(Object)) return;
        StopGliding();
        IsDragged = true;
        grip = Rect.Position - inEvent.PressPosition;
        // A canvas of its own keeps the dragged item above its siblings while their order changes.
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
        if (List is not { } list) return;
        Rect.Position = list.Limit(this, inEvent.Position + grip);
        list.Move(this);
    }

    public override bool OnKey(InputEvent inEvent) => List is { IsActiveAndEnabled: true } list && list.Step(this, inEvent.Key);

    public void OnDragEnd(PointerEvent inEvent) => Drop();

    /// <summary>Ends the drag, even while the finger is still down. The item no longer follows it then.</summary>
    public void Drop()
    {
        if (!IsDragged) return;
        IsDragged = false;
        if (lifted != null) Object.Remove(lifted);
        lifted = null;
        List?.End(this);
    }

    protected internal override void OnDisabled()
    {
        Drop();
        base.OnDisabled();
    }
}
