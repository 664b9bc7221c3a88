using Norvel.Data;

namespace Norvel.Backend.Accounts;

/// <summary>A number in its country: the digits as somebody wrote them, and the one way to write them by which phones are compared.</summary>
sealed record Phone(string Digits, int Country, string Full)
{
    public static Phone Of(User inParent) => new(inParent.phone, inParent.countryId, inParent.fullPhone);
}

static class Phones
{
    const int FirstCountry = 1;

    public static Phone Get(Db inDb, string inDigits, int inCountry) => new(inDigits, inCountry, PhoneSpelling.Full(inDigits,
        inDb.First<string>("SELECT json ->> 'countryPhonePrefix' FROM documents WHERE kind = 'countries' AND id = @inCountry", new { inCountry }) ?? ""));

    /// <summary>
    /// The phone that a request is about. Some don't say its country: then it is the caller's own, or that of the oldest account with
    /// these digits, for nobody who signs up later may take its place.
    /// </summary>
    public static Phone Read(Call inCall, Form inForm)
    {
        var (digits, country) = (inForm.Text("phone"), inForm.Number("countryId", 0));
        if (country == 0)
            country = (inCall.Visitor is { } self && self.phone == digits ? self : Elsewhere(inCall.Db, digits))?.countryId ?? FirstCountry;
        return Get(inCall.Db, digits, country);
    }

    public static User? Owner(Db inDb, Phone inPhone) => inDb.First<User>("SELECT * FROM users WHERE role = 1 AND fullPhone = @Full", inPhone);

    /// <summary>The oldest account with this number in any country; first those that write it just so.</summary>
    public static User? Elsewhere(Db inDb, string inDigits) => inDb.First<User>("""
        SELECT * FROM users WHERE role = 1 AND fullPhone IN (SELECT fullPhone(@inDigits, json ->> 'countryPhonePrefix') FROM documents WHERE kind = 'countries')
        ORDER BY phone <> @inDigits, id LIMIT 1
        """, new { inDigits });

    /// <summary>Another account has it than the one that is signed in.</summary>
    public static bool IsTaken(Call inCall, Phone inPhone) => Owner(inCall.Db, inPhone) is { } owner && owner.id != inCall.User.id;

    public static bool IsValid(Phone inPhone) => inPhone.Digits.All(char.IsAsciiDigit)
        // +216 and eight digits. Elsewhere numbers are not equally long.
        && (inPhone.Country == FirstCountry ? inPhone.Full.Length == 12 : inPhone.Digits.Length is >= 6 and <= 14 && inPhone.Full.StartsWith('+'));

    public static void DemandNew(Phone inPhone)
    {
        if (!IsValid(inPhone))
            throw Refused.Value();
    }
}
