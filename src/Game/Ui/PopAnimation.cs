using Norvel.Presentation.Tweens;

namespace Norvel.Ui;

/// <summary>Lets an object grow and shrink back once. Calls during the animation are ignored, and so are their callbacks.</summary>
public sealed class PopAnimation : Component
{
    bool inAnimation;

    public EaseType ease = EaseType.SineEaseOut;
    public float duration = 0.17f, animScale = 1.12f;
    public RectTransform? rect;
    public RectTransform RectTransform => rect ??= Rect;

    public void PlayAnimation(Action? inCallback = null)
    {
        // The flag alone isn't enough: it stays set if other code has ended the animation.
        if (inAnimation && TJSystem.IsRunning(RectTransform, JObType.Scale)) return;
        inAnimation = true;
        RectTransform.Pulse(animScale, duration, ease, () =>
        {
            inAnimation = false;
            inCallback?.Invoke();
        });
    }
}
