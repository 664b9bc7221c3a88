using System.Numerics;

namespace Norvel.Engine;

/// <summary>Turns window events into calls of the objects concerned.</summary>
public sealed class Input
{
    /// <summary>A press becomes a drag after this way.</summary>
    public const float DragDistance = 10;
    /// <summary>People who press everything twice take this long for it, in seconds, and hit about the same place.</summary>
    public const float DoubleClick = 0.5f;
    const float Fingertip = 40;
    /// <summary>Whoever is writing takes no longer from letter to letter.</summary>
    const float Flow = 1;

    readonly GameHost host;
    readonly PointerEvent pointer = new();
    Component? pressed, clicked, dragged, hovered;
    // Where it was pressed, on what is clicked.
    Vector2 grip;
    (float x, float y) pixel;
    bool isInWindow, hasScrolled;
    // What was pressed last, by the pointer and by a key, and what was turned on or off by either.
    (Component? target, double time) click, stroke, toggle;
    double typed = double.NegativeInfinity;
    // What had the keyboard last, and before it what lay covered by the dialog that it came in. They may go with their scenes.
    readonly List<WeakReference<IFocusable>> path = [];

    internal Input(GameHost inHost) => host = inHost;

    public bool IsPressed { get; private set; }
    /// <summary>Where the pointer is on the logical screen.</summary>
    public Vector2 Position => pointer.Position;
    public IFocusable? Focused { get; private set; }
    /// <summary>
    /// With their last press or key somebody was in a text, which may be gone by now. What opens by itself leaves the keyboard alone then:
    /// a space or an Enter that belongs to the text would answer it unread. What opens with a press or a key was asked for.
    /// </summary>
    public bool IsWriting { get; private set; }
    /// <summary>While it says so, typed text goes nowhere, and keys only to what has the keyboard and lies over all the rest. The Tab key leads there, Escape finds a way out there.</summary>
    public Func<bool>? KeyboardLocked { get; set; }
    /// <summary>Keys that no focused control used.</summary>
    public event Action<InputEvent>? OnKey;
    /// <summary>Something else has the keyboard, or nothing.</summary>
    public event Action? OnFocus;
    /// <summary>Any press, before the object under it hears of it.</summary>
    public event Action<SceneObject?>? OnPress;

    /// <summary>Gets the keyboard as soon as somebody types while no other field has it.</summary>
    public Control? Typist { get; set; }

    Control? Waiting => Focused?.TextArea == null && Typist.IsAlive() && Typist.CanFocus && IsReachable(Typist) ? Typist : null;
    public SkiaSharp.SKRectI? TextInputArea => Focused?.TextArea ?? (Waiting is { } typist ? host.Display.ToPixels(typist.Rect) : null);

    /// <summary>
    /// Whether a press at this point counts. The second half of a double click does only as long as what the first half has pressed
    /// lies there: else it would press what nobody has seen yet. All other places take presses at once.
    /// </summary>
    public bool Takes(Vector2 inPoint) =>
        !IsRecent(click) || Vector2.Distance(inPoint, pointer.PressPosition) > Fingertip || IsAt(pointer.PressPosition, click.target!);

    bool IsRecent((Component? target, double time) inPress) => inPress.target != null && host.Clock.Seconds - inPress.time <= DoubleClick;

    /// <summary>Whether a press that has just come turns this on or off: not when it is the second half of a double click.</summary>
    public bool Turns(Component inThing)
    {
        var isAgain = toggle.target == inThing && IsRecent(toggle);
        toggle = (inThing, host.Clock.Seconds);
        return !isAgain;
    }

