using System.Security.Cryptography;
using System.Text;

namespace Norvel.Backend.Accounts;

/// <summary>
/// Four-digit codes sent to a phone: one per phone and purpose, valid for 10 minutes, void after use or five wrong tries. A used code may
/// have become the user's password, so its digits are deleted.
/// <para>A common back-end sends no codes and returns none, because its callers may be strangers. A code works there once the administrator has
/// read it out to the parent and set isTold. There, each network address has five tries, and all together have 500, so that strangers can't void it.</para>
/// </summary>
static class Codes
{
    public const string SignUp = "sign-up", Verification = "verification", Reset = "reset";
    /// <summary>Takes the place of a code that only the administrator may read out. An empty text would mean that the phone has an account.</summary>
    public const string Withheld = "-";
    const int MostWrong = 5, MostWrongOfAll = 500, MostSentPerHour = 4;
    static readonly TimeSpan Lifetime = TimeSpan.FromMinutes(10), Kept = TimeSpan.FromHours(1);

    /// <summary>Sends a new code, which voids the old one. Refuses with 429 when the phone has reached its hourly limit.</summary>
    public static string Send(Call inCall, Phone inPhone, string inPurpose)
    {
        if (!inCall.Site.ShowsCodes)
            return Prepare(inCall, inPhone, inPurpose);
        if (Left(inCall, inPhone) <= 0)
            throw new Refused(429) { RetryAfter = Kept };
        var code = NewCode();
        var row = new { inPhone.Full, inPurpose, code, inCall.Now };
        inCall.Db.Execute("INSERT OR REPLACE INTO codes (phone, purpose, code, sentAt) VALUES (@Full, @inPurpose, @code, @Now)", row);
        inCall.Db.Execute("INSERT INTO sms (phone, purpose, code, sentAt) VALUES (@Full, @inPurpose, @code, @Now)", row);
        inCall.Afterwards += () => inCall.Site.SendSms(inPhone.Full, code);
        return code;
    }

    /// <summary>Stores a code for the administrator. A pending one is kept, so that no stranger can void the code that a parent was just told.</summary>
    static string Prepare(Call inCall, Phone inPhone, string inPurpose)
    {
        inCall.Db.Execute(Pending(inCall, inPhone, inPurpose) is null
            ? "INSERT OR REPLACE INTO codes (phone, purpose, code, sentAt, isTold) VALUES (@Full, @inPurpose, @code, @Now, 0)"
            : "UPDATE codes SET sentAt = @Now WHERE phone = @Full AND purpose = @inPurpose AND NOT isTold", new { inPhone.Full, inPurpose, code = NewCode(), inCall.Now });
        return Withheld;
    }

    static string NewCode() => RandomNumberGenerator.GetInt32(10_000).ToString("0000", CultureInfo.InvariantCulture);

    /// <summary>The number of codes that may still be sent to this phone within the hour.</summary>
    public static int Left(Call inCall, Phone inPhone) => MostSentPerHour - inCall.Db.First<int>(
        "SELECT count(*) FROM sms WHERE phone = @inPhone AND sentAt > @oldest AND sentAt <= @latest", Around(inCall.Time, inPhone.Full));

    /// <summary>The code that the user can still enter; null when there is none.</summary>
    public static string? Pending(Call inCall, Phone inPhone, string inPurpose) =>
        Find(inCall, inPhone, inPurpose) is { usedAt: "" } code && code.wrong < MostWrongIn(inCall) && IsFresh(inCall, code.sentAt) ? code.code : null;

    static int MostWrongIn(Call inCall) => inCall.Site.ShowsCodes ? MostWrong : MostWrongOfAll;

    /// <summary>Returns the pending code and shows it again on the telephone in the corner of the window. This doesn't count as another text message.</summary>
    public static string? Remind(Call inCall, Phone inPhone, string inPurpose)
    {
        var code = inCall.Site.ShowsCodes ? Pending(inCall, inPhone, inPurpose) : null;
        if (code != null)
            inCall.Afterwards += () => inCall.Site.SendSms(inPhone.Full, code);
        return code;
    }

