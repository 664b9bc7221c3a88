using System.Numerics;

namespace Norvel.Engine;

/// <summary>Passes the window's events to the objects that they concern: presses, drags and scrolling here, keys and texts through <see cref="Keyboard"/>.</summary>
public sealed class Input
{
    /// <summary>The distance at which a press usually becomes a drag.</summary>
    public const float DragDistance = 10;
    /// <summary>The distance that a trembling hand moves during a press.</summary>
    internal const float Tremble = 40;
    /// <summary>The maximum time between the two halves of a double click, in seconds.</summary>
    public const float DoubleClick = 0.5f;
    const float Fingertip = 40;

    readonly GameHost host;
    readonly PointerEvent pointer = new();
    Component? pressed, clicked, dragged, hovered;
    // The pressed point, relative to the object that is being clicked.
    Vector2 grip;
    (float x, float y) pixel;
    bool isInWindow, hasScrolled;
    // The objects that were last pressed, and turned on or off, each with the time.
    (Component? target, double time) click, toggle;
    // What the present press must not turn on or off again, because it is the second half of a double click.
    Component? turned;
    double lastEvent;

    internal Input(GameHost inHost) => host = inHost;

    public bool IsPressed { get; private set; }
    /// <summary>The pointer's position on the logical screen.</summary>
    public Vector2 Position => pointer.Position;
    public double SecondsSinceEvent => host.Clock.Seconds - lastEvent;
    /// <summary>Raised on every press, before the object under the pointer is notified.</summary>
    public event Action<SceneObject?>? OnPress;

    /// <summary>
    /// Returns whether a press at this point counts. Right after a click it counts at the same point only if the clicked object is still
    /// there: otherwise the second half of a double click would press something that the user hasn't seen yet.
    /// </summary>
    public bool Takes(Vector2 inPoint) =>
        !IsRecent(click) || Vector2.Distance(inPoint, pointer.PressPosition) > Fingertip || IsAt(pointer.PressPosition, click.target!);

    /// <summary>True when another press would be the second half of a double click.</summary>
    internal bool IsRecent((Component? target, double time) inPress) => inPress.target != null && host.Clock.Seconds - inPress.time <= DoubleClick;

    /// <summary>Returns whether the present press turns this on or off. The second half of a double click doesn't.</summary>
    public bool Turns(Component inThing)
    {
        var isAgain = turned == inThing || toggle.target == inThing && IsRecent(toggle);
        toggle = (inThing, host.Clock.Seconds);
        return !isAgain;
    }

    internal void Handle(InputEvent inEvent)
    {
        lastEvent = host.Clock.Seconds;
        switch (inEvent.Kind)
        {
            case InputKind.PointerMove: Move(At(inEvent)); break;
            case InputKind.PointerDown: Move(At(inEvent)); Down(inEvent.Button); break;
            case InputKind.PointerUp: Move(At(inEvent)); Up(inEvent.Button); break;
            case InputKind.PointerLeave:
                isInWindow = false;
                Hover(null);
                break;
            case InputKind.Wheel: Move(At(inEvent)); Scroll(new Vector2(inEvent.WheelX, inEvent.WheelY)); break;
            case InputKind.KeyDown: host.Keyboard.KeyDown(inEvent); break;
            case InputKind.Text: host.Keyboard.Type(inEvent.Text ?? ""); break;
            case InputKind.Composition: host.Keyboard.Compose(inEvent.Text ?? ""); break;
            case InputKind.FocusLost: EndPress(); break;
            // Closing the window counts as a press: if a question follows, the next key answers it and doesn't go to the text below.
            case InputKind.CloseRequested: host.Keyboard.EndWriting(); host.AskToClose(); break;
        }
    }

    Vector2 At(InputEvent inEvent)
    {
        pixel = (inEvent.X, inEvent.Y);
        isInWindow = true;
        return host.Display.FromPixels(inEvent.X, inEvent.Y);
    }

    /// <summary>After the window's size has changed, moves a dragged object back under the pointer, which is still at the same pixel.</summary>
    internal void Resized()
    {
        if (pointer.IsDragging) host.Post(new InputEvent(InputKind.PointerMove) { X = pixel.x, Y = pixel.y });
    }

    internal void Scrolled() => hasScrolled = true;

    /// <summary>Called once per frame, after all movements: scrolling may have moved another object under a resting pointer.</summary>
    internal void UpdateHover()
    {
        if (hasScrolled && isInWindow && !IsPressed) Hover(host.Display.Hit(pointer.Position)?.Object);
        hasScrolled = false;
    }

    void Guard(Action inCall) => host.Guard(inCall);

    /// <summary>Returns the nearest enabled component that handles T, from the hit object upwards.</summary>
    internal static Component? Handler<T>(SceneObject? inFrom) where T : class
    {
        for (var o = inFrom; o != null; o = o.Parent)
            foreach (var component in o.ComponentList)
                if (component is T && component.Enabled && !component.IsDestroyed) return component;
        return null;
    }

