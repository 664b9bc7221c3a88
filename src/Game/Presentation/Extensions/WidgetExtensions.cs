using Norvel.App;
using Norvel.Presentation.Tweens;

namespace Norvel.Presentation.Extensions;

public enum ButtonAnimation { Scale = 0 }

public static class ButtonExtension
{
    sealed class Press { public Tween? Running; }

    public static void PlayAnimation(this Button inButton, ButtonAnimation inAnimation, Action? inCallback = null)
    {
        if (inAnimation == ButtonAnimation.Scale) inButton.Rect.PlayScaleAnimation(inCallback);
    }

    /// <summary>
    /// Shrinks the button and lets it grow back, then calls the callback. In the whole program
    /// only one button does so at a time: if two are tapped at once, only the first one counts.
    /// </summary>
    public static void PlayScaleAnimation(this RectTransform inRect, Action? inCallback = null)
    {
        var press = inRect.Object.Host.Service<Press>();
        if (press.Running is { IsRunning: true }) return;
        var look = Application.Parameters.player.buttons;
        press.Running = inRect.Pulse(look.animScale, look.duration, look.ease).OnComplete(() => inCallback?.Invoke());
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
    /// <summary>Clears the field, so that its placeholder is shown again.</summary>
    public static void Reset(this InputField inField) => inField.Value = "";

    public static void Reset(this InputField inField, string inPlaceholder)
    {
        inField.Reset();
        if (inField.Placeholder != null) inField.Placeholder.Value = inPlaceholder;
    }
}
