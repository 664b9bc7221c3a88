using System.Numerics;
using Norvel.Ui;

namespace Norvel.Exercises;

/// <summary>
/// Lets a finger drag its object. During the drag, the centre of the object moves under the finger. One press of Enter or space moves the object
/// without a drag: into the first free area tagged <see cref="SlotFinder.SlotTag"/>, or from a slot back to where it was taken.
/// </summary>
public sealed class DragBlock : Control, IDragged
{
    const float TravelSeconds = 0.3f;
    /// <summary>After a drag of this length, the centre of the object lies under the finger.</summary>
    const float GripWay = 120;

    Tween? travel;
    Vector2 home, grip;

    public Axis DragAxis;
    /// <summary>Returns the screen position to which the keyboard moves the object, for pieces whose slots hold several.</summary>
    public Func<Vector2>? nextPlace;

    public event Action? onDrag;
    public event Action? onMove;
    public event Action? onDrop;

    public bool IsOnDrag { get; private set; }

    public void OnDragBegin(PointerEvent inEvent)
    {
        grip = Rect.Position - inEvent.PressPosition;
        Begin();
    }

    void Begin()
    {
        travel?.Kill();
        if (!IsPlaced) home = Rect.Position;
        IsOnDrag = true;
        // A piece speaks when it is taken, as after a tap.
        Get<BlockBase>()?.audioBtn?.Click();
        onDrag?.Invoke();
    }

    public void OnDrag(PointerEvent inEvent)
    {
        if (!IsOnDrag) return;
        var held = grip * MathF.Max(0, 1 - Vector2.Distance(inEvent.Position, inEvent.PressPosition) / GripWay);
        var (now, wanted) = (Rect.Position, inEvent.Position + held);
        Rect.Position = DragAxis switch
        {
            Axis.Both => wanted,
            Axis.Horizontal => now with { X = wanted.X },
            Axis.Vertical => now with { Y = wanted.Y },
            _ => now,
        };
        onMove?.Invoke();
    }

    public void OnDragEnd(PointerEvent inEvent)
    {
        // The voice stops when the finger lets go. A move by keyboard is short, so the voice plays on after it.
        if (IsOnDrag) Get<BlockBase>()?.StopAudio();
        End();
    }

    void End()
    {
        if (!IsOnDrag) return;
        IsOnDrag = false;
        onDrop?.Invoke();
    }

    IEnumerable<TriggerArea> Slots =>
        Object.GetUpwards<TemplateBase>()?.Object.GetAll<TriggerArea>().Where(static area => area.Tag == SlotFinder.SlotTag && !SlotFinder.IsHidden(area.Rect)) ?? [];

    bool IsPlaced => Slots.Any(slot => Holds(slot, this));
    static bool Holds(TriggerArea inSlot, DragBlock inPiece) => inSlot.Rect.Contains(inPiece.Rect.Position);

    TriggerArea? NextFree()
    {
        var pieces = Object.GetUpwards<TemplateBase>()!.Object.GetAll<DragBlock>().ToList();
        return TabGroup.InReadingOrder(Slots, Reading.Chapter.FromRight).Find(slot => !pieces.Exists(piece => Holds(slot, piece)));
    }

    public override bool OnKey(InputEvent inEvent)
    {
        if (inEvent.Key is not (Key.Enter or Key.Space)) return false;
        if (!inEvent.Repeat && !IsOnDrag && Host.Keyboard.IsReachable(this)) Travel();
        return true;
    }

    void Travel()
    {
        Vector2 target;
        if (nextPlace != null) target = nextPlace();
        else if (IsPlaced) target = home;
        else if (NextFree() is { } slot) target = slot.Rect.ToWorld(slot.Rect.Center);
        else return;
        Begin();
        travel = Host.Tweens.To(this, () => Rect.Position, place => Rect.Position = place, target, TravelSeconds).Ease(EaseType.SineEaseInOut).OnComplete(() =>
        {
            Host.Triggers.Update();
            End();
        });
    }

    /// <summary>Ends the drag without a drop. Further movements of the finger are ignored.</summary>
    public void Cancel()
    {
        travel?.Kill();
        IsOnDrag = false;
    }

    public void ClearListeners()
    {
        Cancel();
        onDrag = onMove = onDrop = null;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        Cancel();
    }

    protected override void OnDestroyed() => ClearListeners();
}
