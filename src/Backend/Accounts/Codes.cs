using System.Security.Cryptography;
using System.Text;

namespace Norvel.Backend.Accounts;

/// <summary>
/// Four-digit codes sent to a phone: one per phone and purpose, valid for 10 minutes, void after use or five wrong tries. A used code may
/// have become the user's password, so its digits are deleted.
/// <para>A common back-end returns no codes, because its callers may be strangers. It sends them by text message if the school has a program for this. If
/// that fails, or too many were sent to this phone or from this address, a code works once the administrator has read it out to the parent and set isTold.</para>
/// <para>There, each network address and each signed-in user has five tries. All together have 500 for a code that was read out, so that strangers can't
/// void it. For one that was sent they have five, because strangers can have codes sent: four in an hour, so they have as many tries as for passwords.</para>
/// </summary>
static class Codes
{
    public const string SignUp = "sign-up", Verification = "verification", Reset = "reset";
    /// <summary>Takes the place of a code that only the administrator may read out. An empty text would mean that the phone has an account.</summary>
    public const string Withheld = "-";
    /// <summary>Takes the place of a code that a common back-end has sent by text message.</summary>
    public const string Sent = "sms";
    const int MostWrong = 5, MostWrongOfAll = 500, MostSentPerHour = 4;
    /// <summary>The values of isTold.</summary>
    const int Untold = 0, Told = 1, SentByText = 2;
    static readonly TimeSpan Lifetime = TimeSpan.FromMinutes(10), Kept = TimeSpan.FromHours(1), KeptForSchool = TimeSpan.FromDays(7);

    /// <summary>
    /// Sends a code, or leaves it to the school to read one out. A new code voids the old one. Refuses with 429 when the phone has reached its hourly limit.
    /// </summary>
    public static string Send(Call inCall, Phone inPhone, string inPurpose)
    {
        var site = inCall.Site;
        if (Left(inCall, inPhone) <= 0)
            throw new Refused(429) { RetryAfter = Kept };
        var isTold = site.ShowsCodes ? Told : CanSendText(inCall, inPhone, inPurpose) ? SentByText : Untold;
        // No stranger can void the code that the school reads out.
        if (isTold == Untold && Remind(inCall, inPhone, inPurpose) is not null)
            return Withheld;
        // If a response gets lost, or a stranger asks for a code, too, the digits of the first message still work.
        var code = isTold == SentByText && Pending(inCall, inPhone, inPurpose) is { } sent ? sent.code
            : RandomNumberGenerator.GetInt32(10_000).ToString("0000", CultureInfo.InvariantCulture);
        var row = new { inPhone.Full, inPurpose, code, inCall.Now, isTold };
        inCall.Db.Execute("INSERT OR REPLACE INTO codes (phone, purpose, code, sentAt, isTold) VALUES (@Full, @inPurpose, @code, @Now, @isTold)", row);
        if (isTold == Untold)
            return Withheld;
        inCall.Db.Execute("INSERT INTO sms (phone, purpose, code, sentAt) VALUES (@Full, @inPurpose, @code, @Now)", row);
        if (isTold == Told)
        {
            inCall.Afterwards += () => site.SendSms(inPhone.Full, code);
            return code;
        }
        site.Messages?.Note(inCall, inPhone.Full);
        var text = string.Format(CultureInfo.InvariantCulture, inCall.Locale switch
        {
            // A longer Arabic text, or a French one with other accents, would cost the school two messages.
            "fr" => "Lumora : votre code est {0}. Tapez-le dans les dix minutes. Ne le donnez à personne.",
            "en" => "Lumora: your code is {0}. Type it within ten minutes. Tell it to nobody.",
            _ => "لومورا: رمزك هو {0}. اكتبه خلال عشر دقائق، ولا تعطه لأحد.",
        }, code);
        inCall.Afterwards += () => _ = Task.Run(async () =>
        {
            // The parent asks the school for this code then, unless an earlier message has the same digits.
            if (!await TextMessages.Send(site, inPhone.Full, text))
                await site.Do(Site.Server, db => db.Execute("""
                    UPDATE codes SET isTold = 0 WHERE phone = @Full AND purpose = @inPurpose AND code = @code AND sentAt = @Now
                        AND NOT EXISTS (SELECT 1 FROM sms WHERE phone = @Full AND purpose = @inPurpose AND code = @code AND sentAt < @Now)
                    """, row));
        });
        return Sent;
    }

    /// <summary>
    /// Whether a code can be sent by text message. One that the school reads out is kept for ten minutes. Each network address has a limited number
    /// of messages a day, so that a stranger can't have hundreds sent.
    /// </summary>
    static bool CanSendText(Call inCall, Phone inPhone, string inPurpose) =>
        inCall.Site.SmsProgram != null && Pending(inCall, inPhone, inPurpose) is null or { isTold: SentByText }
        && CountSent(inCall, inPhone) < MostSentPerHour && inCall.Site.Messages?.MayAsk(inCall) != false;

    /// <summary>
    /// The number of codes that may still be sent to this phone within the hour. On a common back-end the parent can always ask for one: the school reads
    /// it out when no more can be sent.
    /// </summary>
    public static int Left(Call inCall, Phone inPhone) => MostSentPerHour - (inCall.Site.ShowsCodes ? CountSent(inCall, inPhone) : 0);

    static int CountSent(Call inCall, Phone inPhone) => inCall.Db.First<int>(
        "SELECT count(*) FROM sms WHERE phone = @Full AND sentAt > @oldest AND sentAt <= @latest",
        new { inPhone.Full, oldest = Clock.Text(inCall.Time - Kept), latest = Clock.Text(inCall.Time + Kept) });

