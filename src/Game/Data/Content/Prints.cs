using System.Security.Cryptography;
using System.Text;

namespace Norvel.Data;

/// <summary>Short prints of long texts: by them a tool says what its author saw in a place, and the back-end compares.</summary>
static class Prints
{
    const int Longest = 64;

    public static string Of(string inText) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(inText)).AsSpan(0, 6));

    /// <summary>Enough to know the text again. A short one stands for itself.</summary>
    public static string Short(string inText) => inText.Length > Longest ? Of(inText) : inText;
}
