using System.Security.Cryptography;
using System.Text;

namespace Norvel.Backend.Accounts;

/// <summary>
/// Salted password hashes, and the count of wrong tries: five within 15 minutes lock the account for 15 minutes. On a common back-end, they don't
/// lock the devices on which the account has signed in before.
/// </summary>
static class Passwords
{
    const int Rounds = 100_000, MostWrong = 5, LongestName = 200;
    /// <summary>Stands between an account and a device whose wrong tries are counted separately.</summary>
    const string At = " at ";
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

    /// <summary>Finds the parent with this phone and password, or refuses.</summary>
    public static User SignInParent(Call inCall, Phone inPhone, string inPassword, int inWrongStatus = 401) =>
        SignIn(inCall, "phone " + inPhone.Full, Phones.Owner(inCall.Db, inPhone), inPassword, inWrongStatus);

    public static User SignInStaff(Call inCall, string inName, string inPassword) =>
        SignIn(inCall, "staff " + inName, inCall.Db.First<User>("SELECT * FROM users WHERE role = 3 AND username = @inName", new { inName }), inPassword, 401);

    /// <summary>Refuses unless this is the signed-in parent's password.</summary>
    public static void Require(Call inCall, string inPassword, int inWrongStatus = 401)
    {
        var counted = "phone " + inCall.User.fullPhone + (inCall.Site.IsShared ? At + Tokens.Device(inCall) : "");
        if (!Check(inCall, counted, inCall.User.id, inPassword))
            throw new Refused(inWrongStatus) { Keep = true };
    }

    /// <summary>Sets a new password. The calling device may then sign in with it, even while strangers guess.</summary>
    public static void Set(Call inCall, int inUser, string inPassword)
    {
        inCall.Db.Execute("UPDATE users SET password = @hash WHERE id = @inUser", new { inUser, hash = inCall.Hashes.Get(inPassword, "") });
        Devices.Remember(inCall, inUser);
    }

    /// <summary>Deletes the wrong tries: a parent who has proved to own the phone may sign in again at once.</summary>
    public static void ClearFailures(Call inCall, Phone inPhone) =>
        inCall.Db.Execute("DELETE FROM attempts WHERE account = @account OR account LIKE @account || @At || '%'", new { account = "phone " + inPhone.Full, At });

    static void Unlock(Call inCall, string inAccount) => inCall.Db.Execute("DELETE FROM attempts WHERE account = @inAccount", new { inAccount });

    static User SignIn(Call inCall, string inAccount, User? inUser, string inPassword, int inWrongStatus)
    {
        // No account has such a name, and the names of all wrong tries are stored.
        if (inAccount.Length > LongestName)
            throw new Refused(inWrongStatus);
        var (user, strangers) = (inUser?.id ?? 0, inCall.Site.Strangers);
        var isKnown = Devices.IsKnown(inCall, user);
        if (!isKnown)
            strangers?.Demand(inCall);
        var accountHere = inAccount + At + Devices.Hash(inCall);
        var isRight = Check(inCall, isKnown ? accountHere : inAccount, user, inPassword);
        strangers?.Note(inCall, accountHere, isRight);
        if (isRight)
        {
            Devices.Remember(inCall, user);
            return inUser!;
        }
        // Otherwise a school's computer could guess at all pupils who have ever used it.
        if (isKnown && strangers?.Count(inCall, accountHere) >= MostWrong)
        {
            Devices.Forget(inCall, user);
            Unlock(inCall, accountHere);
        }
        throw new Refused(inWrongStatus) { Keep = true };
    }

    static bool Check(Call inCall, string inAccount, int inUser, string inPassword)
    {
        var (oldest, latest) = (inCall.Time - Window, inCall.Time + Window);
        // An attempt in the future was stored while the clock was wrong.
        inCall.Db.Execute("DELETE FROM attempts WHERE since <= @oldest OR since > @latest", new { oldest = Clock.Text(oldest), latest = Clock.Text(latest) });
        var tries = inCall.Db.First<Tries>("SELECT wrong, since FROM attempts WHERE account = @inAccount", new { inAccount }) ?? new();
        if (tries.wrong >= MostWrong)
            throw new Refused(429) { RetryAfter = Clock.Time(tries.since) - oldest };
        var stored = inCall.Db.First<string>("SELECT password FROM users WHERE id = @inUser", new { inUser });
        var wanted = string.IsNullOrEmpty(stored) ? Nobody.Value : stored;
        if (CryptographicOperations.FixedTimeEquals(Encoding.ASCII.GetBytes(inCall.Hashes.Get(inPassword, wanted)), Encoding.ASCII.GetBytes(wanted)) && stored is not null)
        {
            Unlock(inCall, inAccount);
            return true;
        }
        // The 15 minutes begin with the first wrong try, and begin again with the one that locks the account.
        inCall.Db.Execute("""
            INSERT INTO attempts (account, wrong, since) VALUES (@inAccount, 1, @Now)
            ON CONFLICT DO UPDATE SET wrong = wrong + 1, since = iif(wrong + 1 >= @MostWrong, excluded.since, since)
            """, new { inAccount, inCall.Now, MostWrong });
        return false;
    }

    sealed class Tries
    {
        public int wrong = 0;
        public string since = "";
    }
}
