using System.Security.Cryptography;
using System.Text;
using System.Text.RegularExpressions;

namespace Norvel.Data;

/// <summary>
/// Where sign-in, settings and what waits to be sent lie. Every other server than the program's own has a folder of its own
/// there: numbers of children and tokens mean something else to each of them.
/// </summary>
public static partial class SettingsPlace
{
    const int LongestName = 100;

    [GeneratedRegex("[^a-z0-9.-]")]
    private static partial Regex Unsafe();

    /// <param name="inServer">Null for the program's own.</param>
    public static string In(string inDataFolder, Uri? inServer) => inServer == null ? inDataFolder : Path.Combine(inDataFolder, NameOf(inServer));

    /// <summary>For people the host stands in front. Two servers never share a name, also where case doesn't count in one.</summary>
    static string NameOf(Uri inServer)
    {
        var host = Unsafe().Replace(inServer.IdnHost, "_");
        var print = Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(inServer.AbsoluteUri.TrimEnd('/'))).AsSpan(0, 8));
        return $"{host[..Math.Min(host.Length, LongestName)]}-{print}";
    }
}