    /// <summary>The code that the user can still enter; null when there is none.</summary>
    public static Row? Pending(Call inCall, Phone inPhone, string inPurpose) =>
        Find(inCall, inPhone, inPurpose) is { usedAt: "" } code && code.wrong < MostWrongFor(inCall, code) && IsFresh(inCall, code.sentAt) ? code : null;

    static int MostWrongFor(Call inCall, Row inCode) => inCall.Site.ShowsCodes || inCode.isTold == SentByText ? MostWrong : MostWrongOfAll;

    /// <summary>
    /// Returns the pending code, or on a common back-end how the parent gets it, without sending it again. If codes appear on the screen, it is shown again.
    /// Null when there is none.
    /// </summary>
    public static string? Remind(Call inCall, Phone inPhone, string inPurpose)
    {
        if (Pending(inCall, inPhone, inPurpose) is not { } code)
            return null;
        if (inCall.Site.ShowsCodes)
        {
            inCall.Afterwards += () => inCall.Site.SendSms(inPhone.Full, code.code);
            return code.code;
        }
        // If a phone has several codes, the school reads out the one that was asked for last. With text messages, another one can be sent once this one is too old.
        if (inCall.Site.SmsProgram is null)
            inCall.Db.Execute("UPDATE codes SET sentAt = @Now WHERE phone = @Full AND purpose = @inPurpose AND NOT isTold", new { inPhone.Full, inPurpose, inCall.Now });
        return code.isTold == SentByText ? Sent : Withheld;
    }

    /// <summary>Whether these digits, which a parent has typed on a common back-end, are the pending code. Doesn't void it.</summary>
    public static bool IsPending(Call inCall, Phone inPhone, string inPurpose, string inTyped) =>
        inTyped != "" && !inCall.Site.ShowsCodes && Pending(inCall, inPhone, inPurpose) is not null && IsRight(inCall, inPhone, inPurpose, inTyped);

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
    static bool IsRight(Call inCall, Phone inPhone, string inPurpose, string inCode)
    {
        var code = Find(inCall, inPhone, inPurpose);
        if (code is not { usedAt: "", isTold: not Untold } || !IsFresh(inCall, code.sentAt))
            return false;
        var strangers = inCall.Site.ShowsCodes ? null : inCall.Site.Strangers;
        // Strangers can have codes sent to many phones, and guess at all of them.
        if (code.isTold == SentByText)
            strangers?.Demand(inCall);
        // The administrator renews sentAt when reading the code out once more, and then each address may try again. A signed-in parent has tries of their own,
        // which classmates at the same address can't use up.
        var about = $"{inPurpose} {inPhone.Full} {code.sentAt} {inCall.Visitor?.id}";
        if (code.wrong >= MostWrongFor(inCall, code) || strangers?.Count(inCall, about) >= MostWrong)
            throw new Refused(429) { RetryAfter = Clock.Time(code.sentAt) + Lifetime - inCall.Time };
        if (Same(code.code, inCode))
        {
            strangers?.TakeBack(inCall, about);
            // The first right code of a phone allows one more message, so that all parents can sign up at the school on one evening. Later ones allow none,
            // because a parent could delete the account and sign up again without end.
            inCall.Site.Messages?.TakeOneBack(inCall, inPhone.Full);
            return true;
        }
        strangers?.Note(inCall, about);
        inCall.Db.Execute("UPDATE codes SET wrong = wrong + 1 WHERE phone = @Full AND purpose = @inPurpose", new { inPhone.Full, inPurpose });
        return false;
    }

    /// <summary>True when a code of this phone was accepted within the last 10 minutes.</summary>
    public static bool WasJustRedeemed(Call inCall, Phone inPhone, string inPurpose) =>
        Find(inCall, inPhone, inPurpose) is { usedAt: not "" } code && IsFresh(inCall, code.usedAt);

    /// <summary>
    /// Deletes codes and text messages that are too old to matter, and those from the future, which were stored while the clock was wrong. True when there were
    /// any. On a common back-end, a parent who has asked for a code may call the school days later, also because no text message has arrived.
    /// </summary>
    public static bool DeleteOld(Db inDb, DateTime inNow) =>
        inDb.Execute("""
            DELETE FROM codes WHERE sentAt <= iif(isTold = @Told OR usedAt <> '', @oldest, @oldestForSchool) OR sentAt > @latest;
            DELETE FROM sms WHERE sentAt <= @oldest OR sentAt > @latest
            """, new { Told, oldest = Clock.Text(inNow - Kept), oldestForSchool = Clock.Text(inNow - KeptForSchool), latest = Clock.Text(inNow + Kept) }) > 0;

    /// <summary>Deletes the codes of a phone that no longer belongs to an account. The messages sent to it still count towards its hourly limit.</summary>
    public static void Void(Db inDb, Phone inPhone) =>
        inDb.Execute("DELETE FROM codes WHERE phone = @Full; UPDATE sms SET code = '' WHERE phone = @Full", inPhone);

    static Row? Find(Call inCall, Phone inPhone, string inPurpose) => inCall.Db.First<Row>(
        "SELECT code, sentAt, wrong, usedAt, isTold FROM codes WHERE phone = @Full AND purpose = @inPurpose", new { inPhone.Full, inPurpose });

    static bool IsFresh(Call inCall, string inSince) => Clock.Holds(inSince, Lifetime, inCall.Time);

    static bool Same(string inCode, string inSent) =>
        CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(inCode), Encoding.UTF8.GetBytes(inSent));

    public sealed class Row
    {
        public string code = "", sentAt = "", usedAt = "";
        public int wrong = 0, isTold = 0;
    }
}
