/*
 * Moves one property of a target from its present value to a goal, a step per Tick. TweenTo stores
 * target, goal and duration, Play reads the start, and each Tick eases the four numbers separately
 * and writes them through the derived class. At the end the job either runs back once or
 * completes. Completing, killing and losing the target all stop the job and pass it to
 * TJSystem.JobComplete, after which it may serve another animation, so Reset and TweenTo have to
 * clear what the last one left.
 */
using System.Numerics;

namespace Norvel.Presentation.Tweens;

/// <summary>Time, ease, way back and callbacks of every job. A kind of job adds how its target is read and written.</summary>
public abstract class TweenJobBase : ITweenJob
{
    Action? onKill, onComplete, onPlay, onPause, onRewind, onResume;
    Action<JobTrackingData>? onUpdate;
    Easing.Function? selectedEase;
    /// <summary>
    /// The configured goal is value; change is the distance from start to the goal of the current
    /// pass.
    /// </summary>
    Vector4 start, change, value;
    /// <summary>
    /// Replaces value as the goal for one pass only; StartPass clears it.
    /// </summary>
    Vector4? wayBack;
    float currentTime;
    /// <summary>
    /// Raised by Reset, so that Tick can notice that a listener caused the job to be reused.
    /// </summary>
    int uses;
    bool isRewind;

    public float normalizedTime { get; set; }
    public float jobDuration { get; set; }
    public bool isPlaying { get; set; }
    public bool isBelongsToSequence { get; set; }
    public Type currentType { get; set; } = null!;

    internal JObType CurrentJobType { get; private set; }
    internal long PlayedInFrame { get; private set; }
    /// <summary>What is animated; none when the job got something that its kind can't animate.</summary>
    internal abstract object? Target { get; }
    /// <summary>
    /// False when there is no target at all; StartPass throws in that case.
    /// </summary>
    internal bool IsTargetGone => Target is IMortal { IsDestroyed: true };
    internal SceneObject? TargetObject => Target is RectTransform rect ? rect.Object : (Target as Component)?.Object;

    protected abstract void Bind(object? inTarget);
    protected abstract bool Serves(JObType inJob);
    protected abstract Vector4 Read(JObType inJob);
    protected abstract void Write(JObType inJob, Vector4 inValue);

    public void Initialize(Type inTargetKind) => currentType = inTargetKind;

    public ITweenJob TweenTo(object? inTarget, JObType inJob, Vector4 inValue, float inDuration)
    {
        CurrentJobType = inJob;
        Bind(inTarget);
        // Keeps an ease that was already chosen. After Reset there is none, and Interpolate needs
        // one.
        selectedEase ??= Easing.Linear;
        value = inValue;
        wayBack = null;
        jobDuration = inDuration;
        // This only logs and the job is still returned; Play checks again and refuses to start.
        if (!Serves(inJob)) ThrowInvalidJobType();
        return this;
    }

    public ITweenJob Play(bool inRewind = false)
    {
        if (isPlaying) return this;
        if (!Serves(CurrentJobType))
        {
            ThrowInvalidJobType();
            return this;
        }
        // Play always begins at zero, even for a paused job, because Pause clears isPlaying. Use
        // Resume to go on from where it stopped.
        currentTime = 0;
        isRewind = inRewind;
        // Comes before isPlaying is set, so that a job without a target throws here and isn't left
        // running.
        StartPass();
        isPlaying = true;
        PlayedInFrame = GameHost.Current.Clock.Frame;
        GameHost.Current.StayAwake();
        Raise(onPlay);
        return this;
    }

    // The start is read now, not when the job was configured: much may have happened to the target since.
    void StartPass()
    {
        if (Target == null) throw new InvalidOperationException($"A {CurrentJobType} animation has no {currentType.Name} to animate");
        start = Read(CurrentJobType);
        // From 2 to 10 the change is 8. On the way back the start is 10, wayBack is 2 and the
        // change is -8.
        change = (wayBack ?? value) - start;
        wayBack = null;
    }

    public void SetupRewind() => wayBack = start;

