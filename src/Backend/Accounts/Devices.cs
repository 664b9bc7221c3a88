namespace Norvel.Backend.Accounts;

/// <summary>
/// The ten devices on which each user of a common back-end signed in last. All other devices are strangers to the account, and share one count of wrong
/// passwords, so that strangers who guess can't lock a family or a teacher out. A device that asks too much becomes a stranger, too (<see cref="Strangers"/>).
/// </summary>
static class Devices
{
    const int MostKnown = 10;

    /// <summary>The secret number of the calling device; "" if it sent none.</summary>
    public static string NumberOf(HttpContext inContext) => inContext.Request.Headers["Lumora-device"].ToString();

    public static bool IsKnown(Call inCall, int inUser) => inCall.Site.Strangers?.HasSpent(inCall) == false
        && inCall.Db.First<int>("SELECT count(*) FROM knownDevices WHERE userId = @inUser AND device = @device", new { inUser, device = Hash(inCall) }) > 0;

    /// <summary>Makes the calling device the latest one, without wrong passwords. The rowids have the order of the sign-ins.</summary>
    public static void Remember(Call inCall, int inUser)
    {
        if (!inCall.Site.IsShared || inCall.Device == "")
            return;
        inCall.Site.Allowance?.SetDevice(Hash(inCall), inUser);
        inCall.Db.Execute("""
            INSERT OR REPLACE INTO knownDevices (userId, device) VALUES (@inUser, @device);
            DELETE FROM knownDevices WHERE userId = @inUser AND rowid NOT IN (SELECT rowid FROM knownDevices WHERE userId = @inUser ORDER BY rowid DESC LIMIT @MostKnown)
            """, new { inUser, device = Hash(inCall), MostKnown });
    }

    /// <summary>
    /// Counts a wrong password on a known device, which becomes a stranger after too many: a school's computer must not be a way to guess the passwords of all
    /// who have used it.
    /// </summary>
    public static void CountWrong(Call inCall, int inUser, int inMost)
    {
        inCall.Site.Strangers?.NoteWrong(inCall);
        inCall.Db.Execute("""
            UPDATE knownDevices SET wrong = wrong + 1 WHERE userId = @inUser AND device = @device;
            DELETE FROM knownDevices WHERE userId = @inUser AND wrong >= @inMost
            """, new { inUser, device = Hash(inCall), inMost });
    }

    static string Hash(Call inCall) => Tokens.Hash(inCall.Device);
}
