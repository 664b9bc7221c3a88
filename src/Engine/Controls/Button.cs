namespace Norvel.Engine;

public class Button : Control, IPointerClick
{
    public event Action? OnClick;

    /// <summary>
    /// Raised like <see cref="OnClick"/>, but not by the second half of a double click. For buttons that turn
    /// something on and off, or open and close it: a double click would undo itself.
    /// </summary>
    public event Action? OnToggle;

    /// <summary>The Escape key presses this button while nothing covers it.</summary>
    public bool IsWayOut { get; set; }

    /// <summary>
    /// The Enter key presses this button when nothing covers it, unless the key is used by a control
    /// that shows the keyboard focus. For the button with which most users go on.
    /// </summary>
    public bool TakesEnter { get; set; }

    public void ClearClicks() => OnClick = OnToggle = null;

    /// <summary>Does the same as a tap.</summary>
    public void Click()
    {
        if (!IsInteractable) return;
        OnClick?.Invoke();
        if (OnToggle != null && Host.Input.Turns(this)) OnToggle?.Invoke();
    }

    public virtual void OnPointerClick(PointerEvent inEvent)
    {
        if (inEvent.Button == PointerButton.Primary) Click();
    }

    public override bool OnKey(InputEvent inEvent)
    {
        if (inEvent.Key is not (Key.Enter or Key.Space)) return false;
        if (!inEvent.Repeat) Click();
        return true;
    }
}
