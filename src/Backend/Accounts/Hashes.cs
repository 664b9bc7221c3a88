namespace Norvel.Backend.Accounts;

/// <summary>
/// The password hashes that one request needs. Hashing is slow by design, and while a handler works nobody else gets at the
/// database. So a handler that asks for a hash for the first time breaks off, and runs again once it is there.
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
