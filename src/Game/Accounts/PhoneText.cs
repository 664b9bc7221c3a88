using Norvel.App;
using Norvel.Ui.Fields;

namespace Norvel.Accounts;

/// <summary>
/// Formats phone numbers for reading, on one line. The prefix is always shown, because a family in another country may have the same digits.
/// </summary>
static class PhoneText
{
    static List<Country> Countries => Application.GetPlayerModel()!.availableCountries;

    public static string Write(string inDigits, int inCountry) =>
        Countries.Find(country => country.id == inCountry).countryPhonePrefix is { Length: > 0 } prefix ? Write(PhoneSpelling.Full(inDigits, prefix)) : PhoneInputField.Group(inDigits);

    /// <param name="inFull">The number with its prefix: "+33612345678" becomes "+33 6 12 34 56 78".</param>
    public static string Write(string inFull)
    {
        var prefix = Countries.Find(country => inFull.StartsWith(country.countryPhonePrefix, StringComparison.Ordinal)).countryPhonePrefix ?? "";
        return $"{prefix} {PhoneInputField.Group(inFull[prefix.Length..])}".TrimStart().Replace(' ', '\u00A0');
    }
}
