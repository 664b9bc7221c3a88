using System.Security.Cryptography;
using System.Text;

namespace Norvel.Backend.Accounts;

/// <summary>
/// Four-digit codes sent to a phone: one per phone and purpose, valid for 10 minutes, void after use or five wrong tries. A used code may
/// have become the user's password, so its digits are deleted.
/// <para>A common back-end returns no codes, because its callers may be strangers. It sends them by text message if the school has a program for this. If
/// that fails, or too many were sent, a code works once the administrator has read it out to the parent and set isTold.</para>
/// <para>There, each network address has five tries. All together have 500 for a code that was read out, so that strangers can't void it. For one that was
/// sent they have five, because strangers can have codes sent: four in an hour, so they have as many tries as for passwords.</para>
/// </summary>
static class Codes
{
    public const string SignUp = "sign-up", Verification = "verification", Reset = "reset";
    /// <summary>Takes the place of a code that only the administrator may read out. An empty text would mean that the phone has an account.</summary>
    public const string Withheld = "-";
    /// <summary>Takes the place of a code that a common back-end has sent by text message.</summary>
    public const string Sent = "sms";
    const int MostWrong = 5, MostWrongOfAll = 500, MostSentPerHour = 4, MostSentPerHourToAll = 100;
    /// <summary>The values of isTold.</summary>
    const int Untold = 0, Told = 1, SentByText = 2;
    static readonly TimeSpan Lifetime = TimeSpan.FromMinutes(10), Kept = TimeSpan.FromHours(1);

    /// <summary>Sends a new code, which voids the old one. Refuses with 429 when the phone has reached its hourly limit.</summary>
    public static string Send(Call inCall, Phone inPhone, string inPurpose)
    {
        var site = inCall.Site;
        if (!site.ShowsCodes && !CanSendText(inCall, inPhone, inPurpose))
            return Prepare(inCall, inPhone, inPurpose);
        if (Left(inCall, inPhone) <= 0)
            throw new Refused(429) { RetryAfter = Kept };
        var code = NewCode();
        var row = new { inPhone.Full, inPurpose, code, inCall.Now, isTold = site.ShowsCodes ? Told : SentByText };
        inCall.Db.Execute("INSERT OR REPLACE INTO codes (phone, purpose, code, sentAt, isTold) VALUES (@Full, @inPurpose, @code, @Now, @isTold)", row);
        inCall.Db.Execute("INSERT INTO sms (phone, purpose, code, sentAt) VALUES (@Full, @inPurpose, @code, @Now)", row);
        if (site.ShowsCodes)
        {
            inCall.Afterwards += () => site.SendSms(inPhone.Full, code);
            return code;
        }
        var text = string.Format(CultureInfo.InvariantCulture, inCall.Locale switch
        {
            "fr" => "Lumora : votre code est {0}. Il est valable dix minutes. Ne le donnez à personne.",
            "en" => "Lumora: your code is {0}. It works for ten minutes. Tell it to nobody.",
            _ => "لومورا: رمزك هو {0}، وهو صالح لعشر دقائق. لا تعطه لأحد.",
        }, code);
        inCall.Afterwards += () => _ = Task.Run(async () =>
        {
            // The parent asks the school for this code then.
            if (!await TextMessages.Send(site, inPhone.Full, text))
                await site.Do(Site.Server, db => db.Execute("UPDATE codes SET isTold = 0 WHERE phone = @Full AND purpose = @inPurpose AND code = @code AND sentAt = @Now", row));
        });
        return Sent;
    }

    /// <summary>Whether a code can be sent by text message. A code that could not be sent is kept for ten minutes, because the school may read it out.</summary>
    static bool CanSendText(Call inCall, Phone inPhone, string inPurpose) =>
        inCall.Site.SmsProgram != null && !(Find(inCall, inPhone, inPurpose) is { usedAt: "", isTold: not SentByText } code && IsFresh(inCall, code.sentAt))
        && CountSent(inCall, inPhone.Full) < MostSentPerHour && CountSent(inCall) < MostSentPerHourToAll;

