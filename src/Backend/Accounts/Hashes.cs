namespace Norvel.Backend.Accounts;

/// <summary>
/// The password hashes that one request needs. Hashing is slow by design, and the database is locked while a handler runs. So a handler
/// that needs a new hash throws <see cref="Missing"/>, and runs again once the hash was computed outside the lock.
/// </summary>
/// <param name="asker">The asker of the request, for whom new passwords are hashed.</param>
sealed class Hashes(Turns turns, string asker)
{
    readonly Dictionary<(string password, string like), string> known = [];

    /// <summary>Returns the hash of a new password.</summary>
    public string Get(string inPassword) => Get(inPassword, "", asker);

    /// <summary>Returns the hash to compare with that of an account. The account is the asker, so that a user who signs in very often doesn't delay others.</summary>
    public string Get(string inPassword, string inLike, int inAccount) => Get(inPassword, inLike, $"account {inAccount}");

    string Get(string inPassword, string inLike, string inAsker) =>
        known.TryGetValue((inPassword, inLike), out var hash) ? hash : throw new Missing(inPassword, inLike, inAsker);

    public async Task Make(Missing inMissing, CancellationToken inStop) => known[(inMissing.Password, inMissing.Like)] = await turns.Do(inMissing.Asker,
        () => inMissing.Like == "" ? Passwords.Hash(inMissing.Password) : Passwords.Hash(inMissing.Password, inMissing.Like), inStop);

    public sealed class Missing(string password, string like, string asker) : Exception("A password hash has to be made first")
    {
        public string Password => password;
        public string Like => like;
        public string Asker => asker;
    }
}
