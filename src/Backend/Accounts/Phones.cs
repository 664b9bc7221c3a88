namespace Norvel.Backend.Accounts;

/// <summary>A parent is known by the digits of the phone alone.</summary>
static class Phones
{
    const int FirstCountry = 1;

    public static bool IsKnown(Db inDb, string inPhone) =>
        inDb.First<int>("SELECT id FROM users WHERE role = 1 AND phone = @inPhone", new { inPhone }) > 0;

    // Within a country people write a 0 before the number, which they leave out after its prefix: both are the same phone.
    const string IsSame = "role = 1 AND (phone = @inPhone OR phone = @other AND countryId = @inCountry)";

    static string Other(string inPhone) => inPhone.StartsWith('0') ? inPhone[1..] : "0" + inPhone;

    /// <summary>The number as an account has it, or null. Another country may know the same digits.</summary>
    public static string? Find(Db inDb, string inPhone, int inCountry) => inDb.First<string>(
        $"SELECT phone FROM users WHERE {IsSame} ORDER BY countryId <> @inCountry, phone <> @inPhone LIMIT 1", new { inPhone, inCountry, other = Other(inPhone) });

    /// <summary>Another account has it than the one that is signed in.</summary>
    public static bool IsTaken(Call inCall, string inPhone, int inCountry) => inPhone != inCall.User.phone && inCall.Db.First<int>(
        $"SELECT id FROM users WHERE {IsSame} AND id <> @id", new { inPhone, inCountry, other = Other(inPhone), inCall.User.id }) != 0;

    public static bool IsValid(string inPhone, int inCountry) =>
        inPhone.All(char.IsAsciiDigit) && (inCountry == FirstCountry ? inPhone.Length == 8 : inPhone.Length is >= 6 and <= 14);

    public static void DemandNew(string inPhone, int inCountry)
    {
        if (!IsValid(inPhone, inCountry))
            throw Refused.Value();
    }
}
