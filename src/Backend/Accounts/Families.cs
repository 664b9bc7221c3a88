using System.Text.Json;

namespace Norvel.Backend.Accounts;

/// <summary>
/// Adds new families to a common back-end, deletes parents and pupils, and carries out the options --code and --remove of administrators. The back-end may
/// be running meanwhile.
/// </summary>
static class Families
{
    // A parent says the number with or without the prefix, so it is looked for in all countries.
    const string HasNumber = "IN (SELECT fullPhone(@digits, json ->> 'countryPhonePrefix') FROM documents WHERE kind = 'countries')";

    /// <summary>The line for a user in the list of deleted users. After a restore, new users get ids that others had, so the id alone isn't enough.</summary>
    const string ListEntry = "id || ' ' || createdAt";

    /// <summary>
    /// Adds the families of a changed accounts file to a common back-end, unless one of them has an account: an old file would bring back families that have
    /// left. A family's own back-end adds none, because the file there contains the sample families. Returns a sentence for the log.
    /// </summary>
    public static string? Add(Db inDb, AccountsFile inFile, string inPath, string inNow, bool inIsShared)
    {
        var known = inFile.parents.FindAll(family => Phones.Owner(inDb, Seeding.PhoneOf(inDb, family)) is not null);
        var unknown = inFile.parents.Count - known.Count;
        if (unknown == 0)
            return null;
        if (!inIsShared)
            return $"Families in {inPath} that are ignored, because the server has data already: {unknown}. They can sign up in the program.";
        if (known.Count > 0)
            return $"Families in {inPath} that are ignored, because others there have accounts already: {unknown}. To add new families, leave only them in the file. "
                + $"These have accounts: {string.Join(", ", known.Select(static family => family.phone))}.";
        try { new Seeding(inDb, inNow).Add(inFile, inPath); }
        catch (JsonException fault) { return $"No family was added.\n{fault.Message}"; }
        return $"New families: {unknown}. Now set \"parents\" to [] in {inPath}.";
    }

    /// <summary>Opens the code that a parent has asked for, so that it works for ten minutes from now on. Returns the sentence to print.</summary>
    public static string TellCode(string inFolder, string inNumber, TimeProvider inTime) => Change(inFolder, db =>
    {
        var phone = FindNumber(db, "SELECT DISTINCT phone FROM codes WHERE usedAt = '' AND phone " + HasNumber, inNumber,
            "Within the last week, nobody has asked for a code with this number");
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
        db.WipeAfterwards(Delete(db, parent.id));
        return $"Removed: {string.Concat(string.Join(", ", names.Prepend(phone)).Where(static letter => !char.IsControl(letter)))}.";
    });

    /// <summary>Deletes a parent with the children, or a single pupil, with all data about them.</summary>
    public static void Delete(Call inCall, User inUser) => inCall.Db.WipeAfterwards(Delete(inCall.Db, inUser.id));

    /// <summary>Returns a line for each deleted user, for <see cref="Db.WipeAfterwards"/>.</summary>
    static List<string> Delete(Db inDb, int inUser)
    {
        inDb.Execute("""
            DELETE FROM codes WHERE phone = (SELECT fullPhone FROM users WHERE id = @inUser);
            DELETE FROM sms WHERE phone = (SELECT fullPhone FROM users WHERE id = @inUser);
            DELETE FROM logs WHERE userId = @inUser OR studentId IN (SELECT id FROM users WHERE @inUser IN (id, parentId));
            DELETE FROM outages WHERE userId = @inUser;
            UPDATE tokens SET currentPupil = 0 WHERE currentPupil = @inUser
            """, new { inUser });
        return inDb.Query<string>($"DELETE FROM users WHERE @inUser IN (id, parentId) RETURNING {ListEntry}", new { inUser });
    }

    /// <summary>Deletes the users who were deleted before and have come back with a restored backup.</summary>
    public static void DeleteAgain(Store inStore)
    {
        // The server creates the list at its first start: it couldn't open one that root has created with --remove.
        PrivateFile.Open(inStore.DeletedUsers).Dispose();
        inStore.Do(db =>
        {
            var deleted = File.ReadLines(inStore.DeletedUsers).ToHashSet();
            foreach (var line in db.Query<string>($"SELECT {ListEntry} FROM users").Where(deleted.Contains))
            {
                Delete(db, int.Parse(line.Split(' ')[0], CultureInfo.InvariantCulture));
                // Emptying the log needs room on the disk, so a start without such users doesn't do it.
                db.WipeAfterwards();
            }
        });
    }

    static string Change(string inFolder, Func<Db, string> inWork)
    {
        var file = Path.Combine(inFolder, "backend.db");
        if (!File.Exists(file))
            throw new FileNotFoundException($"{file} is missing. After --data, name the folder that the back-end uses.");
        using var store = new Store(file);
        return store.Do(inWork);
    }

    /// <summary>Returns the only number that the query finds, or refuses with a sentence for the administrator.</summary>
    static string FindNumber(Db inDb, string inSql, string inNumber, string inNone)
    {
        var digits = string.Concat(inNumber.Where(char.IsAsciiDigit));
        var phones = inDb.Query<string>(inSql, new { digits });
        // The administrator may repeat one of the numbers that the message below has shown.
        if (phones.Contains("+" + digits))
            return "+" + digits;
        return phones.Count == 1 ? phones[0]
            : throw new InvalidDataException(phones.Count == 0 ? $"{inNone}: {inNumber}" : $"Nothing was done. Which number is meant: {string.Join(", ", phones)}?");
    }
}
