namespace Norvel.Backend.Accounts;

/// <summary>
/// The devices on which a user has signed in. A common back-end counts wrong passwords for each of them separately, so that strangers who
/// guess can't lock a family or a teacher out.
/// </summary>
static class Devices
{
    public static bool IsKnown(Call inCall, int inUser) => inCall.Site.IsShared
        && inCall.Db.First<int>("SELECT count(*) FROM knownDevices WHERE userId = @inUser AND device = @device", new { inUser, device = Hash(inCall) }) > 0;

    public static void Remember(Call inCall, int inUser)
    {
        if (inCall.Site.IsShared && inCall.Device != "")
            inCall.Db.Execute("INSERT OR IGNORE INTO knownDevices (userId, device) VALUES (@inUser, @device)", new { inUser, device = Hash(inCall) });
    }

    public static void Forget(Call inCall, int inUser) =>
        inCall.Db.Execute("DELETE FROM knownDevices WHERE userId = @inUser AND device = @device", new { inUser, device = Hash(inCall) });

    public static string Hash(Call inCall) => Tokens.Hash(inCall.Device);
}
