using Norvel.Engine;

namespace Norvel.Ui;

public static class Pressing
{
    /// <summary>Whether what lies in the group can be pressed. Unlike a disabled group it looks the same: for what is on its way in or out.</summary>
    public static void LetPress(this CanvasGroup inGroup, bool inMay)
    {
        inGroup.BlocksPointer = inMay;
        var input = inGroup.Host.Input;
        if (!inMay && input.Focused is Component focused && focused.Object.IsWithin(inGroup.Object)) input.Focus(null);
    }
}
