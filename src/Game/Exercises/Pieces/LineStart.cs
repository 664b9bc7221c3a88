using System.Numerics;

namespace Norvel.Exercises.Pieces;

/// <summary>
/// Starts a line when the pupil drags any part of its piece. The Enter and space keys raise <see cref="OnStep"/> instead, which joins or separates
/// the piece.
/// </summary>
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
        if (!inEvent.Repeat && Host.Keyboard.IsReachable(this)) OnStep?.Invoke();
        return true;
    }

    public void ClearListeners()
    {
        OnBegin = OnEnd = OnStep = null;
        OnMove = null;
    }

    protected override void OnDestroyed() => ClearListeners();
}
