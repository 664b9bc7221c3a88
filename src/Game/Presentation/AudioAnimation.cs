/*
 * Scales a target up and back in an endless tween, and stopping kills the tween and restores scale
 * one.
 */
using System.Numerics;

namespace Norvel.Presentation;

/// <summary>A voice button that pulses while its clip is played.</summary>
public sealed class AudioAnimation : TJBehaviour
{
    public RectTransform? tweenTarget;
    public float tweenDuration = 0.5f;
    public Vector2 tweenValue = new(1.25f);
    public EaseType tweenEase = EaseType.SineEaseOut;

    protected override void OnCreated() => tweenTarget ??= Rect;

    public void PlayAnimateAudioButton()
    {
        // Ends an earlier pulse first, so a repeated call starts from normal size.
        StopAnimationAudioButton();
        tweenTarget?.ScaleTo(tweenValue, tweenDuration).Ease(tweenEase).Loop(-1, true);
    }

    public void StopAnimationAudioButton()
    {
        // The target may already be destroyed or released.
        if (!tweenTarget.IsAlive()) return;
        Host.Tweens.Kill(tweenTarget);
        tweenTarget.Scale = Vector2.One;
    }

    public override void ReleaseReferences() => tweenTarget = null;
}