    public void Tick(float inDeltaTime)
    {
        if (!isPlaying) return;
        if (IsTargetGone)
        {
            CompleteWithoutTarget();
            return;
        }
        var time = currentTime + inDeltaTime;
        normalizedTime = jobDuration > 0 ? time / jobDuration : 1;
        // Only currentTime is capped, so the value can't run past the end. With 0.4 of 0.5 seconds
        // done, a step of 0.2 gives a normalizedTime of 1.2 but a currentTime of 0.5.
        currentTime = MathF.Min(time, jobDuration);
        Write(CurrentJobType, new Vector4(Interpolate(start.X, change.X), Interpolate(start.Y, change.Y), Interpolate(start.Z, change.Z), Interpolate(start.W, change.W)));
        var use = uses;
        if (onUpdate != null)
            foreach (var call in Delegate.EnumerateInvocationList(onUpdate)) GameHost.Current.Guard(call, new JobTrackingData(normalizedTime, jobDuration - currentTime));
        // A listener that killed this job may have got it back for another animation.
        if (normalizedTime < 1 || use != uses) return;

        normalizedTime = 1;
        if (isRewind)
        {
            Raise(onRewind);
            // Must come before StartPass, which overwrites start. The way back takes the full
            // duration again, and the time left over from this step is dropped.
            SetupRewind();
            currentTime = normalizedTime = 0;
            isRewind = false;
            StartPass();
        }
        else Complete();
    }

    float Interpolate(float inFrom, float inChange) => selectedEase!(currentTime, inFrom, inChange, jobDuration);

    void Complete()
    {
        // Cleared before the callbacks, so that one of them can call Play on this job again.
        isPlaying = false;
        currentTime = 0;
        End(onComplete);
    }

    /// <summary>Takes a running job to its end at once, the way back included, with all callbacks.</summary>
    internal void Finish()
    {
        // A step of the whole duration covers whatever is left. With a way back, the first Tick
        // ends the forward pass and clears isRewind, and the second ends the way back.
        if (isPlaying && isRewind) Tick(jobDuration);
        if (isPlaying) Tick(jobDuration);
    }

    public void Resume()
    {
        isPlaying = true;
        Raise(onResume);
    }

    public void Pause()
    {
        isPlaying = false;
        Raise(onPause);
    }

    public void Kill()
    {
        currentTime = 0;
        isPlaying = false;
        End(onKill);
    }

    public void Reset()
    {
        // The goal, duration and wayBack stay as they are until TweenTo sets them.
        uses++;
        RemoveEventListeners();
        selectedEase = null;
        isPlaying = isBelongsToSequence = false;
        currentTime = 0;
    }

    void RemoveEventListeners()
    {
        onKill = onComplete = onPlay = onPause = onRewind = onResume = null;
        onUpdate = null;
    }

    public void SetDuration(float inDuration) => jobDuration = inDuration;
    public ITweenJob SetEase(EaseType inEase) { selectedEase = Easing.GetEase(inEase); return this; }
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
        // Added to the other listeners, so the next job starts in its turn among them.
        return OnComplete(() => inNextJob.Play(inRewind));
    }

    // Back to the pool first: a callback that starts the next animation may get this very job for it.
    void End(Action? inCallbacks)
    {
        // The caller has already read the listeners into inCallbacks, so they are still raised if
        // the job is reset meanwhile.
        TJSystem.JobComplete(this);
        Raise(inCallbacks);
    }

    /// <summary>One listener that fails doesn't keep the others from hearing.</summary>
    internal static void Raise(Action? inCallbacks)
    {
        if (inCallbacks == null) return;
        // Delegates are immutable, so a callback that clears this job's listeners doesn't cut the
        // round short.
        foreach (var call in Delegate.EnumerateInvocationList(inCallbacks)) GameHost.Current.Guard(call);
    }

    /// <summary>Back to the pool without a word to the caller, whose screen is gone too.</summary>
    internal void Drop()
    {
        // Nothing is raised here, and with the listeners gone a later Kill by a caller that kept
        // the job stays silent too.
        RemoveEventListeners();
        isPlaying = false;
        currentTime = 0;
        TJSystem.JobComplete(this);
    }

    void CompleteWithoutTarget()
    {
        // Tick comes here before it writes, so a destroyed target isn't touched.
        Drop();
        DebugLines.Write(currentType.Name + " Job Target Can't be Null");
    }

    void ThrowInvalidJobType()
    {
        currentTime = 0;
        isPlaying = false;
        GameHost.Current.Log.Error($"Invalid Enum Argument: currentJobType: {(int)CurrentJobType}, typeof: {typeof(JObType).FullName}");
    }
}
