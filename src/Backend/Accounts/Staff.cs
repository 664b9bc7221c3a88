namespace Norvel.Backend.Accounts;

/// <summary>The accounts of authors: exactly those in the accounts file, with the passwords written there.</summary>
static class Staff
{
    public static void Sync(Db inDb, List<StaffAccount> inNamed)
    {
        var known = inDb.Query<Known>("SELECT id, username, password FROM users WHERE role = 3").ToDictionary(static one => one.username);
        // Lessons that a deleted author wrote belong to the course and stay.
        inDb.Execute("DELETE FROM users WHERE id IN @gone", new { gone = known.Values.ExceptBy(inNamed.Select(static one => one.username), static one => one.username).Select(static one => one.id) });
        // Hashing is slow by design, so all passwords are hashed in parallel.
        var changed = inNamed.AsParallel().Where(one => !known.TryGetValue(one.username, out var before) || Passwords.Hash(one.password, before.password) != before.password)
            .ToDictionary(static one => one.username, static one => Passwords.Hash(one.password));
        foreach (var one in inNamed)
        {
            var id = known.TryGetValue(one.username, out var before) ? before.id : inDb.Insert("users", new User { role = Role.Staff, username = one.username });
            inDb.Execute("UPDATE users SET fullName = @fullName WHERE id = @id AND fullName <> @fullName", new { id, one.fullName });
            if (changed.TryGetValue(one.username, out var hash))
                inDb.Execute("""
                    UPDATE users SET password = @hash WHERE id = @id;
                    DELETE FROM tokens WHERE userId = @id;
                    DELETE FROM knownDevices WHERE userId = @id;
                    DELETE FROM attempts WHERE account = @account
                    """, new { id, hash, account = "staff " + one.username });
        }
    }

    sealed class Known
    {
        public int id = 0;
        public string username = "", password = "";
    }
}
