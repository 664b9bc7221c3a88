using Norvel.App;
using Norvel.Presentation.Tweens;

namespace Norvel.Presentation.Extensions;

public enum ButtonAnimation { Scale = 0 }

public static class ButtonExtension
{
    sealed class Press { public RectTransform? Running; }

    public static void PlayAnimation(this Button inButton, ButtonAnimation inAnimation, Action? inCallback = null)
    {
        if (inAnimation == ButtonAnimation.Scale) inButton.Rect.PlayScaleAnimation(inCallback);
    }

    /// <summary>
    /// A short press in and out, then the callback. One at a time in the whole program: who taps two buttons at once gets the first.
    /// </summary>
    public static void PlayScaleAnimation(this RectTransform inRect, Action? inCallback = null)
    {
        var press = inRect.Object.Host.Service<Press>();
        // One whose button went meanwhile never tells its end, and must not hold up the others.
        if (press.Running.IsAlive() && TJSystem.IsRunning(press.Running, JObType.Scale)) return;
        press.Running = inRect;
        var look = Application.Parameters.player.buttons;
        inRect.Pulse(look.animScale, look.duration, look.ease, () =>
        {
            press.Running = null;
            inCallback?.Invoke();
        });
    }
}

public static class GraphicsExtensions
{
    public static T ChangeAlpha<T>(this T inGraphic, float inAlpha) where T : Graphic
    {
        inGraphic.SetAlpha(inAlpha);
        return inGraphic;
    }
}

public static class SceneObjectExtensions
{
    public static Canvas? GetParentCanvas(this SceneObject inObject) => inObject.GetUpwards<Canvas>();
}

public static class InputFieldExtensions
{
    /// <summary>Empties the field, so that its placeholder shows again.</summary>
    public static void Reset(this InputField inField) => inField.Value = "";

    public static void Reset(this InputField inField, string inPlaceholder)
    {
        inField.Reset();
        if (inField.Placeholder != null) inField.Placeholder.Value = inPlaceholder;
    }
}
