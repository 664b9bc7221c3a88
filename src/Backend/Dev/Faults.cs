namespace Norvel.Backend.Dev;

/// <summary>A fault to inject into matching requests.</summary>
sealed class Fault
{
    public string method = "", path = "**";
    public int skip;
    /// <summary>The number of requests that get this fault; -1 for all.</summary>
    public int times = 1;
    public int delayMs;
    /// <summary>
    /// What happens after the delay. "pass": the request is handled. "status": it is refused with the status. "cut": the connection is closed. "lose": the
    /// request is handled, but gets no response. "half": only half of the response is sent. "page": a web page is sent, as by a network that requires a
    /// sign-in. "late": the response is sent, but the request was handled before the delay.
    /// </summary>
    public string @do = "pass";
    public int status = 503;
    /// <summary>Deletes all other faults in the same step, so that no request gets through without a fault.</summary>
    public bool isOnly;

    public bool Fits(string inMethod, string inPath) =>
        (method == "" || method.Equals(inMethod, StringComparison.OrdinalIgnoreCase)) && Fits(path.Trim('/').Split('/'), inPath.Trim('/').Split('/'));

    static bool Fits(ReadOnlySpan<string> inPattern, ReadOnlySpan<string> inPath) =>
        inPattern is ["**", ..] || (inPattern.IsEmpty && inPath.IsEmpty)
        || (!inPattern.IsEmpty && !inPath.IsEmpty && (inPattern[0] == "*" || inPattern[0] == inPath[0]) && Fits(inPattern[1..], inPath[1..]));
}

/// <summary>Simulates a bad network for tests.</summary>
sealed class Faults
{
    readonly List<Fault> faults = [];
    TaskCompletionSource cleared = new();

    /// <summary>The faults that are still to be injected.</summary>
    public List<Fault> Left
    {
        get
        {
            lock (faults)
                return faults.FindAll(fault => fault.times != 0);
        }
    }

    public void Add(Fault inFault)
    {
        if (inFault.isOnly)
            Replace(inFault);
        else
            lock (faults)
                faults.Add(inFault);
    }

    public void Clear() => Replace();

    /// <summary>Replaces all faults. Requests that an old one is delaying continue at once.</summary>
    void Replace(params Fault[] inFaults)
    {
        TaskCompletionSource old;
        lock (faults)
        {
            faults.Clear();
            faults.AddRange(inFaults);
            (old, cleared) = (cleared, new());
        }
        old.SetResult();
    }

    public async Task Pass(HttpContext inContext, RequestDelegate inNext)
    {
        if (Take(inContext.Request, out var end) is not { } fault)
        {
            await inNext(inContext);
            return;
        }
        var answer = fault.@do == "late" ? await Capture(inContext, inNext) : [];
        await Task.WhenAny(Task.Delay(fault.delayMs, inContext.RequestAborted), end);
        inContext.RequestAborted.ThrowIfCancellationRequested();
        switch (fault.@do)
        {
            case "late":
                await inContext.Response.Body.WriteAsync(answer);
                break;
            case "status":
                await Reply.Send(inContext, fault.status, null);
                break;
            case "cut":
                inContext.Abort();
                break;
            case "lose":
                await Capture(inContext, inNext);
                inContext.Abort();
                break;
            case "half":
                var body = await Capture(inContext, inNext);
                inContext.Response.ContentLength = body.Length;
                // The server closes the connection by itself when fewer bytes follow than announced.
                await inContext.Response.Body.WriteAsync(body.AsMemory(0, body.Length / 2));
                break;
            case "page":
                await Reply.Send(inContext, 200, new Page("<html><body>Welcome! Please sign in.</body></html>"));
                break;
            default:
                await inNext(inContext);
                break;
        }
    }

    /// <param name="outEnd">Completes when the current faults are cleared or replaced.</param>
    Fault? Take(HttpRequest inRequest, out Task outEnd)
    {
        lock (faults)
        {
            outEnd = cleared.Task;
            var fault = faults.Find(fault => fault.times != 0 && fault.Fits(inRequest.Method, inRequest.Path.Value ?? ""));
            if (fault is null || fault.skip-- > 0)
                return null;
            fault.skip = 0;
            if (fault.times > 0)
                fault.times--;
            return fault;
        }
    }

    /// <summary>Handles the request, but returns its response instead of sending it.</summary>
    static async Task<byte[]> Capture(HttpContext inContext, RequestDelegate inNext)
    {
        var wire = inContext.Response.Body;
        using var held = new MemoryStream();
        inContext.Response.Body = held;
        try
        {
            await inNext(inContext);
        }
        finally
        {
            inContext.Response.Body = wire;
        }
        return held.ToArray();
    }
}
