using System.Security.Cryptography;
using System.Text;

namespace Norvel.Backend.Accounts;

/// <summary>
/// The keys with which devices encrypt what they have stored for a family, while the family is signed out. Only a common back-end sends them: many
/// families use the computers of a school, and must not be able to change each other's data.
/// </summary>
static class FamilyKeys
{
    /// <summary>For this long, devices may still store unencrypted data of older programs.</summary>
    static readonly TimeSpan Transition = TimeSpan.FromDays(100);

    /// <summary>Creates the secret from which all keys are calculated, unless there is one. In a new database, this must come before the first families.</summary>
    public static void Prepare(Db inDb, string inNow) => inDb.Execute("""
        INSERT OR IGNORE INTO documents (kind, id, json) VALUES (@FamilySecret, 0,
            json_object('secret', @secret, 'createdAt', @inNow, 'oldUsers', (SELECT ifnull(max(id), 0) FROM users)))
        """, new { Documents.FamilySecret, secret = Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(32)), inNow });

    /// <summary>Adds the family's key to a parent's record, if this is a common back-end.</summary>
    public static User AddTo(Call inCall, User inUser)
    {
        if (!inCall.Site.IsShared || inUser.role != Role.Parent)
            return inUser;
        var seal = inCall.Db.First<Seal>("""
            SELECT json ->> 'secret' AS key, iif(json ->> 'createdAt' > @since, json ->> 'oldUsers', 0) AS oldUsers FROM documents WHERE kind = @FamilySecret
            """, new { Documents.FamilySecret, since = Clock.Text(inCall.Time - Transition) })!;
        // After a restore, new families get the ids of families that the backup lacks. The time of the sign-up keeps their keys apart.
        var createdAt = inCall.Db.First<string>("SELECT createdAt FROM users WHERE id = @id", new { inUser.id });
        seal.key = Convert.ToHexStringLower(HMACSHA256.HashData(Encoding.ASCII.GetBytes(seal.key), Encoding.ASCII.GetBytes($"{inUser.id} {createdAt}")));
        inUser.seal = seal;
        return inUser;
    }
}
