using System.Security.Cryptography;
using System.Text;

namespace Norvel.Engine;

/// <summary>Encrypts single texts. Each text is bound to its name, so two secrets can't be exchanged for each other.</summary>
public sealed class SecretBox
{
    const int KeySize = 32, NonceSize = 12, TagSize = 16;

    readonly byte[] key;

    /// <param name="inKey">32 bytes.</param>
    public SecretBox(byte[] inKey) => key = inKey;

    /// <summary>Reads the key from a file. Returns null when there is no usable key file.</summary>
    internal static SecretBox? Open(string inKeyFile)
    {
        if (!File.Exists(inKeyFile)) return null;
        var key = PrivateFile.Read(inKeyFile);
        return key.Length == KeySize ? new SecretBox(key) : null;
    }

    internal static SecretBox Create(string inKeyFile)
    {
        var key = RandomNumberGenerator.GetBytes(KeySize);
        PrivateFile.Write(inKeyFile, key);
        return new SecretBox(key);
    }

    public string Lock(string inName, string inText)
    {
        var text = Encoding.UTF8.GetBytes(inText);
        var box = new byte[NonceSize + TagSize + text.Length];
        var nonce = box.AsSpan(0, NonceSize);
        RandomNumberGenerator.Fill(nonce);
        using var cipher = new AesGcm(key, TagSize);
        cipher.Encrypt(nonce, text, box.AsSpan(NonceSize + TagSize), box.AsSpan(NonceSize, TagSize), Encoding.UTF8.GetBytes(inName));
        return Convert.ToBase64String(box);
    }

    /// <exception cref="CryptographicException">The text was encrypted with another key or under another name, or was changed.</exception>
    public string Unlock(string inName, string inBox)
    {
        var box = Convert.FromBase64String(inBox);
        if (box.Length < NonceSize + TagSize) throw new CryptographicException("The secret is cut off");
        var text = new byte[box.Length - NonceSize - TagSize];
        using var cipher = new AesGcm(key, TagSize);
        cipher.Decrypt(box.AsSpan(0, NonceSize), box.AsSpan(NonceSize + TagSize), box.AsSpan(NonceSize, TagSize), text, Encoding.UTF8.GetBytes(inName));
        return Encoding.UTF8.GetString(text);
    }
}
