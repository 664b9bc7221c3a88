using System.Collections.Concurrent;

namespace Norvel.Engine;

/// <summary>Runs actions one after the other on a background thread of its own. The actions must not throw.</summary>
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