    /// <summary>Stores a code for the administrator. A pending one is kept, so that no stranger can void the code that a parent was just told.</summary>
    static string Prepare(Call inCall, Phone inPhone, string inPurpose)
    {
        var row = new { inPhone.Full, inPurpose, code = NewCode(), inCall.Now };
        if (Pending(inCall, inPhone, inPurpose) is null)
            inCall.Db.Execute("INSERT OR REPLACE INTO codes (phone, purpose, code, sentAt, isTold) VALUES (@Full, @inPurpose, @code, @Now, 0)", row);
        // With text messages, another one can be sent once this code is too old.
        else if (inCall.Site.SmsProgram is null)
            inCall.Db.Execute("UPDATE codes SET sentAt = @Now WHERE phone = @Full AND purpose = @inPurpose AND NOT isTold", row);
        return Withheld;
    }

    static string NewCode() => RandomNumberGenerator.GetInt32(10_000).ToString("0000", CultureInfo.InvariantCulture);

    /// <summary>
    /// The number of codes that may still be sent to this phone within the hour. On a common back-end the parent can always ask for one: the school reads
    /// it out when no more can be sent.
    /// </summary>
    public static int Left(Call inCall, Phone inPhone) => MostSentPerHour - (inCall.Site.ShowsCodes ? CountSent(inCall, inPhone.Full) : 0);

    /// <summary>The number of codes that were sent to this phone within the hour, or to all phones.</summary>
    static int CountSent(Call inCall, string inPhone = "") => inCall.Db.First<int>(
        "SELECT count(*) FROM sms WHERE @inPhone IN ('', phone) AND sentAt > @oldest AND sentAt <= @latest", Around(inCall.Time, inPhone));

    /// <summary>The code that the user can still enter; null when there is none.</summary>
    public static string? Pending(Call inCall, Phone inPhone, string inPurpose) =>
        Find(inCall, inPhone, inPurpose) is { usedAt: "" } code && code.wrong < MostWrongFor(inCall, code) && IsFresh(inCall, code.sentAt) ? code.code : null;

    static int MostWrongFor(Call inCall, Row inCode) => inCall.Site.ShowsCodes || inCode.isTold == SentByText ? MostWrong : MostWrongOfAll;

    /// <summary>Returns the pending code and shows it again on the telephone in the corner of the window. This doesn't count as another text message.</summary>
    public static string? Remind(Call inCall, Phone inPhone, string inPurpose)
    {
        var code = inCall.Site.ShowsCodes ? Pending(inCall, inPhone, inPurpose) : null;
        if (code != null)
            inCall.Afterwards += () => inCall.Site.SendSms(inPhone.Full, code);
        return code;
    }

    /// <summary>
    /// Checks the digits that a parent has typed on a common back-end, and returns them if they are the code. Wrong digits don't send another text message.
    /// Null if nothing was typed, or if codes aren't sent by text message.
    /// </summary>
    public static string? Check(Call inCall, Phone inPhone, string inPurpose, string inTyped) =>
        inTyped == "" || inCall.Site.ShowsCodes ? null
            : Pending(inCall, inPhone, inPurpose) is not null && IsRight(inCall, inPhone, inPurpose, inTyped) ? inTyped
            : inCall.Site.SmsProgram != null ? Sent : null;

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
        if (code is not { usedAt: "", isTold: not Untold } || !IsFresh(inCall, code.sentAt))
            return false;
        var strangers = inCall.Site.ShowsCodes ? null : inCall.Site.Strangers;
        // Strangers can have codes sent to many phones, and guess at all of them.
        if (code.isTold == SentByText)
            strangers?.Demand(inCall);
        // The administrator renews sentAt when reading the code out once more, and then each address may try again.
        var about = $"{inPurpose} {inPhone.Full} {code.sentAt}";
        if (code.wrong >= MostWrongFor(inCall, code) || strangers?.Count(inCall, about) >= MostWrong)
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
        public int wrong = 0, isTold = 0;
    }
}
