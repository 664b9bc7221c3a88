namespace Norvel.Backend.Accounts;

/// <summary>
/// The password hashes that one request needs. Hashing is slow by design, and the database is locked while a handler runs. So a handler
/// that needs a new hash throws <see cref="Missing"/>, and runs again once the hash was computed outside the lock.
/// </summary>
sealed class Hashes(SemaphoreSlim places)
{
    readonly Dictionary<(string password, string like), string> known = [];

    /// <param name="inLike">The hash to compare with, or "" for a new password.</param>
    public string Get(string inPassword, string inLike) =>
        known.TryGetValue((inPassword, inLike), out var hash) ? hash : throw new Missing(inPassword, inLike);

    public async Task Make(Missing inMissing)
    {
        await places.WaitAsync();
        try
        {
            var (password, like) = (inMissing.Password, inMissing.Like);
            known[(password, like)] = await Task.Run(() => like == "" ? Passwords.Hash(password) : Passwords.Hash(password, like));
        }
        finally
        {
            places.Release();
        }
    }

    public sealed class Missing(string password, string like) : Exception("A password hash has to be made first")
    {
        public string Password => password;
        public string Like => like;
    }
}
