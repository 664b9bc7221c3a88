using System.Buffers.Text;
using System.Security.Cryptography;
using System.Text;

namespace Norvel.Backend.Accounts;

/// <summary>Access tokens, valid for 90 days after their last use unless the server keeps sign-ins, and one-time tokens that sign a device in.</summary>
static class Tokens
{
    static readonly TimeSpan Lifetime = TimeSpan.FromDays(90), OneTimeLifetime = TimeSpan.FromMinutes(10), ProofLifetime = TimeSpan.FromMinutes(10);

    public static Token Issue(Call inCall, User inUser)
    {
        if (inUser.role == Role.Parent)
            inCall.Site.Allowance?.Take($"sign-ins of {inUser.id}", 0);
        var token = Create(inCall.Db, inCall.Now, inUser.id, inOneTime: false);
        inCall.Site.Allowance?.SetUser(token, inUser.id);
        return new() { token = token };
    }

    public static string IssueOneTime(Db inDb, string inNow, int inUser) => Create(inDb, inNow, inUser, inOneTime: true);

    static string Create(Db inDb, string inNow, int inUser, bool inOneTime)
    {
        var token = Base64Url.EncodeToString(RandomNumberGenerator.GetBytes(32));
        inDb.Execute("INSERT INTO tokens (hash, userId, oneTime, usedAt) VALUES (@hash, @inUser, @inOneTime, @inNow)",
            new { hash = Hash(token), inUser, inOneTime, inNow });
        return token;
    }

    /// <summary>The account of a valid access token; null for any other token.</summary>
    public static User? Owner(Site inSite, Db inDb, string inToken)
    {
        if (inToken == "")
            return null;
        var owner = Find(inSite, inDb, inToken);
        inSite.Allowance?.SetUser(inToken, owner?.id);
        return owner;
    }

    static User? Find(Site inSite, Db inDb, string inToken)
    {
        var (hash, now) = (Hash(inToken), inSite.Clock.Now);
        var usedAt = inDb.First<string>("SELECT usedAt FROM tokens WHERE hash = @hash AND NOT oneTime", new { hash });
        if (usedAt is null || (!inSite.KeepsSignIns && !Clock.Holds(usedAt, Lifetime, now)))
            return null;
        // Storing every use would turn each read request into a write.
        if (!Clock.Holds(usedAt, TimeSpan.FromHours(1), now))
            inDb.Execute("UPDATE tokens SET usedAt = @now WHERE hash = @hash", new { hash, now = Clock.Text(now) });
        return inDb.First<User>("SELECT users.* FROM users JOIN tokens ON userId = users.id WHERE hash = @hash", new { hash });
    }

    /// <summary>Returns the account of a one-time token, which is void afterwards.</summary>
    public static User RedeemOneTime(Call inCall, string inToken)
    {
        var (oldest, latest) = (Clock.Text(inCall.Time - OneTimeLifetime), Clock.Text(inCall.Time + OneTimeLifetime));
        var owner = inCall.Db.First<int>("DELETE FROM tokens WHERE hash = @hash AND oneTime AND usedAt BETWEEN @oldest AND @latest RETURNING userId",
            new { hash = Hash(inToken), oldest, latest });
        return inCall.Db.First<User>("SELECT * FROM users WHERE id = @owner", new { owner }) ?? throw new Refused(401);
    }

    public static void Revoke(Call inCall) =>
        inCall.Db.Execute("DELETE FROM tokens WHERE hash = @hash", new { hash = HashOf(inCall) });

    /// <summary>Signs the account out on all devices except the one that sent this request.</summary>
    public static void RevokeOthers(Call inCall, int inUser) =>
        inCall.Db.Execute("DELETE FROM tokens WHERE userId = @inUser AND hash <> @hash", new { inUser, hash = HashOf(inCall) });

    /// <summary>Stores when a code for the account was typed on its only sign-in. An empty time takes this back from all its sign-ins.</summary>
    public static void SetProven(Call inCall, int inUser, string inTime) =>
        inCall.Db.Execute("UPDATE tokens SET provenAt = @inTime WHERE userId = @inUser", new { inUser, inTime });

    /// <summary>
    /// Refuses what can't be undone with 403, unless a code for the account was typed on the calling sign-in within the last ten minutes: classmates may have
    /// seen the password, also a new one. If codes appear on the screen, they prove nothing, and no request is refused.
    /// </summary>
    public static void DemandProven(Call inCall)
    {
        var provenAt = inCall.Db.First<string>("SELECT provenAt FROM tokens WHERE hash = @hash", new { hash = HashOf(inCall) });
        if (!inCall.Site.ShowsCodes && (string.IsNullOrEmpty(provenAt) || !Clock.Holds(provenAt, ProofLifetime, inCall.Time)))
            throw new Refused(403);
    }

    /// <summary>The pupil who last entered the game on the calling device; 0 for none.</summary>
    public static int CurrentPupil(Call inCall) =>
        inCall.Db.First<int>("SELECT currentPupil FROM tokens WHERE hash = @hash", new { hash = HashOf(inCall) });

    public static void SetCurrentPupil(Call inCall, int inPupil) =>
        inCall.Db.Execute("UPDATE tokens SET currentPupil = @inPupil, usedAt = @Now WHERE hash = @hash",
            new { inPupil, inCall.Now, hash = HashOf(inCall) });

    public static string FromHeader(string inHeader)
    {
        var parts = inHeader.Split(' ', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
        return parts is [var type, var token] && type.Equals("Bearer", StringComparison.OrdinalIgnoreCase) ? token : "";
    }

    /// <summary>Identifies the calling device among the parent's devices.</summary>
    public static string HashOf(Call inCall) => Hash(inCall.Token);

    public static string Hash(string inToken) => Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(inToken)));
}
