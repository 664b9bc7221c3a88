using Norvel.Engine;

namespace Norvel.Tests;

/// <summary>The main thread of a test. It waits for background work as a sleeping window does, and stores the log.</summary>
sealed class MainThread
{
    /// <summary>How long tests wait for background work. It is enough on a busy computer, too.</summary>
    public static readonly TimeSpan Patience = TimeSpan.FromSeconds(60);

    readonly SemaphoreSlim posted = new(0);

    public MainThread()
    {
        Queue.OnPosted += () => posted.Release();
        Log = new Log(Queue);
        Log.OnEntry += inEntry => Lines.Add(inEntry.Text);
    }

    public MainQueue Queue { get; } = new();
    public Log Log { get; }
    public List<string> Lines { get; } = [];

    public void RunUntil(Func<bool> inIsDone)
    {
        while (!inIsDone())
        {
            Assert.True(posted.Wait(Patience), "nothing arrived on the main thread");
            Drain();
        }
    }

    public T Result<T>(Task<T> inTask)
    {
        Assert.True(Task.WaitAny([inTask], Patience) == 0, "the task did not end");
        Drain();
        return inTask.GetAwaiter().GetResult();
    }

    public void Drain() => Queue.Drain(inError => Lines.Add("unhandled: " + inError.Message));
}

/// <summary>A temporary folder for one test.</summary>
sealed class TestFolder : IDisposable
{
    public string Path { get; } = Directory.CreateTempSubdirectory("engine-tests-").FullName;
    public string this[string inName] => System.IO.Path.Combine(Path, inName);
    public void Dispose() => Directory.Delete(Path, recursive: true);
}
