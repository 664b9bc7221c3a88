/*
 * Counts against the host's clock in a routine that StartTimer starts; the end, or StopTimer on
 * request, raises OnTimerFinished.
 */
using System.Collections;

namespace Norvel.App;

/// <summary>A countdown that calls back once. It runs on a component and stops with it.</summary>
public sealed class Timer(float inThreshold, Action inCallback)
{
    Routine? timerRoutine;

    public event Action? OnTimerFinished = inCallback;
    public bool IsRunning { get; private set; }
    public float RemainingTime { get; private set; }

    public void StartTimer(Component inHost)
    {
        if (IsRunning) return;
        timerRoutine = inHost.StartRoutine(Count(inHost.Host.Clock));
    }

    IEnumerator Count(Clock inClock)
    {
        IsRunning = true;
        var end = inClock.Seconds + inThreshold;
        while (inClock.Seconds < end)
        {
            RemainingTime = (float)(end - inClock.Seconds);
            yield return null;
        }
        // Waits once more, so even a threshold of 0, which skips the loop, does not call back at
        // once.
        yield return null;
        // Cleared before the event, so that a callback may start the timer again.
        IsRunning = false;
        OnTimerFinished?.Invoke();
    }

    public void StopTimer(bool invokeEvent)
    {
        if (!IsRunning) return;
        timerRoutine?.Stop();
        IsRunning = false;
        if (invokeEvent) OnTimerFinished?.Invoke();
        // Lets go of the callbacks: started again after this, the timer calls only those added
        // since.
        OnTimerFinished = null;
    }
}
