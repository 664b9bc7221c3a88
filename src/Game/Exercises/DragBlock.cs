using System.Numerics;
using Norvel.Ui;

namespace Norvel.Exercises;

/// <summary>
/// Moves its object with the finger; wherever it was taken, its own point comes under the finger on the way. With the keyboard the object goes the same way by
/// itself: into the next free place tagged <see cref="SlotFinder.SlotTag"/>, and out of one back to where it was taken.
/// </summary>
public sealed class DragBlock : Control, IDragged
{
    const float TravelSeconds = 0.3f;
    /// <summary>After so long a way the finger holds the middle.</summary>
    const float GripWay = 120;

    Tween? travel;
    Vector2 home, grip;

    public Axis DragAxis;
    /// <summary>Where the keyboard sends it on the screen, for pieces whose places hold several.</summary>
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
        // It speaks, as after a tap.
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
        // Sent by the keyboard it would have no time to speak.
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
        if (!inEvent.Repeat && !IsOnDrag && Host.Input.IsReachable(this)) Travel();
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

    /// <summary>The piece was taken out of the hand; what the finger still does concerns it no more.</summary>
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
