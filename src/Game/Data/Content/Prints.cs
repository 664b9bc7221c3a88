using System.Security.Cryptography;
using System.Text;

namespace Norvel.Data;

/// <summary>Hashes of long texts. The authoring tool sends them to say which text its author saw, and the back-end compares.</summary>
static class Prints
{
    const int Longest = 64;

    public static string Of(string inText) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(inText)).AsSpan(0, 6));

    /// <summary>Returns the hash of a long text. A short one is returned as it is.</summary>
    public static string Short(string inText) => inText.Length > Longest ? Of(inText) : inText;
}
