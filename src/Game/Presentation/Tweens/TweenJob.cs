using System.Numerics;
using SkiaSharp;

namespace Norvel.Presentation.Tweens;

/// <summary>Animates its own object with the values of its fields, each time <see cref="Play"/> is called.</summary>
public sealed class TweenJob : Component
{
    Func<ITweenJob>? action;
    ITweenJob? job;

    public bool rewind;
    public float duration = 1;
    public EaseType ease;
    public float targetFloat;
    public Vector3 targetVector3;
    public SKColor targetColor;
    /// <summary>Starts when this animation has ended.</summary>
    public TweenJob? nextJob;

    public event Action? onComplete, onPlay, onPause, onResume, onKill;
    public event Action<JobTrackingData>? onUpdate;

    /// <summary>The progress at the last step.</summary>
    public float interpolation { get; private set; }
    public bool CanPlay => action != null;
    public bool IsPlaying => job is { isPlaying: true };

    /// <param name="inTweenName">Scale, Color, Opacity, Position or Rotation. With any other name, the earlier choice stays.</param>
    public void SetupTween(string inTweenName)
    {
        interpolation = 0;
        var pair = () => new Vector2(targetVector3.X, targetVector3.Y);
        action = inTweenName switch
        {
            "Scale" => () => Rect.TweenScale(pair(), duration),
            "Color" => () => Graphic.TweenColor(targetColor, duration),
            "Opacity" => () => Graphic.TweenOpacity(targetFloat, duration),
            "Position" => () => Rect.TweenAnchorPosition(pair(), duration),
            "Rotation" => () => Rect.TweenRotation(pair(), duration),
            _ => action,
        };
    }

    Graphic Graphic => Get<Graphic>() ?? throw new InvalidOperationException($"{Name} has nothing drawn whose colour could change");

    public void Play()
    {
        if (action == null) return;
        var started = job = action();
        started.SetEase(ease)
            .OnUpdate(data => { interpolation = data.normalizedTime; onUpdate?.Invoke(data); })
            .OnComplete(() => { Forget(started); nextJob?.Play(); onComplete?.Invoke(); })
            .OnPlay(() => onPlay?.Invoke())
            .OnPause(() => onPause?.Invoke())
            .OnResume(() => onResume?.Invoke())
            .OnKill(() => { Forget(started); onKill?.Invoke(); })
            .Play(rewind);
    }

    // A job that has ended may already run another animation.
    void Forget(ITweenJob inEnded)
    {
        if (job == inEnded) job = null;
    }

    public void Pause() => job?.Pause();
    public void Resume() => job?.Resume();
    public void Kill() => job?.Kill();
}
