namespace Norvel.Server;

/// <summary>Requests about pupils, of which each waits for the answer to the one before about the same pupil: no older state arrives after a newer one.</summary>
public abstract class RequestLine
{
    sealed class Line
    {
        public readonly Queue<Action> Waiting = new();
        public bool IsSending;
    }

    readonly Dictionary<int, Line> lines = [];

    protected static GameHost Host => GameHost.Current;

    public bool IsSending(int inPupil) => lines.TryGetValue(inPupil, out var line) && line.IsSending;

    /// <param name="inMake">Called when it is its turn. Without a request nothing is sent.</param>
    protected void Send(int inPupil, Func<RestRequest?> inMake, Action<string> inSuccess, Action<string> inFailure, bool inSkipLock)
    {
        if (!lines.TryGetValue(inPupil, out var line)) lines[inPupil] = line = new();
        if (line.IsSending)
        {
            var token = DataBaseManager.GetToken();
            line.Waiting.Enqueue(() =>
            {
                if (token == DataBaseManager.GetToken()) Send(inPupil, inMake, inSuccess, inFailure, inSkipLock);
                else inFailure("Who asked for it is signed in no longer");
            });
            return;
        }
        if (inMake() is not { } request) return;
        request.isSilent = line.IsSending = true;
        DataBaseManager.LogRequestBody(request);
        DataBaseManager.SendRequest(request, reply => End(line, inSuccess, reply), error => End(line, inFailure, error), inSkipLock);
    }

    static void End(Line inLine, Action<string> inThen, string inAnswer)
    {
        inLine.IsSending = false;
        Host.Guard(inThen, inAnswer);
        while (!inLine.IsSending && inLine.Waiting.TryDequeue(out var next)) Host.Guard(next);
    }
}
