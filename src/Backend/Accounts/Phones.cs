using Norvel.Data;

namespace Norvel.Backend.Accounts;

/// <summary>A phone number in its country: the digits as the user typed them, and the full international form by which phones are compared.</summary>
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
    /// The phone that a request is about. If the request names no country, it is the caller's own phone, or that of the oldest account with
    /// these digits: a parent who signs up later must not take its place.
    /// </summary>
    public static Phone Read(Call inCall, Form inForm)
    {
        var (digits, country) = (inForm.Text("phone"), inForm.Number("countryId", 0));
        if (country == 0)
            country = (inCall.Visitor is { } self && self.phone == digits ? self : Elsewhere(inCall.Db, digits))?.countryId ?? FirstCountry;
        return Get(inCall.Db, digits, country);
    }

    public static User? Owner(Db inDb, Phone inPhone) => inDb.First<User>("SELECT * FROM users WHERE role = 1 AND fullPhone = @Full", inPhone);

    /// <summary>The oldest account with this number in any country. Accounts whose parent typed exactly these digits come first.</summary>
    public static User? Elsewhere(Db inDb, string inDigits) => inDb.First<User>("""
        SELECT * FROM users WHERE role = 1 AND fullPhone IN (SELECT fullPhone(@inDigits, json ->> 'countryPhonePrefix') FROM documents WHERE kind = 'countries')
        ORDER BY phone <> @inDigits, id LIMIT 1
        """, new { inDigits });

    /// <summary>
    /// Finds the account with this phone for a caller who may be a stranger. On a common back-end, each address may ask about a limited number of phones
    /// (<see cref="Strangers"/>), because the response tells whether a family uses the program.
    /// </summary>
    /// <param name="inAlsoElsewhere">Whether an account with the same digits in another country is found, too.</param>
    public static User? Ask(Call inCall, Phone inPhone, bool inAlsoElsewhere = false)
    {
        var owner = Owner(inCall.Db, inPhone) ?? (inAlsoElsewhere ? Elsewhere(inCall.Db, inPhone.Digits) : null);
        Count(inCall, owner, Passwords.AccountOf(owner?.fullPhone ?? inPhone.Full));
        return owner;
    }

    /// <summary>True when the phone belongs to another account than the signed-in one.</summary>
    public static bool IsTaken(Call inCall, Phone inPhone)
    {
        var owner = Owner(inCall.Db, inPhone);
        // Under the name of the account, the right password would take the question back once the parent has this phone.
        Count(inCall, owner, "change to " + inPhone.Full);
        return owner is not null && owner.id != inCall.User.id;
    }

    /// <summary>Counts the first question about a phone. Devices that the account knows have a count of their own.</summary>
    static void Count(Call inCall, User? inOwner, string inQuestion)
    {
        if (inCall.Site.Strangers is not { } strangers || strangers.Count(inCall, inQuestion) > 0)
            return;
        if (Devices.IsKnown(inCall, inOwner?.id ?? 0))
            strangers.NotePhone(inCall, inQuestion);
        else
        {
            strangers.Demand(inCall);
            strangers.Note(inCall, inQuestion);
        }
    }

    public static bool IsValid(Phone inPhone) => inPhone.Digits.All(char.IsAsciiDigit)
        // Numbers in the first country are +216 and eight digits. In other countries their length varies.
        && (inPhone.Country == FirstCountry ? inPhone.Full.Length == 12 : inPhone.Digits.Length is >= 6 and <= 14 && inPhone.Full.StartsWith('+'));

    public static void DemandNew(Phone inPhone)
    {
        if (!IsValid(inPhone))
            throw Refused.Value();
    }
}
