using System.Security.Cryptography;
using System.Text;
using System.Text.RegularExpressions;

namespace Norvel.Data;

/// <summary>
/// Finds the folder for the sign-in, the settings and the data that wait to be sent. Each server other than the
/// program's own has a folder of its own, because the ids of children and the tokens mean something else there.
/// </summary>
public static partial class SettingsPlace
{
    const int LongestName = 100;

    [GeneratedRegex("[^a-z0-9.-]")]
    private static partial Regex Unsafe();

    /// <param name="inServer">The server's address; null for the program's own server.</param>
    public static string In(string inDataFolder, Uri? inServer) => inServer == null ? inDataFolder : Path.Combine(inDataFolder, NameOf(inServer));

    /// <summary>
    /// Returns the name of a server's folder: the host for people to read, and a hash, so that
    /// two servers never share a folder, even on systems that ignore upper and lower case.
    /// </summary>
    static string NameOf(Uri inServer)
    {
        var host = Unsafe().Replace(inServer.IdnHost, "_");
        var print = Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(inServer.AbsoluteUri.TrimEnd('/'))).AsSpan(0, 8));
        return $"{host[..Math.Min(host.Length, LongestName)]}-{print}";
    }
}
