/*
 * Plays a short scale animation on a target whenever a button is clicked. OnStart finds the button
 * and the target and chooses between its own settings and the program's, so fields must be set
 * before it runs. PlayAnimation then uses these values at each click.
 */
using System.Numerics;
using Norvel.App;
using Norvel.Presentation;

namespace Norvel.Ui;

/// <summary>Makes a flat control shrink and grow back when it is pressed.</summary>
public sealed class AnimationButton : TJBehaviour
{
    public enum AnimationType { None = 0, ScaleAnimation = 1 }

    Tween? running;

    public RectTransform? targetRect;
    public Button? targetButton;
    public AnimationType animationType = AnimationType.ScaleAnimation;
    /// <summary>Uses the settings of this component in place of the program's.</summary>
    public bool overrideParameters;
    public float duration = 0.1f;
    public EaseType animationEase = EaseType.Linear;
    public Vector2 animationScale = Vector2.One;

    protected override void OnStart()
    {
        // Targets assigned beforehand are kept; only missing ones are taken from this object.
        targetButton ??= Get<Button>();
        targetRect ??= Rect;
        if (targetButton != null) targetButton.OnClick += PlayAnimation;
        if (overrideParameters || animationType == AnimationType.None) return;
        var settings = Application.Parameters.player.buttons;
        (duration, animationEase, animationScale) = (settings.duration, settings.ease, new Vector2(settings.animScale));
    }

    public void PlayAnimation()
    {
        if (animationType == AnimationType.None || !targetRect.IsAlive()) return;
        // A quick second click may come halfway through. Without the reset to full size, the new
        // animation would start from a shrunken scale and return to that.
        running?.Kill();
        targetRect.Scale = Vector2.One;
        running = targetRect.ScaleTo(animationScale, duration).Ease(animationEase).Loop(2, true);
    }

    public override void ReleaseReferences()
    {
        targetRect = null;
        targetButton = null;
    }
}
