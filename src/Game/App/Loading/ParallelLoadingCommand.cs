/*
 * Execute sends one request for each load, and each answer goes first to the callback of its load
 * and then to a shared counter. When the counter reaches the number of loads, OnAllComplete is
 * raised and the command is done. A failed request isn't counted but may be sent again by itself.
 */
using Norvel.Server;

namespace Norvel.App.Loading;

/// <summary>One of several requests that are sent together.</summary>
public sealed record ParallelLoad<T>(string url, Action<GenericResponseFormat<List<T>>>? onCompleteMulti);

/// <summary>Sends several requests at once and is done when all of them were answered.</summary>
public sealed class ParallelLoadingCommand<T>(IReadOnlyList<ParallelLoad<T>> inLoads, AddressableScenesList inTarget, Action? onAllCompleted) : ICommand
{
    int counter;
    bool isDisposed;

    public event Action? OnAllComplete = onAllCompleted;

    public AddressableScenesList Target => inTarget;
    public bool IsDone { get; private set; }

    public void Execute()
    {
        counter = 0;
        foreach (var load in inLoads) Send(load);
        // Without loads no answer would ever arrive to end the command.
        if (inLoads.Count == 0) OnCompleteAllLoads();
    }

    void Send(ParallelLoad<T> inLoad)
    {
        var request = DataBaseManager.CreateGetRequest(inLoad.url);
        request.sort = RequestSort.Ahead;
        request.group = Target;
        request.isWanted = () => !isDisposed;
        DataBaseManager.SendRequestGeneric<List<T>>(request, reply =>
        {
            inLoad.onCompleteMulti?.Invoke(reply);
            OnCompleteLoad(inLoad.url);
        }, (message, _) =>
        {
            GameHost.Current.Log.Error("Loading(Single) Failed ! => " + message);
            // Only this load is repeated: with three loads and one failure, the counter waits at 2
            // until the repeated request is answered. After the end of the session nothing is
            // repeated.
            if (!DataBaseManager.EndsSession(message)) DataBaseManager.DownloadFailed(() => Send(inLoad), () => !isDisposed, Target);
        });
    }

    void OnCompleteLoad(string inLoad)
    {
        if (isDisposed) return;
        GameHost.Current.Log.Info($"//- Completed[{++counter}/{inLoads.Count}]: {inLoad} Parallel sub Command");
        if (counter == inLoads.Count) OnCompleteAllLoads();
    }

    void OnCompleteAllLoads()
    {
        GameHost.Current.Log.Info("//- All Parallels Completed");
        // Listeners run before IsDone is set, so they still see the command as unfinished.
        OnAllComplete?.Invoke();
        IsDone = true;
    }

    public void Dispose()
    {
        isDisposed = true;
        OnAllComplete = null;
    }
}