    /// <summary>Accepts the code, which voids it, or refuses: 422 when it is wrong or too old, 429 after too many wrong tries.</summary>
    public static void Redeem(Call inCall, Phone inPhone, string inPurpose, string inCode)
    {
        if (!IsRight(inCall, inPhone, inPurpose, inCode))
            throw new Refused(422) { Keep = true };
        inCall.Db.Execute("""
            UPDATE codes SET usedAt = @Now, code = '' WHERE phone = @Full AND purpose = @inPurpose;
            UPDATE sms SET code = '' WHERE phone = @Full AND purpose = @inPurpose
            """, new { inPhone.Full, inPurpose, inCall.Now });
        inCall.Db.WipeAfterwards();
        inCall.Afterwards += () => inCall.Site.SendSms(inPhone.Full, "");
    }

    /// <summary>Compares the code that the user has typed, and counts it when it is wrong. Refuses with 429 after too many wrong tries.</summary>
    public static bool IsRight(Call inCall, Phone inPhone, string inPurpose, string inCode)
    {
        var code = Find(inCall, inPhone, inPurpose);
        if (code is not { usedAt: "", isTold: true } || !IsFresh(inCall, code.sentAt))
            return false;
        var strangers = inCall.Site.ShowsCodes ? null : inCall.Site.Strangers;
        // The administrator renews sentAt when reading the code out once more, and then each address may try again.
        var about = $"{inPurpose} {inPhone.Full} {code.sentAt}";
        if (code.wrong >= MostWrongIn(inCall) || strangers?.Count(inCall, about) >= MostWrong)
            throw new Refused(429) { RetryAfter = Clock.Time(code.sentAt) + Lifetime - inCall.Time };
        if (Same(code.code, inCode))
        {
            strangers?.TakeBack(inCall, about);
            return true;
        }
        strangers?.Note(inCall, about);
        inCall.Db.Execute("UPDATE codes SET wrong = wrong + 1 WHERE phone = @Full AND purpose = @inPurpose", new { inPhone.Full, inPurpose });
        return false;
    }

    /// <summary>True when a code of this phone was accepted within the last 10 minutes.</summary>
    public static bool WasJustRedeemed(Call inCall, Phone inPhone, string inPurpose) =>
        Find(inCall, inPhone, inPurpose) is { usedAt: not "" } code && IsFresh(inCall, code.usedAt);

    /// <summary>Deletes codes and text messages that are too old to matter. True when there were any.</summary>
    public static bool DeleteOld(Db inDb, DateTime inNow) =>
        inDb.Execute("""
            DELETE FROM codes WHERE sentAt <= @oldest OR sentAt > @latest;
            DELETE FROM sms WHERE sentAt <= @oldest OR sentAt > @latest
            """, Around(inNow)) > 0;

    /// <summary>The earliest and the latest sending time that counts towards the hourly limit. A later time was stored while the clock was wrong.</summary>
    static object Around(DateTime inNow, string inPhone = "") => new { inPhone, oldest = Clock.Text(inNow - Kept), latest = Clock.Text(inNow + Kept) };

    /// <summary>Deletes the codes of a phone that no longer belongs to an account. The messages sent to it still count towards its hourly limit.</summary>
    public static void Void(Db inDb, Phone inPhone) =>
        inDb.Execute("DELETE FROM codes WHERE phone = @Full; UPDATE sms SET code = '' WHERE phone = @Full", inPhone);

    static Row? Find(Call inCall, Phone inPhone, string inPurpose) => inCall.Db.First<Row>(
        "SELECT code, sentAt, wrong, usedAt, isTold FROM codes WHERE phone = @Full AND purpose = @inPurpose", new { inPhone.Full, inPurpose });

    static bool IsFresh(Call inCall, string inSince) => Clock.Holds(inSince, Lifetime, inCall.Time);

    static bool Same(string inCode, string inSent) =>
        CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(inCode), Encoding.UTF8.GetBytes(inSent));

    sealed class Row
    {
        public string code = "", sentAt = "", usedAt = "";
        public int wrong = 0;
        public bool isTold = false;
    }
}