    void Move(Vector2 inPosition)
    {
        pointer.Delta = inPosition - pointer.Position;
        pointer.Position = inPosition;
        if (!IsPressed) { Hover(host.Display.Hit(inPosition)?.Object); return; }
        if (pointer.Delta == Vector2.Zero || !dragged.IsAlive()) return;
        if (!pointer.IsDragging)
        {
            if (Vector2.Distance(inPosition, pointer.PressPosition) < ((IDragged)dragged).DragDistance(pointer)) return;
            pointer.IsDragging = true;
            if (pressed.IsAlive() && pressed.Object != dragged.Object)
            {
                // Another object takes the drag, so the press ends without a click.
                Call<IPointerUp>(pressed, static (h, e) => h.OnPointerUp(e));
                pressed = clicked = null;
            }
            Call<IDragged>(dragged, static (h, e) => h.OnDragBegin(e));
        }
        Call<IDragged>(dragged, static (h, e) => h.OnDrag(e));
        host.Triggers.Update();
    }

    void Call<T>(Component? inTarget, Action<T, PointerEvent> inCall) where T : class
    {
        if (!inTarget.IsAlive() || inTarget is not T handler) return;
        try { inCall(handler, pointer); }
        catch (Exception error) { host.Log.Exception(error); }
    }

    void Hover(SceneObject? inObject)
    {
        var now = Handler<IPointerHover>(inObject);
        if (now == hovered) return;
        var before = hovered;
        hovered = now;
        if (before.IsAlive()) Guard(((IPointerHover)before).OnPointerExit);
        if (now != null) Guard(((IPointerHover)now).OnPointerEnter);
    }

    void Down(PointerButton inButton)
    {
        if (IsPressed || !Takes(pointer.Position)) return;
        var hit = host.Display.Hit(pointer.Position)?.Object;
        host.Keyboard.LeaveFor(hit);
        if (OnPress != null) foreach (var listener in OnPress.GetInvocationList()) host.Guard((Action<SceneObject?>)listener, hit);
        IsPressed = true;
        turned = IsRecent(toggle) ? toggle.target : null;
        pointer.Button = inButton;
        pointer.PressPosition = pointer.Position;
        pointer.Pressed = hit;
        pointer.IsDragging = false;
        clicked = Handler<IPointerClick>(hit);
        grip = clicked?.Object.Rect.ToLocal(pointer.Position) ?? default;
        pressed = Handler<IPointerDown>(hit) ?? clicked;
        dragged = inButton == PointerButton.Primary ? Handler<IDragged>(hit) : null;
        pointer.IsOnButton = dragged != null && clicked?.Object.IsWithin(dragged.Object) == true;
        Call<IPointerDown>(pressed, static (h, e) => h.OnPointerDown(e));
        host.Keyboard.FocusPressed(hit);
    }

    bool IsAt(Vector2 inPoint, Component inTarget) => Handler<IPointerClick>(host.Display.Hit(inPoint)?.Object) == inTarget;

    /// <summary>
    /// True when the pointer is still close to where it was pressed. The click then counts even if the pressed object has moved away beneath it.
    /// </summary>
    bool HasRested => Vector2.Distance(pointer.Position, pointer.PressPosition) < DragDistance;

    void Up(PointerButton inButton)
    {
        if (!IsPressed || inButton != pointer.Button) return;
        IsPressed = false;
        click = default;
        Call<IPointerUp>(pressed, static (h, e) => h.OnPointerUp(e));
        if (clicked.IsAlive() && (IsAt(pointer.Position, clicked) || HasRested && IsAt(clicked.Object.Rect.ToWorld(grip), clicked)))
        {
            // A drag isn't the first half of a double click.
            if (!pointer.IsDragging) click = (clicked, host.Clock.Seconds);
            Call<IPointerClick>(clicked, static (h, e) => h.OnPointerClick(e));
        }
        if (pointer.IsDragging)
        {
            // After a quick drop, the dragged object must know which areas it touches.
            host.Triggers.Update();
            Call<IDragged>(dragged, static (h, e) => h.OnDragEnd(e));
        }
        pointer.IsDragging = false;
        pressed = clicked = dragged = turned = null;
        Hover(host.Display.Hit(pointer.Position)?.Object);
    }

    /// <summary>
    /// Ends a press when the window has lost the focus, because the window isn't notified of a release outside it. A dragged object is
    /// dropped where the pointer was last seen, but nothing is clicked: the user hasn't released the button.
    /// </summary>
    void EndPress()
    {
        if (!IsPressed) return;
        clicked = null;
        Up(pointer.Button);
    }

    void Scroll(Vector2 inSteps)
    {
        if (Handler<IScrolled>(host.Display.Hit(pointer.Position)?.Object) is IScrolled target) Guard(() => target.OnScroll(inSteps));
    }
}
