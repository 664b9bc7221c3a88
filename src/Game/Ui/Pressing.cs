namespace Norvel.Ui;

public static class Pressing
{
    public const float DoubleClick = Input.DoubleClick;

    /// <summary>Whether what lies in the group can be pressed. Unlike a disabled group it looks the same: for what is on its way in or out.</summary>
    public static void LetPress(this CanvasGroup inGroup, bool inMay)
    {
        inGroup.CancelCall(nameof(LetPressSoon));
        inGroup.BlocksPointer = inMay;
        var input = inGroup.Host.Input;
        if (!inMay && input.Focused is Component focused && focused.Object.IsWithin(inGroup.Object)) input.Focus(null);
    }

    /// <summary>
    /// For what opens under the finger that asked for it: the second half of a double click would close it again, or press
    /// whatever came to lie there.
    /// </summary>
    public static void LetPressSoon(this CanvasGroup inGroup)
    {
        inGroup.LetPress(false);
        inGroup.CallLater(nameof(LetPressSoon), () => inGroup.BlocksPointer = true, DoubleClick);
    }

    /// <summary>The answer to a message has the keyboard and the Enter key, unless somebody is writing: then only the Tab key or a press leads to it.</summary>
    public static void AwaitAnswer(this Button inAnswer, bool inIsShown = false)
    {
        var input = inAnswer.Host.Input;
        inAnswer.TakesEnter = !input.IsWriting;
        if (!input.IsWriting) input.Focus(inAnswer, inIsShown);
    }

    /// <summary>Whoever was interrupted while typing goes on where they were.</summary>
    public static void TakeKeyboardBack(this Control? inField)
    {
        if (inField.IsAlive() && inField is { IsActiveAndEnabled: true, IsInteractable: true } && inField.Host.Input.Focused == null) inField.Focus();
    }
}
