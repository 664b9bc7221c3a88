namespace Norvel.Backend.Accounts;

/// <summary>What administrators do for a family with the options --code and --remove. The back-end may be running meanwhile.</summary>
static class Families
{
    // A parent says the number with or without the prefix, so it is looked for in all countries.
    const string HasNumber = "IN (SELECT fullPhone(@digits, json ->> 'countryPhonePrefix') FROM documents WHERE kind = 'countries')";

    /// <summary>Opens the code that a parent has asked for, so that it works for ten minutes from now on. Returns the sentence to print.</summary>
    public static string TellCode(string inFolder, string inNumber, TimeProvider inTime) => Change(inFolder, db =>
    {
        var phone = FindNumber(db, "SELECT DISTINCT phone FROM codes WHERE usedAt = '' AND phone " + HasNumber, inNumber,
            "Within the last hour, nobody has asked for a code with this number");
        var code = db.First<string>("""
            UPDATE codes SET isTold = 1, wrong = 0, sentAt = @now
            WHERE phone = @phone AND purpose = (SELECT purpose FROM codes WHERE phone = @phone AND usedAt = '' ORDER BY sentAt DESC LIMIT 1) RETURNING code
            """, new { phone, now = Clock.Text(inTime.GetUtcNow().UtcDateTime) });
        return $"The code for {phone} is {code}. It works for ten minutes.";
    });

    /// <summary>Deletes a family with all its data. Returns the sentence to print, with the number and the names.</summary>
    public static string Remove(string inFolder, string inNumber) => Change(inFolder, db =>
    {
        var phone = FindNumber(db, "SELECT fullPhone FROM users WHERE role = 1 AND fullPhone " + HasNumber, inNumber, "No family has this number");
        var parent = db.First<User>("SELECT * FROM users WHERE role = 1 AND fullPhone = @phone", new { phone })!;
        // A family that has just signed up has no names yet.
        var names = db.Query<string>("SELECT fullName FROM users WHERE @id IN (id, parentId) AND fullName <> '' ORDER BY parentId, id", new { parent.id });
        Delete(db, parent);
        return $"Removed: {string.Concat(string.Join(", ", names.Prepend(phone)).Where(static letter => !char.IsControl(letter)))}.";
    });

    /// <summary>Deletes a parent's account, with the children and everything about them. Returns the ids of the parent and the children.</summary>
    public static List<int> Delete(Db inDb, User inParent)
    {
        Codes.DeleteOf(inDb, Phone.Of(inParent));
        inDb.Execute("""
            DELETE FROM logs WHERE userId = @id OR studentId IN (SELECT id FROM users WHERE parentId = @id);
            DELETE FROM outages WHERE userId = @id
            """, new { inParent.id });
        return inDb.Query<int>("DELETE FROM users WHERE @id IN (id, parentId) RETURNING id", new { inParent.id });
    }

    static string Change(string inFolder, Func<Db, string> inWork)
    {
        var file = Path.Combine(inFolder, "backend.db");
        if (!File.Exists(file))
            throw new FileNotFoundException($"{file} is missing. After --data, name the folder that the back-end uses.");
        using var store = new Store(file);
        var done = store.Do(inWork);
        store.Wipe();
        return done;
    }

    /// <summary>Returns the only number that the query finds, or refuses with a sentence for the administrator.</summary>
    static string FindNumber(Db inDb, string inSql, string inNumber, string inNone)
    {
        var phones = inDb.Query<string>(inSql, new { digits = string.Concat(inNumber.Where(char.IsAsciiDigit)) });
        return phones.Count == 1 ? phones[0]
            : throw new InvalidDataException(phones.Count == 0 ? $"{inNone}: {inNumber}" : $"Nothing was done. Which number is meant: {string.Join(", ", phones)}?");
    }
}
