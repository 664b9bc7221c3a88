namespace Norvel.Ui;

public static class Pressing
{
    public const float DoubleClick = Input.DoubleClick;

    /// <summary>
    /// Sets whether the contents of the group can be pressed, but doesn't make them look disabled. If they can't be pressed, they lose the keyboard focus.
    /// </summary>
    public static void LetPress(this CanvasGroup inGroup, bool inMay)
    {
        inGroup.CancelCall(nameof(LetPressSoon));
        inGroup.BlocksPointer = inMay;
        var keyboard = inGroup.Host.Keyboard;
        if (!inMay && keyboard.Focused is Component focused && focused.Object.IsWithin(inGroup.Object)) keyboard.Focus(null);
    }

    /// <summary>
    /// Lets the group be pressed once the time for a double click has passed. Otherwise the second click
    /// would close what the first one has opened, or press a button that has appeared under the pointer.
    /// </summary>
    public static void LetPressSoon(this CanvasGroup inGroup)
    {
        inGroup.LetPress(false);
        inGroup.CallLater(nameof(LetPressSoon), () => inGroup.BlocksPointer = true, DoubleClick);
    }

    /// <summary>
    /// Gives the keyboard focus and the Enter key to the button that answers a
    /// message. If the user is typing, only the Tab key or a press reaches it.
    /// </summary>
    public static void AwaitAnswer(this Button inAnswer, bool inIsShown = false)
    {
        var keyboard = inAnswer.Host.Keyboard;
        inAnswer.TakesEnter = !keyboard.IsWriting;
        if (!keyboard.IsWriting) keyboard.Focus(inAnswer, inIsShown);
    }

    /// <summary>Gives the focus back to a field whose user was interrupted while typing.</summary>
    public static void TakeKeyboardBack(this Control? inField)
    {
        if (inField.IsAlive() && inField is { IsActiveAndEnabled: true, IsInteractable: true } && inField.Host.Keyboard.Focused == null) inField.Focus();
    }
}
