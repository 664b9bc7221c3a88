/*
 * Keeps the latest requests in memory, numbered in the order in which their handling ends. Pass
 * wraps the handling and adds an entry even if it throws; After returns the entries beyond a
 * number that the caller has seen. Both lock the queue, because requests run in parallel.
 */
using System.Diagnostics;

namespace Norvel.Backend.Dev;

sealed class LoggedRequest
{
    public int n;
    public string method = "", path = "", query = "", form = "";
    public int status;
    public int ms;
}

/// <summary>The latest requests, so that tests can check what a device has sent. Secrets are masked.</summary>
sealed class RequestLog
{
    const int Most = 5000;
    static readonly string[] Secrets = ["password", "token", "code", "accessCode"];

    readonly Queue<LoggedRequest> requests = [];
    /// <summary>
    /// Goes on counting when old entries are dropped: after 5001 requests, the queue holds 2 to
    /// 5001.
    /// </summary>
    int count;

    public List<LoggedRequest> After(int inNumber)
    {
        lock (requests)
            return [.. requests.Where(request => request.n > inNumber)];
    }

    public async Task Pass(HttpContext inContext, RequestDelegate inNext)
    {
        var start = Stopwatch.GetTimestamp();
        try
        {
            await inNext(inContext);
        }
        finally
        {
            lock (requests)
            {
                // The entry is built after the handling, when the status is set and a Form may be
                // among the features. An aborted request gets status 0.
                requests.Enqueue(new()
                {
                    n = ++count, method = inContext.Request.Method, path = inContext.Request.Path.Value ?? "",
                    query = Masked(new Form(inContext.Request.QueryString.Value ?? "")), form = Masked(inContext.Features.Get<Form>()),
                    status = inContext.RequestAborted.IsCancellationRequested ? 0 : inContext.Response.StatusCode,
                    ms = (int)Stopwatch.GetElapsedTime(start).TotalMilliseconds,
                });
                if (requests.Count > Most)
                    requests.Dequeue();
            }
        }
    }

    static string Masked(Form? inForm) =>
        inForm is null ? "" : string.Join("&", inForm.Pairs.Select(pair => $"{pair.Key}={(Secrets.Contains(pair.Key) ? "***" : pair.Value)}"));
}
