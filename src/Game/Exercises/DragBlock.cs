using System.Numerics;
using Norvel.Engine;
using Norvel.Ui;

namespace Norvel.Exercises;

/// <summary>Moves its object with the finger: the object's own point jumps under it.</summary>
public sealed class DragBlock : Component, IDragged
{
    public Axis DragAxis;
    /// <summary>From the finger to the piece, for pieces that the finger would cover.</summary>
    public Vector2 offset;

    public event Action? onDrag;
    public event Action? onMove;
    public event Action? onDrop;

    public bool IsOnDrag { get; private set; }

    public void OnDragBegin(PointerEvent inEvent)
    {
        IsOnDrag = true;
        onDrag?.Invoke();
    }

    public void OnDrag(PointerEvent inEvent)
    {
        if (!IsOnDrag) return;
        var (now, wanted) = (Rect.Position, inEvent.Position + offset);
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
        if (!IsOnDrag) return;
        IsOnDrag = false;
        onDrop?.Invoke();
    }

    /// <summary>The piece was taken out of the hand; what the finger still does concerns it no more.</summary>
    public void Cancel() => IsOnDrag = false;

    public void ClearListeners()
    {
        Cancel();
        onDrag = onMove = onDrop = null;
    }

    protected override void OnDisabled() => Cancel();
    protected override void OnDestroyed() => ClearListeners();
}
