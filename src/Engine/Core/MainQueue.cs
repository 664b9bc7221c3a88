using System.Collections.Concurrent;

namespace Norvel.Engine;

/// <summary>
/// Passes results of background work (web, files, decoding) to the main thread, which runs the queued actions in and between frames.
/// </summary>
public sealed class MainQueue
{
    readonly ConcurrentQueue<Action> waiting = new();
    int mainThread = Environment.CurrentManagedThreadId;

    /// <summary>Raised on the thread that posts, so that a sleeping window wakes up.</summary>
    public event Action? OnPosted;

    public bool IsMainThread => Environment.CurrentManagedThreadId == mainThread;
    public bool IsEmpty => waiting.IsEmpty;

    public void Post(Action inAction)
    {
        waiting.Enqueue(inAction);
        OnPosted?.Invoke();
    }

    /// <summary>Runs the actions that are queued now. Actions that are posted meanwhile wait for the next call.</summary>
    internal void Drain(Action<Exception> inFailed)
    {
        mainThread = Environment.CurrentManagedThreadId;
        for (var left = waiting.Count; left > 0 && waiting.TryDequeue(out var action); left--)
        {
            try { action(); }
            catch (Exception error) { inFailed(error); }
        }
    }
}
