using System.Numerics;

namespace Norvel.Exercises.Pieces;

/// <summary>Draws a line out of its piece, whatever part of it the finger takes. The Enter key asks for the next line without a finger.</summary>
public sealed class LineStart : Control, IDragged
{
    public event Action? OnBegin;
    public event Action<Vector2>? OnMove;
    public event Action? OnEnd;
    public event Action? OnStep;

    public void OnDragBegin(PointerEvent inEvent) => OnBegin?.Invoke();
    public void OnDrag(PointerEvent inEvent) => OnMove?.Invoke(inEvent.Position);
    public void OnDragEnd(PointerEvent inEvent) => OnEnd?.Invoke();

    public override bool OnKey(InputEvent inEvent)
    {
        if (inEvent.Key is not (Key.Enter or Key.Space)) return false;
        if (!inEvent.Repeat && Host.Input.IsReachable(this)) OnStep?.Invoke();
        return true;
    }

    public void ClearListeners()
    {
        OnBegin = OnEnd = OnStep = null;
        OnMove = null;
    }

    protected override void OnDestroyed() => ClearListeners();
}
