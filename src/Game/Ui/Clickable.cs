using System.Numerics;
using Norvel.App;

namespace Norvel.Ui;

/// <summary>Distinguishes a tap, a double tap and a long press. Only the primary button counts.</summary>
public class Clickable : SceneBehaviour, IPointerDown, IPointerUp, IPointerClick
{
    /// <summary>Seconds from the first press during which taps belong to one series. The first release after that ends the series.</summary>
    const double Series = 1;

    int clicked;
    double clickTime;
    float timeMouseDown;
    protected bool mouseDown;
    bool isHoldComplete, doubleClickComplete;

    public event Action? onClick, onHoldClick, onDoubleClick;

    public float holdingTime = 1;
    /// <summary>The longest time from the first press to the second release of a double tap, in seconds.</summary>
    public float doubleClickSpeed = 0.5f;
    public bool fireOnClickIfHold, fireOnClickIfDoubleClick;

    double Now => Host.Clock.Seconds;

    public void OnPointerDown(PointerEvent inEvent)
    {
        if (inEvent.Button != PointerButton.Primary) return;
        mouseDown = true;
        isHoldComplete = false;
        timeMouseDown = 0;
        if (clicked++ > 0) return;
        doubleClickComplete = false;
        clickTime = Now;
    }

    protected override void OnUpdate()
    {
        if (!mouseDown || isHoldComplete) return;
        timeMouseDown += Host.Clock.Delta;
        if (timeMouseDown < holdingTime) return;
        isHoldComplete = true;
        onHoldClick?.Invoke();
    }

    public virtual void OnPointerUp(PointerEvent inEvent)
    {
        if (inEvent.Button != PointerButton.Primary) return;
        mouseDown = false;
        if (clicked >= 2 && Now - clickTime < doubleClickSpeed)
        {
            clicked = 0;
            doubleClickComplete = true;
            onDoubleClick?.Invoke();
        }
        else if (clicked > 2 || Now - clickTime > Series)
        {
            clicked = 0;
            doubleClickComplete = false;
        }
    }

    public void OnPointerClick(PointerEvent inEvent)
    {
        if (inEvent.Button != PointerButton.Primary) return;
        var isPlain = !isHoldComplete && !doubleClickComplete;
        if (isPlain || isHoldComplete && fireOnClickIfHold || doubleClickComplete && fireOnClickIfDoubleClick) onClick?.Invoke();
    }

    public override void ReleaseReferences() => onClick = onHoldClick = onDoubleClick = null;
}

/// <summary>A <see cref="Clickable"/> that can be dragged as well.</summary>
public sealed class ClickableBlock : Clickable, IDragged
{
    /// <summary>Raised with the pointer's position on the screen.</summary>
    public event Action<Vector2>? onDrag;
    public event Action? onEndDrag;

    /// <summary>If true, a press that becomes a drag can't count as a long press.</summary>
    public bool dragPreventHoldClick;

    public bool IsOnDrag { get; set; }

    public void OnDrag(PointerEvent inEvent)
    {
        IsOnDrag = true;
        onDrag?.Invoke(inEvent.Position);
        if (dragPreventHoldClick) mouseDown = false;
    }

    public void OnDragEnd(PointerEvent inEvent) => onEndDrag?.Invoke();

    public override void OnPointerUp(PointerEvent inEvent)
    {
        base.OnPointerUp(inEvent);
        IsOnDrag = false;
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        onDrag = null;
        onEndDrag = null;
    }
}
