namespace Norvel.Server;

/// <summary>Requests of which each waits for the answer to the one before: no older state arrives after a newer one.</summary>
public abstract class RequestLine
{
    readonly Queue<Action> waiting = new();
    bool isSending;

    protected static GameHost Host => GameHost.Current;

    /// <param name="inMake">Called when it is its turn. Without a request nothing is sent.</param>
    protected void Send(Func<RestRequest?> inMake, Action<string> inSuccess, Action<string> inFailure, bool inSkipLock)
    {
        if (isSending)
        {
            waiting.Enqueue(() => Send(inMake, inSuccess, inFailure, inSkipLock));
            return;
        }
        if (inMake() is not { } request) return;
        request.isSilent = isSending = true;
        DataBaseManager.LogRequestBody(request);
        DataBaseManager.SendRequest(request, reply => End(inSuccess, reply), error => End(inFailure, error), inSkipLock);
    }

    void End(Action<string> inThen, string inAnswer)
    {
        isSending = false;
        Host.Guard(inThen, inAnswer);
        while (!isSending && waiting.TryDequeue(out var next)) Host.Guard(next);
    }
}
