using System.Security.Cryptography;
using System.Text;

namespace Norvel.Data;

/// <summary>
/// Encrypts what this device has stored for a family or an author, while that user is signed out. Other pupils may use the same computer at school, and the
/// next sign-in would send what they have written into the settings. The key comes from the common back-end; a family's own back-end sends none.
/// <para>An author is treated like a parent without children.</para>
/// </summary>
public static class FamilyRecords
{
    /// <summary>The signed-in family or author.</summary>
    sealed class Family
    {
        public int parent;
        public string key = "";
    }

    sealed class Record
    {
        public string name = "", text = "";
        public bool isSecret;
    }

    const string Present = "family", Locked = "locked";

    /// <summary>Must be called when the family has signed out, also after the program was killed at that moment.</summary>
    public static void LockFamily(this SettingsStore inSettings)
    {
        if (inSettings.Read<Family>(Present) is not { } family) return;
        var (name, box) = BoxOf(family.key);
        inSettings.WriteAtomically(() =>
        {
            var users = inSettings.ReadNumbers(PlayerPrefKeys.Pupils + family.parent).Append(family.parent).ToHashSet();
            var records = inSettings.KeysFrom("").Where(key => PlayerPrefKeys.UserOf(key) is > 0 and var user && users.Contains(user))
                .Select(key => new Record { name = key, text = inSettings.Get(key), isSecret = inSettings.IsSecret(key) }).ToList();
            if (records.Count > 0) inSettings.Set(name, box.Lock(name, Json.WriteList(records)));
            foreach (var record in records) inSettings.Delete(record.name);
            inSettings.Delete(Present);
        });
    }

    /// <summary>Decrypts the family's data. Must be called before the access token of a new sign-in is stored.</summary>
    /// <param name="inIsNew">
    /// False if the family has stayed signed in since the last start. Otherwise, all data that aren't encrypted are deleted first: they don't come from
    /// the family.
    /// </param>
    public static void UnlockFamily(this SettingsStore inSettings, UserModel inParent, bool inIsNew)
    {
        if (inParent.seal is not { } seal || !inIsNew && inSettings.Read<Family>(Present)?.key == seal.key) return;
        var (name, box) = BoxOf(seal.key);
        inSettings.WriteAtomically(() =>
        {
            if (inIsNew)
            {
                // A link or a push message signs in a family while this one or another is still signed in.
                inSettings.LockFamily();
                inSettings.Delete(new PlayerPrefKeys().accessToken);
                inSettings.Delete(new EditorPrefKeys().accessToken);
                foreach (var key in inSettings.KeysFrom("").Where(key => PlayerPrefKeys.UserOf(key) > seal.oldUsers)) inSettings.Delete(key);
            }
            inSettings.SetSecret(Present, Json.Write(new Family { parent = inParent.id, key = seal.key }));
            if (inSettings.Get(name) is not { Length: > 0 } locked) return;
            try
            {
                foreach (var record in Json.ReadList<Record>(box.Unlock(name, locked)))
                    if (record.isSecret) inSettings.SetSecret(record.name, record.text);
                    else inSettings.Set(record.name, record.text);
                inSettings.Delete(name);
            }
            catch (Exception error) when (error is CryptographicException or FormatException)
            {
                GameHost.Current.Log.Error($"What is stored as {name} was changed and can't be read: {error.Message}");
            }
        });
    }

    /// <summary>Each key has an entry of its own. If the back-end's data are replaced by a backup with other keys, the entries of the previous ones stay.</summary>
    static (string Name, SecretBox Box) BoxOf(string inKey)
    {
        var key = SHA256.HashData(Encoding.UTF8.GetBytes(inKey));
        return (Locked + Convert.ToHexStringLower(SHA256.HashData(key)[..8]), new SecretBox(key));
    }
}
