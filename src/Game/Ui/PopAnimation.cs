namespace Norvel.Ui;

/// <summary>Lets an object grow and shrink back once. Calls during the animation are ignored, and so are their callbacks.</summary>
public sealed class PopAnimation : Component
{
    Tween? running;

    public EaseType ease = EaseType.SineEaseOut;
    public float duration = 0.17f, animScale = 1.12f;
    public RectTransform? rect;
    public RectTransform RectTransform => rect ??= Rect;

    public void PlayAnimation(Action? inCallback = null)
    {
        if (running is { IsRunning: true }) return;
        running = RectTransform.Pulse(animScale, duration, ease).OnComplete(() => inCallback?.Invoke());
    }
}
