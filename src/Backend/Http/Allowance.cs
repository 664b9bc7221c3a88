using System.Threading.RateLimiting;

namespace Norvel.Backend.Http;

/// <summary>
/// Shares a common back-end fairly. Each network address has a number of open requests, of which two are at work at the same time, so that a single user
/// can't let all others wait. Each family, or address without an account, can store a limited amount in a day, so that it can't fill the disk.
/// </summary>
sealed class Allowance : IDisposable
{
    const int MostOpen = 200, MostAtWork = 2, BytesPerDay = 50_000_000;
    /// <summary>The cost of a request apart from its length. Requests that only read cost as much, because some of them store a row.</summary>
    const int PerRequest = 500;
    static readonly TimeSpan Period = TimeSpan.FromMinutes(1);

    readonly PartitionedRateLimiter<string> open = Places(MostOpen), work = Places(MostAtWork);
    readonly PartitionedRateLimiter<string> disk = PartitionedRateLimiter.Create<string, string>(static sender => RateLimitPartition.GetTokenBucketLimiter(sender,
        static _ => new() { TokenLimit = BytesPerDay, TokensPerPeriod = (int)(BytesPerDay / (TimeSpan.FromDays(1) / Period)), ReplenishmentPeriod = Period }));

    // Only open requests wait for their turn, so the queue needs no limit of its own.
    static PartitionedRateLimiter<string> Places(int inMost) => PartitionedRateLimiter.Create<string, string>(address =>
        RateLimitPartition.GetConcurrencyLimiter(address, _ => new() { PermitLimit = inMost, QueueLimit = int.MaxValue }));

    /// <summary>Refuses the request when its address has too many others open. Sockets stay open for hours, so they have places of their own.</summary>
    public async Task Pass(HttpContext inContext, RequestDelegate inNext)
    {
        // The caller chooses the value of this header, so only its presence counts.
        using var place = open.AttemptAcquire(Call.SenderOf(inContext) + (inContext.Request.Headers.ContainsKey("Upgrade") ? " sockets" : ""));
        if (place.IsAcquired)
            await inNext(inContext);
        else
            await Reply.Send(inContext, 503, null);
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
        open.Dispose();
        work.Dispose();
        disk.Dispose();
    }
}
