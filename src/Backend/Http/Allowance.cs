using System.Threading.RateLimiting;

namespace Norvel.Backend.Http;

/// <summary>Limits how much one family, or one address without an account, can make a common back-end store: without it, a single user could fill the disk.</summary>
sealed class Allowance : IDisposable
{
    const int BytesPerDay = 50_000_000;
    /// <summary>The cost of a request apart from its length. Requests that only read cost as much, because some of them store a row.</summary>
    const int PerRequest = 500;
    static readonly TimeSpan Period = TimeSpan.FromMinutes(1);

    readonly PartitionedRateLimiter<string> limiter = PartitionedRateLimiter.Create<string, string>(static sender => RateLimitPartition.GetTokenBucketLimiter(sender,
        static _ => new() { TokenLimit = BytesPerDay, TokensPerPeriod = (int)(BytesPerDay / (TimeSpan.FromDays(1) / Period)), ReplenishmentPeriod = Period }));

    public void Take(string inSender, Form inForm)
    {
        Take(inSender, inForm.Uncounted);
        inForm.Uncounted = 0;
    }

    public void Take(string inSender, long inLength)
    {
        using var lease = limiter.AttemptAcquire(inSender, (int)inLength + PerRequest);
        if (!lease.IsAcquired)
            throw new Refused(429) { RetryAfter = lease.TryGetMetadata(MetadataName.RetryAfter, out var wait) ? wait : Period };
    }

    public void Dispose() => limiter.Dispose();
}
