using Norvel.Presentation.Tweens;

namespace Norvel.Ui;

/// <summary>One pop: grows and shrinks back. Further calls meanwhile are ignored, their callbacks too.</summary>
public sealed class PopAnimation : Component
{
    bool inAnimation;

    public EaseType ease = EaseType.SineEaseOut;
    public float duration = 0.17f, animScale = 1.12f;
    public RectTransform? rect;
    public RectTransform RectTransform => rect ??= Rect;

    public void PlayAnimation(Action? inCallback = null)
    {
        // The flag alone would stay when the pop was ended from outside.
        if (inAnimation && TJSystem.IsRunning(RectTransform, JObType.Scale)) return;
        inAnimation = true;
        RectTransform.Pulse(animScale, duration, ease, () =>
        {
            inAnimation = false;
            inCallback?.Invoke();
        });
    }
}
