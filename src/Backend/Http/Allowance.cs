using System.Threading.RateLimiting;

namespace Norvel.Backend.Http;

/// <summary>
/// Shares a common back-end fairly. Each signed-in user has a queue of open requests, of which two are at work at the same time, so that signed-in
/// users don't wait for each other's requests. All who aren't signed in share the queue of their network address. Each family, or address without an
/// account, can store a limited amount in a day, so that it can't fill the disk.
/// </summary>
sealed class Allowance : IDisposable
{
    const int MostOpen = 1000, MostSockets = 200, MostAtWork = 2, MostTokens = 100_000, BytesPerDay = 50_000_000;
    /// <summary>The cost of a request apart from its length. Requests that only read cost as much, because some of them store a row.</summary>
    const int PerRequest = 500;
    static readonly TimeSpan Period = TimeSpan.FromMinutes(1);

    /// <summary>The users of valid access tokens. They only choose the queue: each request still looks up its token in the database.</summary>
    readonly Dictionary<string, int> users = [];
    /// <summary>The open requests of each queue, oldest first. GET has lists of its own, so that uploads don't end the downloads of a class on a slow line.</summary>
    readonly Dictionary<(string Queue, bool IsGet), List<HttpContext>> open = [];
    readonly PartitionedRateLimiter<string> sockets = Places(MostSockets), work = Places(MostAtWork);
    readonly PartitionedRateLimiter<string> disk = PartitionedRateLimiter.Create<string, string>(static sender => RateLimitPartition.GetTokenBucketLimiter(sender,
        static _ => new() { TokenLimit = BytesPerDay, TokensPerPeriod = (int)(BytesPerDay / (TimeSpan.FromDays(1) / Period)), ReplenishmentPeriod = Period }));

    // Only open requests wait for their turn, so the queue needs no limit of its own.
    static PartitionedRateLimiter<string> Places(int inMost) => PartitionedRateLimiter.Create<string, string>(queue =>
        RateLimitPartition.GetConcurrencyLimiter(queue, _ => new() { PermitLimit = inMost, QueueLimit = int.MaxValue }));

    /// <summary>Stores the user of an access token. Null removes a token that is invalid.</summary>
    public void SetUser(string inToken, int? inUser)
    {
        lock (users)
        {
            if (users.Count >= MostTokens)
                users.Clear();
            if (inUser is { } user)
                users[inToken] = user;
            else
                users.Remove(inToken);
        }
    }

    /// <summary>The queue in which a request waits: that of its user or, without a known access token, that of its network address.</summary>
    public string QueueOf(HttpContext inContext)
    {
        lock (users)
            return users.TryGetValue(Tokens.FromHeader(inContext.Request.Headers.Authorization.ToString()), out var user) ? $"user {user}" : Call.SenderOf(inContext);
    }

    /// <summary>
    /// When a queue has too many open requests, its oldest one ends. If the new one were refused, one computer could keep all others at its network
    /// address from signing in. Sockets stay open for hours, so a new one is refused.
    /// </summary>
    public async Task Pass(HttpContext inContext, RequestDelegate inNext)
    {
        // The caller chooses the value of this header, so only its presence counts.
        if (inContext.Request.Headers.ContainsKey("Upgrade"))
        {
            using var socket = sockets.AttemptAcquire(Call.SenderOf(inContext));
            await (socket.IsAcquired ? inNext(inContext) : Reply.Send(inContext, 503, null));
            return;
        }
        var place = (QueueOf(inContext), HttpMethods.IsGet(inContext.Request.Method));
        lock (open)
        {
            if (!open.TryGetValue(place, out var requests))
                open[place] = requests = [];
            if (requests.Count == MostOpen)
            {
                // After the lock, the connection may already carry another request.
                requests[0].Abort();
                requests.RemoveAt(0);
            }
            requests.Add(inContext);
        }
        try
        {
            await inNext(inContext);
        }
        finally
        {
            lock (open)
                if (open.TryGetValue(place, out var requests) && requests.Remove(inContext) && requests.Count == 0)
                    open.Remove(place);
        }
    }

    /// <summary>Waits until this queue may do another piece of work of this kind. The turn ends when the result is disposed.</summary>
    public async Task<IDisposable> Turn(string inQueue, string inKind, CancellationToken inStop) => await work.AcquireAsync($"{inQueue} {inKind}", 1, inStop);

    /// <summary>Counts a request once, also when its handler runs several times.</summary>
    public void Take(string inSender, Form inForm)
    {
        if (!inForm.IsCounted)
            Take(inSender, inForm.Length);
        inForm.IsCounted = true;
    }

    public void Take(string inSender, long inLength)
    {
        using var lease = disk.AttemptAcquire(inSender, (int)inLength + PerRequest);
        if (!lease.IsAcquired)
            throw new Refused(429) { RetryAfter = lease.TryGetMetadata(MetadataName.RetryAfter, out var wait) ? wait : Period };
    }

    public void Dispose()
    {
        sockets.Dispose();
        work.Dispose();
        disk.Dispose();
    }
}
