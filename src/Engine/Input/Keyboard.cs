namespace Norvel.Engine;

/// <summary>The control that has the focus, and the keys and texts that it gets.</summary>
public sealed class Keyboard
{
    /// <summary>The maximum time between two letters while a user is typing, in seconds.</summary>
    const float Flow = 1;

    readonly GameHost host;
    // The button that was last pressed by key, and when.
    (Component? target, double time) stroke;
    double typed = double.NegativeInfinity;
    // The controls that had the focus when a dialog covered them, then the control that had it last. Any of them may have been destroyed with its scene.
    readonly List<WeakReference<IFocusable>> path = [];

    internal Keyboard(GameHost inHost) => host = inHost;

    public IFocusable? Focused { get; private set; }
    /// <summary>
    /// True when the user's last press or key went to a text field, which may be closed by now. A dialog that opens by itself then doesn't take the
    /// focus: a space or an Enter meant for the field would answer the dialog unread. A dialog that the user has opened may take the focus.
    /// </summary>
    public bool IsWriting { get; private set; }
    /// <summary>
    /// While this returns true, typed text is ignored, and keys go only to a focused control that nothing covers. The Tab
    /// key moves to such a control, and the Escape key presses the button that leaves the screen.
    /// </summary>
    public Func<bool>? Locked { get; set; }
    /// <summary>Raised for keys that no control used.</summary>
    public event Action<InputEvent>? OnKey;
    /// <summary>Raised when another control has got the focus, or none has it any more.</summary>
    public event Action? OnFocus;

    /// <summary>Gets the focus as soon as the user types while no other field has it.</summary>
    public Control? Typist { get; set; }

    Control? Waiting => Focused?.TextArea == null && Typist.IsAlive() && Typist.CanFocus && IsReachable(Typist) ? Typist : null;
    public SkiaSharp.SKRectI? TextInputArea => Focused?.TextArea ?? (Waiting is { } typist ? host.Display.ToPixels(typist.Rect) : null);

    bool IsLocked => Locked?.Invoke() == true;

    void Guard(Action inCall) => host.Guard(inCall);

    /// <summary>False on a screen that was closed: its objects still exist, but must not get keys.</summary>
    static bool IsSeen(Component inControl)
    {
        for (var o = inControl.Object; o != null; o = o.Parent)
            if (o.Get<Canvas>() is { Enabled: false }) return false;
        return inControl.IsActiveAndEnabled;
    }

    /// <summary>Takes the focus from a control when the user presses something else.</summary>
    internal void LeaveFor(SceneObject? inPressed)
    {
        IsWriting = false;
        // Pressing an on-screen key or a tool that serves another control leaves the focus there.
        var isTool = Input.Handler<IFocusable>(inPressed) is Control { TakesFocus: false };
        if (!isTool && Focused is Component focused && inPressed?.IsWithin(focused.Object) != true) Focus(null);
    }

    internal void FocusPressed(SceneObject? inPressed)
    {
        if (Input.Handler<IFocusable>(inPressed) is not IFocusable { CanFocus: true } target) return;
        Focus(target);
        IsWriting = IsInText;
    }

    internal void EndWriting() => IsWriting = false;

    /// <summary>Takes the focus away. The Tab key then begins at the first control of the screen.</summary>
    public void ForgetFocus()
    {
        Focus(null);
        path.Clear();
    }

    public void Focus(IFocusable? inTarget, bool inByKeyboard = false)
    {
        // Focusing the same control again changes nothing, unless the Tab key was used: a focus that was invisible so far is then shown.
        if (Focused == inTarget && !(inByKeyboard && IsPassed)) return;
        var before = Focused;
        Focused = inTarget;
        if (inTarget != null) AddToPath(inTarget);
        if (before is Component old && old.IsAlive()) Guard(before.OnBlur);
        if (inTarget != null && Focused == inTarget) Guard(() => inTarget.OnFocus(inByKeyboard));
        if (OnFocus != null) Guard(OnFocus);
    }

    void AddToPath(IFocusable inTarget)
    {
        path.RemoveAll(one => !one.TryGetTarget(out var had) || had == inTarget || !((Component)had).IsAlive());
        // If an earlier control can be reached again, the dialogs that covered it were closed. The new control replaces its entry and all later ones.
        var here = path.FindIndex(one => one.TryGetTarget(out var had) && CanReach((Component)had));
        if (here >= 0) path.RemoveRange(here, path.Count - here);
        path.Add(new(inTarget));
    }

    internal void Compose(string inText)
    {
        if (!IsLocked) Guard(() => Focused?.OnComposition(inText));
    }

    internal void Type(string inText)
    {
        if (IsLocked) return;
        // A space doesn't count as writing, because it may come from the key that has just pressed a button.
        if (inText != " ")
        {
            (IsWriting, typed) = (true, host.Clock.Seconds);
            if (Waiting is { } typist) Focus(typist);
        }
        Guard(() => Focused?.OnText(inText));
    }

