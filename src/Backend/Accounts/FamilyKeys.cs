using System.Security.Cryptography;
using System.Text;

namespace Norvel.Backend.Accounts;

/// <summary>
/// The keys with which devices encrypt what they have stored for a family or an author, while that user is signed out. Only a common back-end sends them:
/// many people use the computers of a school, and must not be able to change each other's data.
/// </summary>
static class FamilyKeys
{
    /// <summary>
    /// The ids of the two secrets. Authors have their own, because devices began to encrypt their data later than those of families: each secret has the
    /// "oldUsers" whose data may still be unencrypted.
    /// </summary>
    const int Families = 0, Authors = 1;

    /// <summary>For this long, devices may still store unencrypted data of older programs.</summary>
    static readonly TimeSpan Transition = TimeSpan.FromDays(100);

    /// <summary>Creates the secrets from which all keys are calculated, unless they exist. In a new database, this must come before the first users.</summary>
    public static void Prepare(Db inDb, string inNow)
    {
        foreach (var id in new[] { Families, Authors })
            inDb.Execute("""
                INSERT OR IGNORE INTO documents (kind, id, json) VALUES (@FamilySecret, @id,
                    json_object('secret', @secret, 'createdAt', @inNow, 'oldUsers', (SELECT ifnull(max(id), 0) FROM users)))
                """, new { Documents.FamilySecret, id, secret = Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(32)), inNow });
    }

    /// <summary>Adds the key to the record of a parent or an author, if this is a common back-end.</summary>
    public static User AddTo(Call inCall, User inUser)
    {
        if (!inCall.Site.IsShared)
            return inUser;
        var seal = inCall.Db.First<Seal>("""
            SELECT json ->> 'secret' AS key, iif(json ->> 'createdAt' > @since, json ->> 'oldUsers', 0) AS oldUsers FROM documents WHERE kind = @FamilySecret AND id = @id
            """, new { Documents.FamilySecret, id = inUser.role == Role.Staff ? Authors : Families, since = Clock.Text(inCall.Time - Transition) })!;
        // After a restore, new users get the ids of users that the backup lacks. The time of a parent's sign-up and an author's name keep their keys apart.
        var mark = inUser.role == Role.Staff ? inUser.username : inCall.Db.First<string>("SELECT createdAt FROM users WHERE id = @id", new { inUser.id });
        seal.key = Convert.ToHexStringLower(HMACSHA256.HashData(Encoding.ASCII.GetBytes(seal.key), Encoding.UTF8.GetBytes($"{inUser.id} {mark}")));
        inUser.seal = seal;
        return inUser;
    }
}
