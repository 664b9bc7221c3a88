using System.Globalization;
using System.Numerics;

namespace Norvel.Engine;

/// <summary>Extension methods for the usual movements of objects on a screen.</summary>
public static class Motions
{
    static Tweens Tweens(this RectTransform inRect) => inRect.Object.Host.Tweens;

    /// <summary>Moves to a position relative to the anchors, like <see cref="RectTransform.AnchoredPosition"/>.</summary>
    public static Tween MoveTo(this RectTransform inRect, Vector2 inPlace, float inSeconds) =>
        inRect.Tweens().To(inRect, () => inRect.AnchoredPosition, value => inRect.AnchoredPosition = value, inPlace, inSeconds);

    public static Tween MoveToX(this RectTransform inRect, float inX, float inSeconds) =>
        inRect.Tweens().To(inRect, () => inRect.AnchoredPosition.X, value => inRect.AnchoredPosition = inRect.AnchoredPosition with { X = value }, inX, inSeconds);

    public static Tween MoveToY(this RectTransform inRect, float inY, float inSeconds) =>
        inRect.Tweens().To(inRect, () => inRect.AnchoredPosition.Y, value => inRect.AnchoredPosition = inRect.AnchoredPosition with { Y = value }, inY, inSeconds);

    public static Tween ScaleTo(this RectTransform inRect, float inScale, float inSeconds) => inRect.ScaleTo(new Vector2(inScale), inSeconds);

    public static Tween ScaleTo(this RectTransform inRect, Vector2 inScale, float inSeconds) =>
        inRect.Tweens().To(inRect, () => inRect.Scale, value => inRect.Scale = value, inScale, inSeconds);

    /// <summary>Lets the rectangle grow or shrink, and then return to its present scale. Each of the two steps takes this many seconds.</summary>
    public static Tween Pulse(this RectTransform inRect, float inScale, float inSeconds, EaseType inEase)
    {
        var scale = inRect.Scale;
        return inRect.Tweens().Sequence(inRect).Append(inRect.ScaleTo(scale * inScale, inSeconds).Ease(inEase)).Append(inRect.ScaleTo(scale, inSeconds).Ease(inEase));
    }

    /// <summary>Rotates to an angle, which is measured counterclockwise. More than 360 degrees are more than one turn.</summary>
    public static Tween TurnTo(this RectTransform inRect, float inDegrees, float inSeconds) =>
        inRect.Tweens().To(inRect, () => inRect.Angle, value => inRect.Angle = value, inDegrees, inSeconds);

    public static Tween TurnBy(this RectTransform inRect, float inDegrees, float inSeconds) =>
        inRect.Tweens().By(inRect, () => inRect.Angle, value => inRect.Angle = value, inDegrees, inSeconds);

    public static Tween FadeTo(this CanvasGroup inGroup, float inAlpha, float inSeconds) =>
        inGroup.Host.Tweens.To(inGroup, () => inGroup.Alpha, value => inGroup.Alpha = value, inAlpha, inSeconds);

    /// <summary>Changes only the opacity, so the colour may change meanwhile.</summary>
    public static Tween FadeTo(this Graphic inGraphic, float inAlpha, float inSeconds) =>
        inGraphic.Host.Tweens.To(inGraphic, () => inGraphic.Color.Alpha / 255f,
            value => inGraphic.Color = inGraphic.Color.WithAlpha((byte)Math.Clamp(MathF.Round(value * 255), 0, 255)), inAlpha, inSeconds);

    /// <summary>Shows a text letter by letter. Diacritics appear together with their letter.</summary>
    public static Tween Spell(this Tweens inTweens, object? inTarget, string inText, float inSeconds, Action<string> inShow)
    {
        var ends = StringInfo.ParseCombiningCharacters(inText);
        return inTweens.To(inTarget, static () => 0, value =>
        {
            var letters = (int)(value + 1e-3f);
            inShow(letters >= ends.Length ? inText : inText[..ends[letters]]);
        }, ends.Length, inSeconds).Ease(EaseType.Linear);
    }
}
