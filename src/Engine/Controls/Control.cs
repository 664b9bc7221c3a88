namespace Norvel.Engine;

/// <summary>The state that a control shows. Hovered, pressed and focused may be combined; a disabled control shows nothing else.</summary>
[Flags]
public enum ControlState { Normal = 0, Hovered = 1, Pressed = 2, Focused = 4, Disabled = 8 }

/// <summary>
/// The base of everything that users operate. It has behaviour only: code that changes the look listens to
/// <see cref="OnStateChanged"/>. A control that isn't interactable still takes the taps that fall on it.
/// </summary>
public abstract class Control : Component, IPointerDown, IPointerUp, IPointerHover, IFocusable, IGroupListener
{
    bool interactable = true, hovered, pressed, focused, hasFace;
    ControlState shown;

    public event Action<ControlState>? OnStateChanged;

    /// <summary>Whether the control itself may be used. The groups above can disable it, too: see <see cref="IsInteractable"/>.</summary>
    public bool Interactable
    {
        get => interactable;
        set
        {
            interactable = value;
            if (Object != null) RefreshState();
        }
    }

    public bool IsInteractable => interactable && CanvasGroup.AllInteractable(Object);

    /// <summary>
    /// False for controls that serve another one, such as the keys of an on-screen keyboard: pressing them doesn't move the keyboard focus.
    /// </summary>
    public bool TakesFocus { get; set; } = true;
    public bool CanFocus => TakesFocus && IsActiveAndEnabled && IsInteractable;
    public bool HasFocus => Host.Keyboard.Focused == this;

    /// <summary>
    /// The box around which the keyboard focus is drawn. By default it is the control's own box; null for controls that show the focus themselves.
    /// </summary>
    public Box? Face { get => hasFace ? field : Get<Box>(); set => (field, hasFace) = (value, true); }

    public ControlState State
    {
        get
        {
            if (!IsInteractable) return ControlState.Disabled;
            return (hovered ? ControlState.Hovered : 0) | (pressed ? ControlState.Pressed : 0) | (focused ? ControlState.Focused : 0);
        }
    }

    protected void RefreshState()
    {
        var now = State;
        if (now == shown) return;
        shown = now;
        if (now == ControlState.Disabled)
        {
            pressed = false;
            if (HasFocus) Host.Keyboard.Focus(null);
        }
        OnStateChanged?.Invoke(now);
    }

    public void Focus() => Host.Keyboard.Focus(this);

    public virtual void OnPointerDown(PointerEvent inEvent) { pressed = inEvent.Button == PointerButton.Primary; RefreshState(); }
    public virtual void OnPointerUp(PointerEvent inEvent) { pressed = false; RefreshState(); }
    public virtual void OnPointerEnter() { hovered = true; RefreshState(); }
    public virtual void OnPointerExit() { hovered = false; RefreshState(); }
    public void GroupChanged() => RefreshState();

    /// <summary>Most controls show the focus only when the user moved it with the Tab key.</summary>
    protected virtual bool ShowsFocus(bool inByKeyboard) => inByKeyboard;

    public virtual void OnFocus(bool inByKeyboard) { focused = ShowsFocus(inByKeyboard); RefreshState(); }
    public virtual void OnBlur() { focused = false; RefreshState(); }
    public virtual bool OnKey(InputEvent inEvent) => false;
    public virtual void OnText(string inText) { }
    public virtual void OnComposition(string inText) { }
    public virtual SkiaSharp.SKRectI? TextArea => null;

    protected internal override void OnEnabled() => RefreshState();

    protected internal override void OnDisabled()
    {
        if (HasFocus) Host.Keyboard.Focus(null);
        hovered = pressed = false;
        RefreshState();
    }
}
