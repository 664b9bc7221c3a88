using System.Numerics;

namespace Norvel.Presentation.Tweens;

/// <summary>
/// Runs a tween of the engine, but only after <see cref="Play"/>; reports its steps and can run it back. Each direction is a tween of its own.
/// </summary>
sealed class MotionJob : ITweenJob
{
    Action? onKill, onComplete, onPlay, onPause, onRewind, onResume;
    Action<JobTrackingData>? onUpdate;
    SceneObject target = null!;
    JobProperty property;
    Tween? pass;
    EaseType ease;
    Vector4 start, goal;
    Vector4? wayBack;
    float duration;
    bool isRewind;

    public float normalizedTime { get; set; }
    public bool isBelongsToSequence { get; set; }
    public Type currentType { get; set; } = null!;

    public float jobDuration
    {
        get => duration;
        set
        {
            duration = value;
            if (pass != null) pass.Length = value;
        }
    }

    public bool isPlaying
    {
        get => pass is { IsRunning: true, IsPaused: false };
        set { if (pass != null) pass.IsPaused = !value; }
    }


    public void Initialize(Type inTargetKind) => currentType = inTargetKind;

    public ITweenJob TweenTo(object inTarget, JObType inJob, Vector4 inValue, float inDuration)
    {
        target = inTarget is RectTransform rect ? rect.Object : ((Component)inTarget).Object;
        property = JobProperty.Of(inTarget, currentType, inJob);
        (goal, duration) = (inValue, inDuration);
        return this;
    }

    public ITweenJob Play(bool inRewind = false)
    {
        if (isPlaying) return this;
        isRewind = inRewind;
        StartPass();
        GameHost.Current.Raise(onPlay);
        return this;
    }

    // The start value is read now, not when the job was configured, because the target may have changed since.
    void StartPass()
    {
        Stop();
        start = property.Read();
        // The tween belongs to the object, not to its rectangle. So code that stops
        // the rectangle's tweens doesn't stop this job, whose end others wait for.
        pass = GameHost.Current.Tweens.To(target, () => start, Move, wayBack ?? goal, duration).Ease(ease).OnComplete(EndPass);
        wayBack = null;
    }

    void Move(Vector4 inValue)
    {
        property.Write(inValue);
        var passed = pass!.Passed;
        normalizedTime = duration > 0 ? passed / duration : 1;
        GameHost.Current.Raise(onUpdate, new JobTrackingData(normalizedTime, MathF.Max(0, duration - passed)));
    }

    void EndPass()
    {
        normalizedTime = 1;
        if (!isRewind)
        {
            End(onComplete);
            return;
        }
        isRewind = false;
        var ended = pass;
        GameHost.Current.Raise(onRewind);
        // A listener may have killed this job.
        if (pass != ended) return;
        SetupRewind();
        StartPass();
    }

    public void SetupRewind() => wayBack = start;
    public void Tick(float inDeltaTime) { if (isPlaying) pass!.Advance(inDeltaTime); }

    public void Resume()
    {
        isPlaying = true;
        GameHost.Current.Raise(onResume);
    }

    public void Pause()
    {
        isPlaying = false;
        GameHost.Current.Raise(onPause);
    }

    public void Kill()
    {
        Stop();
        End(onKill);
    }

    internal void Stop()
    {
        pass?.Kill();
        pass = null;
    }

    // The job is returned to the idle ones before its callbacks run, so that a callback can reuse it for the next animation.
    void End(Action? inCallbacks)
    {
        TJSystem.Instance.JobComplete(this);
        GameHost.Current.Raise(inCallbacks);
    }

    public void Reset()
    {
        Stop();
        onKill = onComplete = onPlay = onPause = onRewind = onResume = null;
        onUpdate = null;
        ease = EaseType.Linear;
        wayBack = null;
        isBelongsToSequence = false;
    }

    public void SetDuration(float inDuration) => jobDuration = inDuration;
    public ITweenJob SetEase(EaseType inEase) { ease = inEase; return this; }
    public ITweenJob OnKill(Action inCallback) { onKill += inCallback; return this; }
    public ITweenJob OnRewind(Action inCallback) { onRewind += inCallback; return this; }
    public ITweenJob OnPlay(Action inCallback) { onPlay += inCallback; return this; }
    public ITweenJob OnPause(Action inCallback) { onPause += inCallback; return this; }
    public ITweenJob OnResume(Action inCallback) { onResume += inCallback; return this; }
    public ITweenJob OnUpdate(Action<JobTrackingData> inCallback) { onUpdate += inCallback; return this; }
    public ITweenJob OnComplete(Action inCallback) { onComplete += inCallback; return this; }

    public ITweenJob OnComplete(ITweenJob? inNextJob, bool inRewind)
    {
        if (inNextJob == null) throw new ArgumentNullException(nameof(inNextJob), "next tweenJob must be not null!");
        return OnComplete(() => inNextJob.Play(inRewind));
    }
}
