namespace Norvel.Backend.Accounts;

/// <summary>A parent is known by the digits of the phone alone.</summary>
static class Phones
{
    const int FirstCountry = 1, FewestDigits = 6;

    public static bool IsKnown(Db inDb, string inPhone) =>
        inDb.First<int>("SELECT id FROM users WHERE role = 1 AND phone = @inPhone", new { inPhone }) > 0;

    /// <summary>
    /// The number as an account has it, or null. Another country may know the same digits. Within a country people write a 0 before
    /// the number, which they leave out after its prefix, and some write that prefix again: all this is the same phone.
    /// </summary>
    public static string? Find(Db inDb, string inPhone, int inCountry, int inExceptAccount = 0)
    {
        var prefix = (inDb.First<string>("SELECT json ->> 'countryPhonePrefix' FROM documents WHERE kind = 'countries' AND id = @inCountry", new { inCountry }) ?? "").TrimStart('+');
        var hasPrefix = inPhone.StartsWith(prefix, StringComparison.Ordinal) && inPhone.Length >= prefix.Length + FewestDigits;
        var bare = hasPrefix ? inPhone[prefix.Length..] : inPhone;
        return inDb.First<string>("""
            SELECT phone FROM users WHERE role = 1 AND id <> @inExceptAccount
            AND (phone = @inPhone OR countryId = @inCountry AND phone IN (@other, @bare, @otherBare, @whole))
            ORDER BY countryId <> @inCountry, phone <> @inPhone, phone <> @other LIMIT 1
            """, new { inPhone, inCountry, inExceptAccount, bare, other = OtherZero(inPhone), otherBare = OtherZero(bare), whole = prefix + (inPhone.StartsWith('0') ? inPhone[1..] : inPhone) });
    }

    static string OtherZero(string inPhone) => inPhone.StartsWith('0') ? inPhone[1..] : "0" + inPhone;

    /// <summary>Another account has it than the one that is signed in.</summary>
    public static bool IsTaken(Call inCall, string inPhone, int inCountry) => inPhone != inCall.User.phone && Find(inCall.Db, inPhone, inCountry, inCall.User.id) is not null;

    public static bool IsValid(string inPhone, int inCountry) =>
        inPhone.All(char.IsAsciiDigit) && (inCountry == FirstCountry ? inPhone.Length == 8 : inPhone.Length is >= FewestDigits and <= 14);

    public static void DemandNew(string inPhone, int inCountry)
    {
        if (!IsValid(inPhone, inCountry))
            throw Refused.Value();
    }
}
