namespace Norvel.Engine;

/// <summary>
/// An animation of one value over time. It starts by itself in the frame after its creation, so settings
/// can be chained to it. It ends without callbacks when its target is destroyed.
/// </summary>
public abstract class Tween
{
    Action? onStart, onCycle, onComplete;
    float delay;
    // A double, because a lamp may pulse for days and a float would lose precision by then.
    double time;
    int times = 1;
    long cycle;
    bool yoyo, begun, isComplete;

    internal GameHost Host = null!;
    internal long MadeInFrame;
    internal bool InSequence;
    /// <summary>Seconds that have passed but haven't moved anything yet; see <see cref="Decoration"/>.</summary>
    internal float Saved;
    internal bool IsDecoration { get; private set; }
    internal float SecondsToStart => begun ? float.PositiveInfinity : (float)Math.Max(0, delay - time);

    /// <summary>The object that is animated; see <see cref="Tweens.Kill"/>.</summary>
    public object? Target { get; internal init; }
    public bool IsRunning { get => field && !Tweens.IsGone(Target); internal set; } = true;
    /// <summary>While this is true, the animation stands still.</summary>
    public bool IsPaused { get; set; }
    /// <summary>Seconds since the delay has ended. After the last step this may be more than the length.</summary>
    public float Passed => (float)(time - delay);
    protected EaseType Curve { get; private set; } = EaseType.QuadEaseOut;
    /// <summary>The length of one cycle in seconds.</summary>
    public float Length { get; set; }
    /// <summary>Seconds from the creation to the end, including the delay; infinite when the tween repeats forever.</summary>
    internal float WholeLength => times < 0 && Length > 0 ? float.PositiveInfinity : delay + Length * Math.Max(times, 1);

    public Tween Ease(EaseType inCurve) { Curve = inCurve; return this; }
    public Tween Delay(float inSeconds) { delay = inSeconds; return this; }
    /// <param name="inTimes">The number of cycles; -1 repeats forever.</param>
    /// <param name="inYoyo">Whether every second cycle runs backwards.</param>
    public Tween Loop(int inTimes = -1, bool inYoyo = false) { times = inTimes; yoyo = inYoyo; return this; }
    public Tween OnStart(Action inCall) { onStart += inCall; return this; }
    /// <summary>Adds a callback for the end of every cycle.</summary>
    public Tween OnCycle(Action inCall) { onCycle += inCall; return this; }
    public Tween OnComplete(Action inCall) { onComplete += inCall; return this; }
    /// <summary>Marks the animation as decoration: without a graphics card it moves only eight times a second.</summary>
    public Tween Decoration() { IsDecoration = true; return this; }

    /// <summary>
    /// Stops the animation where it is or, with <paramref name="inComplete"/>, at its end after
    /// calling its callbacks. An animation that repeats forever always stops where it is.
    /// </summary>
    public void Kill(bool inComplete = false)
    {
        if (!IsRunning) return;
        if (inComplete && float.IsFinite(WholeLength)) Advance(float.MaxValue);
        IsRunning = false;
    }

    public void Advance(float inSeconds)
    {
        time += inSeconds;
        SeekForward(time);
        if (isComplete) IsRunning = false;
    }

    internal void SeekForward(double inTime)
    {
        if (!Seek(inTime) || !IsRunning || isComplete) return;
        isComplete = true;
        IsRunning = InSequence;
        Host.Raise(onComplete);
    }

    /// <summary>
    /// Shows the state at a time since the start, which may be earlier than the present one. Returns true when the animation has ended there.
    /// </summary>
    internal bool Seek(double inTime)
    {
        var passed = inTime - delay;
        if (passed < 0)
        {
            if (begun) Show(0);
            return false;
        }
        if (!begun)
        {
            begun = true;
            Begin();
            Host.Raise(onStart);
        }
        // Without a length, an endless animation would repeat forever within one frame, so it runs only once.
        var last = Length > 0 && times != 0 ? times : 1;
        var cycles = Length > 0 ? passed / Length + 1e-5 : 1;
        var isOver = last > 0 && cycles >= last;
        var whole = isOver ? last : (long)cycles;
        while (cycle < whole && IsRunning)
        {
            Show(IsBackwards(cycle) ? 0 : 1);
            cycle++;
            if (!yoyo && (last < 0 || cycle < last)) Restart();
            Host.Raise(onCycle);
        }
        if (isOver || !IsRunning) return isOver;
        cycle = whole;
        var part = (float)Math.Clamp(passed / Length - whole, 0, 1);
        Show(IsBackwards(whole) ? 1 - part : part);
        return false;
    }

    bool IsBackwards(long inCycle) => yoyo && inCycle % 2 == 1;

    internal void Rewind()
    {
        if (!begun) return;
        cycle = 0;
        isComplete = false;
        Show(0);
        Restart();
    }

    /// <summary>Reads the start value. Runs once, after the delay.</summary>
    protected virtual void Begin() { }
    protected abstract void Show(float inPart);
    /// <summary>Called when the animation starts again from its beginning.</summary>
    protected virtual void Restart() { }
}

/// <summary>Changes one value from what it is at the start to another.</summary>
sealed class ValueTween<T> : Tween
{
    readonly Func<T> read;
    readonly Action<T> write;
    readonly Func<T, T, float, T> mix;
    readonly Func<T, T> goal;
    T from = default!, to = default!;

    public ValueTween(Func<T> inRead, Action<T> inWrite, Func<T, T> inGoal, float inSeconds, Func<T, T, float, T> inMix)
    {
        (read, write, goal, mix) = (inRead, inWrite, inGoal, inMix);
        Length = MathF.Max(inSeconds, 0);
    }

    protected override void Begin()
    {
        from = read();
        to = goal(from);
        // The first steps of a movement may not change the picture yet, and the window must not fall asleep meanwhile.
        Host.StayAwake();
    }

    protected override void Show(float inPart) => write(inPart >= 1 ? to : inPart <= 0 ? from : mix(from, to, Easing.Shape(Curve, inPart)));
}
