namespace Norvel.Server;

/// <summary>Requests of which each waits for the answer to the one before: no older state arrives after a newer one.</summary>
public abstract class RequestLine
{
    readonly Queue<Action> waiting = new();

    protected static GameHost Host => GameHost.Current;

    public bool IsSending { get; private set; }

    /// <param name="inMake">Called when it is its turn. Without a request nothing is sent.</param>
    protected void Send(Func<RestRequest?> inMake, Action<string> inSuccess, Action<string> inFailure, bool inSkipLock)
    {
        if (IsSending)
        {
            var token = DataBaseManager.GetToken();
            waiting.Enqueue(() =>
            {
                if (token == DataBaseManager.GetToken()) Send(inMake, inSuccess, inFailure, inSkipLock);
                else inFailure("Who asked for it is signed in no longer");
            });
            return;
        }
        if (inMake() is not { } request) return;
        request.isSilent = IsSending = true;
        DataBaseManager.LogRequestBody(request);
        DataBaseManager.SendRequest(request, reply => End(inSuccess, reply), error => End(inFailure, error), inSkipLock);
    }

    void End(Action<string> inThen, string inAnswer)
    {
        IsSending = false;
        Host.Guard(inThen, inAnswer);
        while (!IsSending && waiting.TryDequeue(out var next)) Host.Guard(next);
    }
}
