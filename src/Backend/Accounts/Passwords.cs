using System.Security.Cryptography;
using System.Text;

namespace Norvel.Backend.Accounts;

/// <summary>
/// Salted password hashes, and the count of wrong tries: five within 15 minutes lock the account for 15 minutes. On a common back-end, this
/// holds for strangers only: a device that the account knows has a count of its own (<see cref="Devices"/>).
/// </summary>
static class Passwords
{
    const int Rounds = 100_000, MostWrong = 5, LongestName = 200;
    static readonly TimeSpan Window = TimeSpan.FromMinutes(15);
    // The hash that is checked for unknown accounts, so that their response takes as long as for known ones.
    static readonly Lazy<string> Nobody = new(() => Hash(""));

    public static string Hash(string inPassword) => Hash(inPassword, Rounds, RandomNumberGenerator.GetBytes(16));

    /// <summary>Hashes the password with the salt of another hash, so that the two can be compared.</summary>
    public static string Hash(string inPassword, string inLike)
    {
        var parts = inLike.Split('.');
        return Hash(inPassword, int.Parse(parts[0], CultureInfo.InvariantCulture), Convert.FromBase64String(parts[1]));
    }

    static string Hash(string inPassword, int inRounds, byte[] inSalt) => string.Create(CultureInfo.InvariantCulture,
        $"{inRounds}.{Convert.ToBase64String(inSalt)}.{Convert.ToBase64String(Rfc2898DeriveBytes.Pbkdf2(inPassword, inSalt, inRounds, HashAlgorithmName.SHA256, 32))}");

    /// <summary>The name under which wrong passwords of a parent are counted, and what strangers ask about the phone.</summary>
    public static string AccountOf(string inFullPhone) => "phone " + inFullPhone;

    /// <summary>Finds the parent with this phone and password, or refuses.</summary>
    public static User SignInParent(Call inCall, Phone inPhone, string inPassword, int inWrongStatus = 401) =>
        SignIn(inCall, AccountOf(inPhone.Full), Phones.Owner(inCall.Db, inPhone), inPassword, inWrongStatus);

    public static User SignInStaff(Call inCall, string inName, string inPassword) =>
        SignIn(inCall, "staff " + inName, inCall.Db.First<User>("SELECT * FROM users WHERE role = 3 AND username = @inName", new { inName }), inPassword, 401);

    /// <summary>Refuses unless this is the signed-in parent's password.</summary>
    public static void Require(Call inCall, string inPassword, int inWrongStatus = 401) =>
        SignIn(inCall, AccountOf(inCall.User.fullPhone), inCall.User, inPassword, inWrongStatus);

    /// <summary>
    /// Sets the first or a new password of a parent who has proved to own the phone, and who may sign in at once. All other devices become strangers to
    /// the account: their users may know the previous password.
    /// </summary>
    public static void Set(Call inCall, User inParent, string inPassword)
    {
        inCall.Db.Execute("UPDATE users SET password = @hash WHERE id = @id; DELETE FROM knownDevices WHERE userId = @id",
            new { inParent.id, hash = inCall.Hashes.Get(inPassword) });
        Unlock(inCall, AccountOf(inParent.fullPhone), inParent.id);
    }

    /// <summary>Deletes the wrong tries of strangers, takes back the caller's questions about the account, and remembers the calling device.</summary>
    static void Unlock(Call inCall, string inAccount, int inUser)
    {
        inCall.Db.Execute("DELETE FROM attempts WHERE account = @inAccount", new { inAccount });
        inCall.Site.Strangers?.TakeBack(inCall, inAccount);
        Devices.Remember(inCall, inUser);
    }

    static User SignIn(Call inCall, string inAccount, User? inUser, string inPassword, int inWrongStatus)
    {
        // No account has such a name, and the names of all wrong tries are stored.
        if (inAccount.Length > LongestName)
            throw new Refused(inWrongStatus);
        var (user, strangers) = (inUser?.id ?? 0, inCall.Site.Strangers);
        var isKnown = Devices.IsKnown(inCall, user);
        if (!isKnown)
        {
            strangers?.Demand(inCall);
            DemandOpen(inCall, inAccount);
        }
        if (IsRight(inCall, user, inPassword))
        {
            Unlock(inCall, inAccount, user);
            return inUser!;
        }
        strangers?.Note(inCall, inAccount);
        if (isKnown)
            Devices.CountWrong(inCall, user, MostWrong);
        else
            // The 15 minutes begin with the first wrong try, and begin again with the one that locks the account.
            inCall.Db.Execute("""
                INSERT INTO attempts (account, wrong, since) VALUES (@inAccount, 1, @Now)
                ON CONFLICT DO UPDATE SET wrong = wrong + 1, since = iif(wrong + 1 >= @MostWrong, excluded.since, since)
                """, new { inAccount, inCall.Now, MostWrong });
        throw new Refused(inWrongStatus) { Keep = true };
    }

    /// <summary>Refuses the request while the account is locked.</summary>
    static void DemandOpen(Call inCall, string inAccount)
    {
        var (oldest, latest) = (inCall.Time - Window, inCall.Time + Window);
        // An attempt in the future was stored while the clock was wrong.
        inCall.Db.Execute("DELETE FROM attempts WHERE since <= @oldest OR since > @latest", new { oldest = Clock.Text(oldest), latest = Clock.Text(latest) });
        if (inCall.Db.First<string>("SELECT since FROM attempts WHERE account = @inAccount AND wrong >= @MostWrong", new { inAccount, MostWrong }) is { } since)
            throw new Refused(429) { RetryAfter = Clock.Time(since) - oldest };
    }

    static bool IsRight(Call inCall, int inUser, string inPassword)
    {
        var stored = inCall.Db.First<string>("SELECT password FROM users WHERE id = @inUser", new { inUser });
        var wanted = string.IsNullOrEmpty(stored) ? Nobody.Value : stored;
        return CryptographicOperations.FixedTimeEquals(Encoding.ASCII.GetBytes(inCall.Hashes.Get(inPassword, wanted, inUser)), Encoding.ASCII.GetBytes(wanted)) && stored is not null;
    }
}
