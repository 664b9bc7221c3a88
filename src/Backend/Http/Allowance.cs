using System.Threading.RateLimiting;

namespace Norvel.Backend.Http;

/// <summary>
/// Limits what one user or network address can take of a common back-end: open requests, sockets, and what is stored in a day. It also finds out who asks,
/// for the <see cref="Turns"/> at the database.
/// </summary>
sealed class Allowance : IDisposable
{
    const int MostOpen = 1000, MostSockets = 200, MostLearned = 100_000, BytesPerDay = 50_000_000;
    /// <summary>The cost of a request apart from its length.</summary>
    const int PerRequest = 500;
    static readonly TimeSpan Period = TimeSpan.FromMinutes(1);

    /// <summary>
    /// The askers of valid access tokens, and of devices by the hash of their number. Finding the asker must not wait for the database. They give no rights: each
    /// request still looks up its token in the database.
    /// </summary>
    readonly Dictionary<string, string> askers = [];
    /// <summary>The open requests of each asker, oldest first.</summary>
    readonly Dictionary<string, List<OpenRequest>> open = [];
    readonly PartitionedRateLimiter<string> sockets = PartitionedRateLimiter.Create<string, string>(static sender =>
        RateLimitPartition.GetConcurrencyLimiter(sender, static _ => new() { PermitLimit = MostSockets }));
    readonly PartitionedRateLimiter<string> disk = PartitionedRateLimiter.Create<string, string>(static sender => RateLimitPartition.GetTokenBucketLimiter(sender,
        static _ => new() { TokenLimit = BytesPerDay, TokensPerPeriod = (int)(BytesPerDay / (TimeSpan.FromDays(1) / Period)), ReplenishmentPeriod = Period }));

    /// <summary>Stores the user of an access token. Null removes a token that is invalid.</summary>
    public void SetUser(string inToken, int? inUser) => Learn(inToken, inUser is { } user ? $"user {user}" : null);

    /// <summary>
    /// Stores the last user who signed in on a device. The devices of one user share an asker, because the user can invent their numbers. It isn't the asker of
    /// the signed-in user: a pupil could copy the number of a school's computer, and delay that family everywhere.
    /// </summary>
    public void SetDevice(string inHash, int inUser) => Learn(inHash, $"devices of user {inUser}");

    void Learn(string inKey, string? inAsker)
    {
        lock (askers)
        {
            if (askers.Count >= MostLearned)
                askers.Clear();
            if (inAsker is null)
                askers.Remove(inKey);
            else
                askers[inKey] = inAsker;
        }
    }

    /// <summary>The user of the access token in the header or in the address. Otherwise the devices of the last user who signed in on this one, or the network address.</summary>
    public string AskerOf(HttpContext inContext) =>
        Find(Tokens.FromHeader(inContext.Request.Headers.Authorization.ToString())) ?? Find(inContext.Request.Query["token"].ToString())
        ?? Find(Tokens.Hash(Devices.NumberOf(inContext))) ?? Call.SenderOf(inContext);

    /// <summary>The asker of a valid access token, or of the hash of a known device's number.</summary>
    public string? Find(string inKey)
    {
        lock (askers)
            return askers.GetValueOrDefault(inKey);
    }

    /// <summary>
    /// When an asker has too many open requests, the oldest one ends. If the new one were refused, one computer could keep all others at its network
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
        var (asker, request, oldest) = (AskerOf(inContext), new OpenRequest(inContext), default(OpenRequest));
        lock (open)
        {
            if (!open.TryGetValue(asker, out var requests))
                open[asker] = requests = [];
            if (requests.Count == MostOpen)
            {
                oldest = requests[0];
                requests.RemoveAt(0);
            }
            requests.Add(request);
        }
        oldest?.Abort();
        try
        {
            await inNext(inContext);
        }
        finally
        {
            lock (open)
                if (open.TryGetValue(asker, out var requests) && requests.Remove(request) && requests.Count == 0)
                    open.Remove(asker);
            request.End();
        }
    }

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
        disk.Dispose();
    }

    /// <summary>Closing a connection takes about a millisecond, so it has a lock of its own: no other request waits for it.</summary>
    sealed class OpenRequest(HttpContext context)
    {
        readonly Lock gate = new();
        bool hasEnded;

        /// <summary>Closes the connection, unless the request has ended: then the connection may already carry another one.</summary>
        public void Abort()
        {
            lock (gate)
                if (!hasEnded)
                    context.Abort();
        }

        public void End()
        {
            lock (gate)
                hasEnded = true;
        }
    }
}