    internal void KeyDown(InputEvent inEvent)
    {
        if (IsLocked && !(Focused is Component open && IsReachable(open)))
        {
            if (inEvent.Key == Key.Tab) FocusNext((inEvent.Mods & KeyMods.Shift) != 0);
            else if (inEvent is { Key: Key.Escape, Repeat: false } && Topmost(static b => b.IsWayOut) is { } wayOut) Guard(wayOut.Click);
            return;
        }
        if (Focused is Component gone && !IsSeen(gone)) Focus(null);
        // A button keeps the focus when a dialog covers it, but keys must not press it then.
        var focused = Focused is Button covered && !IsReachable(covered) || inEvent.Key == Key.Enter && IsPassed && Answer != null ? null : Focused;
        if (inEvent.Key == Key.Tab) typed = double.NegativeInfinity;
        // The button got the focus while the user was typing, so the space belongs to the text.
        if (inEvent.Key == Key.Space && focused is Button && host.Clock.Seconds - typed < Flow) return;
        if (inEvent is { Key: Key.Enter or Key.Space, Repeat: false } && focused is Button next && !Strikes(next)) return;
        var wasWriting = IsWriting;
        IsWriting = false;
        IsWriting = Deliver(inEvent, focused) ?? (wasWriting && Focused is not Button);
    }

    /// <summary>
    /// Returns whether a key press may press this button. When the first half of a double press has opened or
    /// closed a dialog, the second half may not: the user hasn't seen this button yet.
    /// </summary>
    bool Strikes(Button inButton)
    {
        if (host.Input.IsRecent(stroke) && !(stroke.target.IsAlive() && IsReachable(stroke.target))) return false;
        stroke = (inButton, host.Clock.Seconds);
        return true;
    }

    bool IsInText => Focused?.TextArea != null;

    /// <returns>Whether the key was meant for a text; null when no control used it.</returns>
    bool? Deliver(InputEvent inEvent, IFocusable? inFocused)
    {
        var used = false;
        if (inFocused != null) Guard(() => used = inFocused.OnKey(inEvent));
        if (used) return IsInText;
        // Like letters, Backspace and Delete go to the field that waits for the user to type.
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
            // Sliders and some pieces don't use the Enter key. It then presses the answer button, although they have the focus.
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

    /// <summary>
    /// True when the focused control got the focus by a tap and doesn't show it, or when it is
    /// covered. The Enter key then presses <see cref="Answer"/> instead.
    /// </summary>
    bool IsPassed => Focused is Control control && ((control.State & ControlState.Focused) == 0 || !IsReachable(control));

    /// <summary>
    /// The button that the Enter key presses. While a control has the focus, only
    /// buttons on its own screen count (see <see cref="Canvas.IsScreen"/>).
    /// </summary>
    Button? Answer => Topmost(b => b.TakesEnter && (Focused is not Component at || !IsReachable(at) || host.Display.ScreenOf(b.Object) == host.Display.ScreenOf(at.Object)));

    /// <summary>Returns the matching button that was drawn last. Buttons on a screen inside the screen come before those around it.</summary>
    Button? Topmost(Func<Button, bool> inWhich)
    {
        var found = host.Display.Listed.Select(static g => g.Object.Get<Button>()).OfType<Button>().Where(b => inWhich(b) && IsReachable(b)).ToList();
        return found.LastOrDefault(b => host.Display.ScreenOf(b.Object).Holder != null) ?? found.LastOrDefault();
    }

    /// <summary>Returns the nearest control that can take the focus, from this object upwards: for the loudspeaker on a piece, that is the piece.</summary>
    /// <param name="inLast">Returned even if it can't take the focus any more, because the Tab key continues from it.</param>
    static IFocusable? StopAt(SceneObject inObject, IFocusable? inLast)
    {
        for (var o = inObject; o != null; o = o.Parent)
            if (Input.Handler<IFocusable>(o) is not IFocusable found) return null;
            else if (found.CanFocus || found == inLast) return found;
            else o = ((Component)found).Object;
        return null;
    }

    static IEnumerable<IFocusable> InOrder(IEnumerable<IFocusable> inStops) =>
        inStops.GroupBy(static stop => GroupOf(stop)?.Order ?? TabGroup.Others).OrderBy(static group => group.Key)
            .SelectMany(static group => GroupOf(group.First()) is { } tabs ? TabGroup.InReadingOrder(group.Cast<Component>(), tabs.FromRight).Cast<IFocusable>() : RecyclingList.InOrder(group));

    static TabGroup? GroupOf(IFocusable inStop) => ((Component)inStop).Object.GetUpwards<TabGroup>();

    /// <summary>
    /// Moves the focus to the next control: in the order of the tab groups, outside of them in drawing order, and never to one that a
    /// pop-up covers. Controls that are only scrolled out of sight are scrolled into view; a list that creates only its visible rows is
    /// scrolled on the way. The order continues from the last focused control, even if that one can't take the focus any more. After a
    /// dialog was closed, it continues from the control that had the focus before.
    /// </summary>
    void FocusNext(bool inBackwards)
    {
        var from = path.Select(static one => one.TryGetTarget(out var had) ? had : null)
            .LastOrDefault(static had => had is Component control && IsSeen(control) && CanvasGroup.AllBlock(control.Object));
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

    /// <summary>True also for controls that are only scrolled out of sight, in a list that can be reached itself.</summary>
    bool CanReach(Component inControl)
    {
        if (IsReachable(inControl)) return true;
        var middle = inControl.Rect.ToWorld(inControl.Rect.Center);
        return CanvasGroup.AllBlock(inControl.Object) && ScrollView.Around(inControl).FirstOrDefault(view => !view.Rect.Contains(middle)) is { } window && CanReach(window);
    }

    /// <summary>True when nothing covers the control's middle, and it takes taps.</summary>
    public bool IsReachable(Component inControl) =>
        host.Display.Hit(inControl.Rect.ToWorld(inControl.Rect.Center))?.Object.IsWithin(inControl.Object) == true;
}