    internal void Handle(InputEvent inEvent)
    {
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
            case InputKind.KeyDown: KeyDown(inEvent); break;
            case InputKind.Text when !IsLocked: Type(inEvent.Text ?? ""); break;
            case InputKind.Composition when !IsLocked: Compose(inEvent.Text ?? ""); break;
            // A release outside of the window is never told: the press ends where the pointer was last seen.
            case InputKind.FocusLost: if (IsPressed) Up(pointer.Button); break;
            // A press, too: whoever is asked something answers that, and not the text below it.
            case InputKind.CloseRequested: IsWriting = false; host.AskToClose(); break;
        }
    }

    bool IsLocked => KeyboardLocked?.Invoke() == true;

    Vector2 At(InputEvent inEvent)
    {
        pixel = (inEvent.X, inEvent.Y);
        isInWindow = true;
        return host.Display.FromPixels(inEvent.X, inEvent.Y);
    }

    /// <summary>The window has another size: what is held stays under the finger, which is still where it was.</summary>
    internal void Resized()
    {
        if (pointer.IsDragging) host.Post(new InputEvent(InputKind.PointerMove) { X = pixel.x, Y = pixel.y });
    }

    internal void Scrolled() => hasScrolled = true;

    /// <summary>Once a frame, when all has moved: something else may lie below a pointer that rests.</summary>
    internal void Follow()
    {
        if (hasScrolled && isInWindow && !IsPressed) Hover(host.Display.Hit(pointer.Position)?.Object);
        hasScrolled = false;
    }

    void Guard(Action inCall) => host.Guard(inCall);

    /// <summary>The nearest component upwards from the hit object that is switched on and handles T.</summary>
    static Component? Handler<T>(SceneObject? inFrom) where T : class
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
            if (Vector2.Distance(inPosition, pointer.PressPosition) < DragDistance) return;
            pointer.IsDragging = true;
            if (pressed.IsAlive() && pressed.Object != dragged.Object)
            {
                // Another object takes the drag: the press ends without a click.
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
        IsWriting = false;
        var hit = host.Display.Hit(pointer.Position)?.Object;
        // A press on a key or tool that serves another control leaves the keyboard there.
        var isTool = Handler<IFocusable>(hit) is Control { TakesFocus: false };
        if (!isTool && Focused is Component focused && hit?.IsWithin(focused.Object) != true) Focus(null);
        if (OnPress != null) foreach (var listener in OnPress.GetInvocationList()) host.Guard((Action<SceneObject?>)listener, hit);
        IsPressed = true;
        pointer.Button = inButton;
        pointer.PressPosition = pointer.Position;
        pointer.Pressed = hit;
        pointer.IsDragging = false;
        clicked = Handler<IPointerClick>(hit);
        grip = clicked?.Object.Rect.ToLocal(pointer.Position) ?? default;
        pressed = Handler<IPointerDown>(hit) ?? clicked;
        dragged = inButton == PointerButton.Primary ? Handler<IDragged>(hit) : null;
        Call<IPointerDown>(pressed, static (h, e) => h.OnPointerDown(e));
        if (Handler<IFocusable>(hit) is IFocusable { CanFocus: true } target)
        {
            Focus(target);
            IsWriting = IsInText;
        }
    }

    /// <summary>False on a screen that was closed: its objects stay, but get no keys.</summary>
    static bool IsSeen(Component inControl)
    {
        for (var o = inControl.Object; o != null; o = o.Parent)
            if (o.Get<Canvas>() is { Enabled: false }) return false;
        return inControl.IsActiveAndEnabled;
    }

    bool IsAt(Vector2 inPoint, Component inTarget) => Handler<IPointerClick>(host.Display.Hit(inPoint)?.Object) == inTarget;

    /// <summary>What has slid on below a resting finger was meant all the same.</summary>
    bool HasRested => Vector2.Distance(pointer.Position, pointer.PressPosition) < DragDistance;

    void Up(PointerButton inButton)
    {
        if (!IsPressed || inButton != pointer.Button) return;
        IsPressed = false;
        click = default;
        Call<IPointerUp>(pressed, static (h, e) => h.OnPointerUp(e));
        if (clicked.IsAlive() && (IsAt(pointer.Position, clicked) || HasRested && IsAt(clicked.Object.Rect.ToWorld(grip), clicked)))
        {
            // What was dragged away was not pressed.
            if (!pointer.IsDragging) click = (clicked, host.Clock.Seconds);
            Call<IPointerClick>(clicked, static (h, e) => h.OnPointerClick(e));
        }
        if (pointer.IsDragging)
        {
            // A quick drop must see what it was dropped on.
            host.Triggers.Update();
            Call<IDragged>(dragged, static (h, e) => h.OnDragEnd(e));
        }
        pointer.IsDragging = false;
        pressed = clicked = dragged = null;
        Hover(host.Display.Hit(pointer.Position)?.Object);
    }

    void Scroll(Vector2 inSteps)
    {
        if (Handler<IScrolled>(host.Display.Hit(pointer.Position)?.Object) is IScrolled target) Guard(() => target.OnScroll(inSteps));
    }

    public void Focus(IFocusable? inTarget, bool inByKeyboard = false)
    {
        // What has opened with the keyboard shows that to whoever comes to it with the Tab key.
        if (Focused == inTarget && !(inByKeyboard && IsPassed)) return;
        var before = Focused;
        Focused = inTarget;
        if (inTarget != null) Follow(inTarget);
        if (before is Component old && old.IsAlive()) Guard(before.OnBlur);
        if (inTarget != null && Focused == inTarget) Guard(() => inTarget.OnFocus(inByKeyboard));
        if (OnFocus != null) Guard(OnFocus);
    }

    void Follow(IFocusable inTarget)
    {
        path.RemoveAll(one => !one.TryGetTarget(out var had) || had == inTarget || !((Component)had).IsAlive());
        // Where this can be reached, whatever had the keyboard since is over.
        var here = path.FindIndex(one => one.TryGetTarget(out var had) && CanReach((Component)had));
        if (here >= 0) path.RemoveRange(here, path.Count - here);
        path.Add(new(inTarget));
    }

    // Not within Handle: what these lambdas hold would be made anew for every event there, each move of the pointer included.
    void Compose(string inText) => Guard(() => Focused?.OnComposition(inText));

    void Type(string inText)
    {
        // A space may just have pressed a button.
        if (inText != " ")
        {
            (IsWriting, typed) = (true, host.Clock.Seconds);
            if (Waiting is { } typist) Focus(typist);
        }
        Guard(() => Focused?.OnText(inText));
    }

    void KeyDown(InputEvent inEvent)
    {
        if (IsLocked && !(Focused is Component open && IsReachable(open)))
        {
            if (inEvent.Key == Key.Tab) FocusNext((inEvent.Mods & KeyMods.Shift) != 0);
            else if (inEvent is { Key: Key.Escape, Repeat: false } && Topmost(static b => b.IsWayOut) is { } wayOut) Guard(wayOut.Click);
            return;
        }
        if (Focused is Component gone && !IsSeen(gone)) Focus(null);
        // A button keeps the keyboard below what has opened over it, but can't be pressed there.
        var focused = Focused is Button covered && !IsReachable(covered) || inEvent.Key == Key.Enter && IsPassed && Answer != null ? null : Focused;
        if (inEvent.Key == Key.Tab) typed = double.NegativeInfinity;
        // A button has got the keyboard between two words.
        if (inEvent.Key == Key.Space && focused is Button && host.Clock.Seconds - typed < Flow) return;
        if (inEvent is { Key: Key.Enter or Key.Space, Repeat: false } && focused is Button next && !Strikes(next)) return;
        var wasWriting = IsWriting;
        IsWriting = false;
        IsWriting = Deliver(inEvent, focused) ?? (wasWriting && Focused is not Button);
    }

    /// <summary>Whether a key that has just come presses this: the second half of a double press doesn't press what the first one has uncovered.</summary>
    bool Strikes(Button inButton)
    {
        if (IsRecent(stroke) && !(stroke.target.IsAlive() && IsReachable(stroke.target))) return false;
        stroke = (inButton, host.Clock.Seconds);
        return true;
    }

    bool IsInText => Focused?.TextArea != null;

    /// <returns>Whether the key was meant for a text; nothing when nobody took it.</returns>
    bool? Deliver(InputEvent inEvent, IFocusable? inFocused)
    {
        var used = false;
        if (inFocused != null) Guard(() => used = inFocused.OnKey(inEvent));
        if (used) return IsInText;
        // Backspace, too, goes to the field that waits for somebody to type.
        if (inEvent.Key is Key.Backspace or Key.Delete && Waiting is { } typist)
        {
            Focus(typist);
            Guard(() => typist.OnKey(inEvent));
            return true;
        }
        if (inEvent.Key == Key.Tab)
        {
            FocusNext((inEvent.Mods & KeyMods.Shift) != 0);
            return IsInText;
        }
        if (!inEvent.Repeat && (inEvent.Key switch
        {
            Key.Escape => Topmost(static b => b.IsWayOut),
            // Also from a piece or slider that has no use for it.
            Key.Enter => Answer,
            _ => null
        }) is { } button)
        {
            if (inEvent.Key == Key.Enter && !Strikes(button)) return null;
            Guard(button.Click);
            return false;
        }
        if (OnKey != null) foreach (var listener in OnKey.GetInvocationList()) host.Guard((Action<InputEvent>)listener, inEvent);
        return null;
    }

    /// <summary>What has the keyboard only got it with a tap, and nothing shows it, or it lies covered: who presses Enter means to go on.</summary>
    bool IsPassed => Focused is Control control && ((control.State & ControlState.Focused) == 0 || !IsReachable(control));

    /// <summary>For the Enter key. Whoever is at a tool around a screen inside the screen doesn't mean what is shown there.</summary>
    Button? Answer => Topmost(b => b.TakesEnter && (Focused is not Component at || !IsReachable(at) || host.Display.ScreenOf(b.Object) == host.Display.ScreenOf(at.Object)));

    /// <summary>What was drawn last. Buttons around a screen inside the screen are never above what is open there.</summary>
    Button? Topmost(Func<Button, bool> inWhich)
    {
        var found = host.Display.Listed.Select(static g => g.Object.Get<Button>()).OfType<Button>().Where(b => inWhich(b) && IsReachable(b)).ToList();
        return found.LastOrDefault(b => host.Display.ScreenOf(b.Object).Holder != null) ?? found.LastOrDefault();
    }

    /// <summary>What takes the keyboard at this place. A part that doesn't, such as the loudspeaker on a piece, leaves it to the whole.</summary>
    static IFocusable? StopAt(SceneObject inObject, IFocusable? inLast)
    {
        for (var o = inObject; o != null; o = o.Parent)
            if (Handler<IFocusable>(o) is not IFocusable found) return null;
            else if (found.CanFocus || found == inLast) return found;
            else o = ((Component)found).Object;
        return null;
    }

    static IEnumerable<IFocusable> InOrder(IEnumerable<IFocusable> inStops) =>
        inStops.GroupBy(static stop => GroupOf(stop)?.Order ?? TabGroup.Others).OrderBy(static group => group.Key)
            .SelectMany(static group => GroupOf(group.First()) is { } tabs ? TabGroup.InReadingOrder(group.Cast<Component>(), tabs.FromRight).Cast<IFocusable>() : RecyclingList.InOrder(group));

    static TabGroup? GroupOf(IFocusable inStop) => ((Component)inStop).Object.GetUpwards<TabGroup>();

    /// <summary>
    /// Goes through the controls, group by group and the others in drawing order, leaving out what lies covered below a pop-up. What is only
    /// scrolled away comes into sight; a list that makes just the rows that are seen is scrolled for it on the way. It goes on
    /// from where the keyboard was last: that field may be finished, or that choice made. Once a dialog has closed, that is where it was before.
    /// </summary>
    void FocusNext(bool inBackwards)
    {
        var from = path.Select(static one => one.TryGetTarget(out var had) ? had : null).LastOrDefault(static had => had is Component control && IsSeen(control) && CanvasGroup.AllBlock(control.Object));
        var list = RecyclingList.Around(from);
        if (list != null && CanReach((Component)from!)) list.ShowAround((Component)from!);
        var next = After(from, inBackwards);
        if (RecyclingList.Around(next) is { } entered && entered != list)
        {
            entered.View.VerticalPosition = inBackwards ? 0 : 1;
            next = After(from, inBackwards);
        }
        if (next is not Component found) return;
        foreach (var view in ScrollView.Around(found)) view.Reveal(found.Rect);
        Focus(next, true);
    }

    IFocusable? After(IFocusable? inLast, bool inBackwards)
    {
        var stops = InOrder(host.Display.Listed.Select(g => StopAt(g.Object, inLast)).OfType<IFocusable>().Distinct().Where(f => CanReach((Component)f))).ToList();
        if (inBackwards) stops.Reverse();
        var at = inLast == null ? -1 : stops.IndexOf(inLast);
        return stops.Skip(at + 1).Concat(stops).FirstOrDefault(static stop => stop.CanFocus);
    }

    /// <summary>Also what is only scrolled away, in a list that can be reached itself.</summary>
    bool CanReach(Component inControl)
    {
        if (IsReachable(inControl)) return true;
        var middle = inControl.Rect.ToWorld(inControl.Rect.Center);
        return CanvasGroup.AllBlock(inControl.Object) && ScrollView.Around(inControl).FirstOrDefault(view => !view.Rect.Contains(middle)) is { } window && CanReach(window);
    }

    /// <summary>Nothing covers its middle, and it takes taps.</summary>
    public bool IsReachable(Component inControl) =>
        host.Display.Hit(inControl.Rect.ToWorld(inControl.Rect.Center))?.Object.IsWithin(inControl.Object) == true;
}
