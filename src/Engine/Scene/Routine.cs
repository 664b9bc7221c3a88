using System.Collections;

namespace Norvel.Engine;

/// <summary>
/// Something that a routine can wait for. A routine can also yield null to wait for the next
/// frame, and an iterator or another <see cref="Routine"/> to wait until that has ended.
/// </summary>
public abstract class Wait
{
    internal abstract bool IsOver(GameHost inHost);

    public static Wait Seconds(float inSeconds) => new TimeWait(inSeconds);
    public static Wait Until(Func<bool> inCondition) => new ConditionWait(inCondition);
    public static readonly Wait EndOfFrame = new FrameEndWait();

    sealed class TimeWait(float inSeconds) : Wait
    {
        float left = inSeconds;
        internal override bool IsOver(GameHost inHost) => (left -= inHost.Clock.Delta) <= 1e-5f;
    }

    sealed class ConditionWait(Func<bool> inCondition) : Wait
    {
        internal override bool IsOver(GameHost inHost) => inCondition();
    }

    sealed class FrameEndWait : Wait
    {
        internal override bool IsOver(GameHost inHost) => inHost.Routines.AtFrameEnd;
    }
}

/// <summary>A running routine. Stopping it disposes its iterators, the innermost first, so that their clean-up runs.</summary>
public sealed class Routine
{
    readonly Stack<IEnumerator> steps = new();
    readonly GameHost host;
    object? waitingFor;
    bool stepping;

    internal Routine(GameHost inHost, Component inOwner, IEnumerator inSteps, string? inName = null)
    {
        host = inHost;
        Owner = inOwner;
        Name = inName;
        steps.Push(inSteps);
    }

    internal Component Owner { get; }
    internal string? Name { get; }
    internal long StartedInFrame { get; init; }
    public bool IsRunning { get; private set; } = true;
    internal bool WaitsForFrameEnd => waitingFor == Wait.EndOfFrame;

    internal void Step()
    {
        if (!IsRunning || stepping) return;
        // The owner may have started this routine while its scene was being destroyed: an input field, for example, loses the focus then.
        if (Owner.IsDestroyed)
        {
            Stop();
            return;
        }
        if (waitingFor is Wait wait && !wait.IsOver(host)) return;
        if (waitingFor is Routine { IsRunning: true }) return;
        waitingFor = null;
        stepping = true;
        try
        {
            while (IsRunning && steps.Count > 0)
            {
                var top = steps.Peek();
                if (!top.MoveNext())
                {
                    steps.Pop();
                    (top as IDisposable)?.Dispose();
                    continue;
                }
                if (top.Current is IEnumerator nested) { steps.Push(nested); continue; }
                waitingFor = top.Current;
                if (waitingFor is Routine { IsRunning: false }) continue;
                break;
            }
        }
        catch (Exception error)
        {
            host.Log.Exception(error);
            IsRunning = false;
        }
        stepping = false;
        if (steps.Count == 0) IsRunning = false;
        if (!IsRunning) DisposeAll();
    }

    public void Stop()
    {
        if (!IsRunning) return;
        IsRunning = false;
        // An iterator can't be disposed while it runs. In that case Step disposes all of them at its end.
        if (!stepping) DisposeAll();
    }

    void DisposeAll()
    {
        while (steps.TryPop(out var step))
            if (step is IDisposable disposable) host.Guard(static d => d.Dispose(), disposable);
    }
}

/// <summary>All running routines and delayed calls of a host.</summary>
public sealed class Routines
{
    readonly GameHost host;
    readonly List<Routine> running = [];

    internal Routines(GameHost inHost) => host = inHost;

    internal bool AtFrameEnd { get; private set; }
    internal bool Any => running.Count > 0;

    public Routine Start(Component inOwner, IEnumerator inSteps) => Add(new Routine(host, inOwner, inSteps) { StartedInFrame = host.Clock.Frame });

    Routine Add(Routine inRoutine)
    {
        // A late response may start a routine on a component whose scene was destroyed.
        if (inRoutine.Owner.IsDestroyed)
        {
            inRoutine.Stop();
            return inRoutine;
        }
        running.Add(inRoutine);
        inRoutine.Step();
        return inRoutine;
    }

    public Routine CallLater(Component inOwner, string inName, Action inAction, float inDelay, float inRepeat = 0) =>
        Add(new Routine(host, inOwner, Calls(inAction, inDelay, inRepeat), inName) { StartedInFrame = host.Clock.Frame });

    IEnumerator Calls(Action inAction, float inDelay, float inRepeat)
    {
        var due = inDelay;
        var passed = 0f;
        while (true)
        {
            yield return null;
            passed += host.Clock.Delta;
            while (passed >= due - 1e-5f)
            {
                host.Guard(static a => a(), inAction);
                if (inRepeat <= 0) yield break;
                due += inRepeat;
            }
        }
    }

    public void Cancel(Component inOwner, string inName)
    {
        foreach (var routine in running.ToArray())
            if (routine.Owner == inOwner && routine.Name == inName) routine.Stop();
    }

    public void StopAll(Component inOwner)
    {
        if (running.Count == 0) return;
        foreach (var routine in running.ToArray())
            if (routine.Owner == inOwner) routine.Stop();
    }

    internal void StopAll(SceneObject inObject)
    {
        if (running.Count == 0) return;
        foreach (var routine in running.ToArray())
            if (routine.Owner.Object == inObject) routine.Stop();
    }

    internal void Run()
    {
        var count = running.Count;
        for (var i = 0; i < count; i++)
        {
            // A routine that was started in this frame has already made its first step. It continues in the next frame.
            if (running[i].StartedInFrame < host.Clock.Frame && !running[i].WaitsForFrameEnd) running[i].Step();
        }
        running.RemoveAll(static r => !r.IsRunning);
    }

    internal void RunFrameEnd()
    {
        AtFrameEnd = true;
        var count = running.Count;
        for (var i = 0; i < count; i++)
            if (running[i].WaitsForFrameEnd) running[i].Step();
        AtFrameEnd = false;
    }
}
