namespace Norvel.Backend.Accounts;

/// <summary>A parent is known by the digits of the phone alone.</summary>
static class Phones
{
    const int FirstCountry = 1;

    public static bool IsKnown(Db inDb, string inPhone) =>
        inDb.First<int>("SELECT id FROM users WHERE role = 1 AND phone = @inPhone", new { inPhone }) > 0;

    public static bool IsValid(string inPhone, int inCountry) =>
        inPhone.All(char.IsAsciiDigit) && (inCountry == FirstCountry ? inPhone.Length == 8 : inPhone.Length is >= 6 and <= 14);

    public static void DemandNew(string inPhone, int inCountry)
    {
        if (!IsValid(inPhone, inCountry))
            throw Refused.Value();
    }
}
