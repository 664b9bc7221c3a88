using System.Security.Cryptography;

namespace Norvel.Data;

public static class OwnNumbers
{
    /// <summary>A number that tells this device from all others, made when it is first asked for. Whoever knows it may get what is meant for the device, so nobody can guess it.</summary>
    public static string GetOwnNumber(this SettingsStore inSettings, string inKey)
    {
        if (inSettings.Get(inKey) is { Length: > 0 } known) return known;
        var number = Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(16));
        inSettings.SetSecret(inKey, number);
        return number;
    }
}
