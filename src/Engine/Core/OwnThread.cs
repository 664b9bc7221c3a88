using System.Collections.Concurrent;

namespace Norvel.Engine;

/// <summary>Does one thing after the other, beside everything else and always on the same thread. Nothing that is done may throw.</summary>
sealed class OwnThread
{
    readonly BlockingCollection<Action> waiting = [];

    public OwnThread(string inName) => new Thread(Work) { Name = inName, IsBackground = true }.Start();

    public void Do(Action inAction) => waiting.Add(inAction);

    void Work()
    {
        foreach (var action in waiting.GetConsumingEnumerable()) action();
    }
}
