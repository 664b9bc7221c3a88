using System.Security.Cryptography;

namespace Norvel.Data;

public static class OwnNumbers
{
    /// <summary>
    /// Returns a random number that identifies this device, and creates it at the first call.
    /// It must be impossible to guess, because it gives access to messages for this device.
    /// </summary>
    public static string GetOwnNumber(this SettingsStore inSettings, string inKey)
    {
        if (inSettings.Get(inKey) is { Length: > 0 } known) return known;
        var number = Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(16));
        inSettings.SetSecret(inKey, number);
        return number;
    }
}
