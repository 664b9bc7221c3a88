using System.Threading.RateLimiting;

namespace Norvel.Backend.Http;

/// <summary>
/// Shares a common back-end fairly. Each network address has a number of open requests, of which two are at work at the same time, so that a single user
/// can't let all others wait. Each family, or address without an account, can store a limited amount in a day, so that it can't fill the disk.
/// </summary>
sealed class Allowance : IDisposable
{
    const int MostOpen = 1000, MostSockets = 200, MostAtWork = 2, BytesPerDay = 50_000_000;
    /// <summary>The cost of a request apart from its length. Requests that only read cost as much, because some of them store a row.</summary>
    const int PerRequest = 500;
    static readonly TimeSpan Period = TimeSpan.FromMinutes(1);

    /// <summary>The open requests of each address, oldest first. GET has lists of its own, so that uploads don't end the downloads of a class on a slow line.</summary>
    readonly Dictionary<(string Sender, bool IsGet), List<HttpContext>> open = [];
    readonly PartitionedRateLimiter<string> sockets = Places(MostSockets), work = Places(MostAtWork);
    readonly PartitionedRateLimiter<string> disk = PartitionedRateLimiter.Create<string, string>(static sender => RateLimitPartition.GetTokenBucketLimiter(sender,
        static _ => new() { TokenLimit = BytesPerDay, TokensPerPeriod = (int)(BytesPerDay / (TimeSpan.FromDays(1) / Period)), ReplenishmentPeriod = Period }));

    // Only open requests wait for their turn, so the queue needs no limit of its own.
    static PartitionedRateLimiter<string> Places(int inMost) => PartitionedRateLimiter.Create<string, string>(address =>
        RateLimitPartition.GetConcurrencyLimiter(address, _ => new() { PermitLimit = inMost, QueueLimit = int.MaxValue }));

    /// <summary>
    /// When an address has too many open requests, its oldest one ends, so that one computer can't keep the others of its school out. Sockets stay open
    /// for hours, so a new one is refused instead.
    /// </summary>
    public async Task Pass(HttpContext inContext, RequestDelegate inNext)
    {
        var place = (Sender: Call.SenderOf(inContext), IsGet: HttpMethods.IsGet(inContext.Request.Method));
        // The caller chooses the value of this header, so only its presence counts.
        if (inContext.Request.Headers.ContainsKey("Upgrade"))
        {
            using var socket = sockets.AttemptAcquire(place.Sender);
            await (socket.IsAcquired ? inNext(inContext) : Reply.Send(inContext, 503, null));
            return;
        }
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

    /// <summary>Waits until this network address may do another piece of work of this kind. The turn ends when the result is disposed.</summary>
    public async Task<IDisposable> Turn(string inSender, string inKind, CancellationToken inStop) => await work.AcquireAsync($"{inSender} {inKind}", 1, inStop);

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
