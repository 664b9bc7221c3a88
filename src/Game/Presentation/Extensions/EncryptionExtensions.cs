using System.Security.Cryptography;
using System.Text;

namespace Norvel.Presentation.Extensions;

/// <summary>Encrypts short texts that only this device can decrypt. Each key pair has a name, and is stored encrypted in the settings.</summary>
public static class EncryptionExtensions
{
    public static string Encrypt(this string inText, string inKeyContainer)
    {
        using var keys = Keys(inKeyContainer);
        return BitConverter.ToString(keys.Encrypt(Encoding.UTF8.GetBytes(inText), RSAEncryptionPadding.OaepSHA256));
    }

    public static string Decrypt(this string inText, string inKeyContainer)
    {
        using var keys = Keys(inKeyContainer);
        return Encoding.UTF8.GetString(keys.Decrypt(Convert.FromHexString(inText.Replace("-", "")), RSAEncryptionPadding.OaepSHA256));
    }

    static RSA Keys(string inName)
    {
        var settings = GameHost.Current.Settings;
        var entry = "keys/" + inName;
        var keys = RSA.Create(2048);
        if (settings.Get(entry) is { Length: > 0 } stored) keys.ImportFromPem(stored);
        else settings.SetSecret(entry, keys.ExportPkcs8PrivateKeyPem());
        return keys;
    }
}
