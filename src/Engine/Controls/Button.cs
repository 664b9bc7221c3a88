namespace Norvel.Engine;

public class Button : Control, IPointerClick
{
    public event Action? OnClick;

    /// <summary>
    /// For what turns something on and off, opens and closes it: whoever presses everything twice means it once, and the second
    /// half of a double click would take it back.
    /// </summary>
    public event Action? OnToggle;

    /// <summary>The Escape key presses it, as long as nothing covers it.</summary>
    public bool IsWayOut { get; set; }

    /// <summary>The Enter key presses it while nothing has the keyboard, as long as nothing covers it: the one answer to a message.</summary>
    public bool TakesEnter { get; set; }

    public void ClearClicks() => OnClick = OnToggle = null;

    /// <summary>As if it had been tapped.</summary>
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
