/*
 * Checks that a store written by an earlier schema version still works once the present program
 * has upgraded it. Between two runs of the backend, each test puts an SQL dump in place of the
 * database, then sends requests to the upgraded store. GoOn does this for a whole dump and
 * compares the upgraded schema with a fresh one, while Take adds rows for a single case. Play
 * makes the dump of the present version, whose numbers GoOn expects, so these two must change
 * together.
 */
using System.Text;
using Dapper;
using Microsoft.Data.Sqlite;
using Norvel.Backend;
using Norvel.Backend.Accounts;
using Norvel.Backend.Storage;

namespace Norvel.Tests;

/// <summary>
/// The files in "earlier-versions" are real ones: each was written by a program that had its version, after a child had
/// played. Once people have stores of that version, they are never changed.
/// </summary>
public sealed class EarlierVersionTests : IAsyncLifetime
{
    // The files hold its hash.
    const string Device = "device-of-the-child";
    static readonly string Folder = Path.Combine(AppContext.BaseDirectory, "earlier-versions");

    readonly TestBackend backend = new();

    public ValueTask InitializeAsync() => backend.InitializeAsync();
    public ValueTask DisposeAsync() => backend.DisposeAsync();

    static string FileOf(int inVersion) => Path.Combine(Folder, $"version-{inVersion}.sql");

    /// <summary>
    /// Static fields are set in the order they are written, so this one has to stand below Folder,
    /// which it reads. The path climbs three folders, from the build output to the project.
    /// </summary>
    static readonly string TakeOver = $"take over the example that this run has written: cp tests/Backend.Tests/{Path.GetRelativePath(Path.Combine(AppContext.BaseDirectory, "../../.."), Folder)}/present.sql tests/Backend.Tests/earlier-versions/version-{Store.SchemaVersion}.sql";

    /// <summary>
    /// Range takes a count, not an end: with SchemaVersion 5, Range(2, 4) gives 2, 3, 4 and 5. A
    /// missing file of an earlier version therefore fails its test, while the present version is
    /// left out until its file exists, since the test below asks for it.
    /// </summary>
    public static TheoryData<int> Versions => [.. Enumerable.Range(2, Store.SchemaVersion - 1).Where(static version => version < Store.SchemaVersion || File.Exists(FileOf(version)))];

    [Theory]
    [MemberData(nameof(Versions))]
    public Task AFileOfAnEarlierVersionIsCarriedOn(int inVersion) => GoOn(FileOf(inVersion));

    /// <summary>Only a program of this version can write it: whoever begins the next one would miss it.</summary>
    [Fact]
    public async Task AFileOfThisVersionIsThereForThoseToCome()
    {
        var file = Path.Combine(Folder, "present.sql");
        await File.WriteAllTextAsync(file, await Play());
        await GoOn(file);
        Assert.True(File.Exists(FileOf(Store.SchemaVersion)), $"Version {Store.SchemaVersion} is new: {TakeOver}");
    }

    /// <summary>Until version 11 one phone could have several accounts, each with another spelling of it.</summary>
    [Fact]
    public async Task WhoeverGotInBeforeGetsInAgain()
    {
        (string Phone, int Country)[] families = [("612345678", 2), ("0612345678", 2), ("330612345678", 2), ("0033712345678", 2), ("213612345678", 4), ("3912345678", 16), ("20123456", 0)];
        // Every family is a copy of user 1001. The temporary table has no constraints, so id can
        // be NULL there, and SQLite gives the copy a new one on insertion. The fullName holds the
        // phone as it was written, which tells below whose account a login has opened. Four wrong
        // attempts are one fewer than the five that the next test sees refused.
        await Take(11, database =>
        {
            foreach (var (phone, country) in families)
                database.Execute("""
                    CREATE TEMP TABLE family AS SELECT * FROM users WHERE id = 1001;
                    UPDATE family SET id = NULL, phone = @phone, fullName = @phone, countryId = @country;
                    INSERT INTO users SELECT * FROM family;
                    DROP TABLE family;
                    INSERT INTO codes (phone, purpose, code, sentAt) VALUES (@phone, 'reset', '5678', @now);
                    INSERT INTO attempts (account, wrong, since) VALUES ('phone ' || @phone, 4, @now)
                    """, new { phone, country, now = Now });
        });
        foreach (var (phone, country) in families)
            foreach (var asked in new[] { country, 0 })
            {
                var answer = await backend.Form("POST /v3/auth/login", "", "phone", phone, "password", TestBackend.Password, "countryId", $"{asked}");
                Assert.Equal(phone, answer.Data.GetProperty("parent").Text("fullName"));
            }
        // What was under way goes on.
        Assert.Equal(200, (await backend.Form("POST /v3/auth/password-reset/reset", "", "phone", "3912345678", "countryId", "16", "token", "5678", "password", "5678")).Code);
    }

    /// <summary>In version 12 an Italian mobile number with a 0 before it was another one.</summary>
    [Fact]
    public async Task AnItalianFamilyThatWroteAZeroIsFoundWithoutIt()
    {
        // Codes and attempts name the account by its phone, so the upgrade has to rename them
        // along with the user.
        await Take(12, database => database.Execute("""
            UPDATE users SET phone = '03391234567', countryId = 16, fullPhone = '+3903391234567' WHERE id = 1001;
            INSERT INTO codes (phone, purpose, code, sentAt) VALUES ('+3903391234567', 'reset', '5678', @now);
            INSERT INTO attempts (account, wrong, since) VALUES ('phone +3903391234567', 5, @now)
            """, new { now = Now }));
        Task<Answer> Ask(string inRequest, params string[] inMore) => backend.Form(inRequest, "", ["phone", "3391234567", "countryId", "16", .. inMore]);
        // The order matters: the five attempts that were carried over block even the right
        // password, the code that was carried over still allows a reset, and the reset lifts the
        // block, so that the last login succeeds with the new password.
        Assert.Equal(429, (await Ask("POST /v3/auth/login", "password", TestBackend.Password)).Code);
        Assert.Equal(200, (await Ask("POST /v3/auth/password-reset/reset", "token", "5678", "password", "5678")).Code);
        Assert.Equal(200, (await Ask("POST /v3/auth/login", "password", "5678")).Code);
    }

    /// <summary>Another device brings its results when the program is a newer one. Of what was deleted earlier versions only noted that it had paid.</summary>
    [Fact]
    public async Task WhatWasFinishedThenPaysNoSecondTime()
    {
        // 601 and 602 are finished until ten hours from now, 604 is known only by its payment, and
        // 603 was paid five hours ago and begun anew two hours ago. The tokens are marked as just
        // used, because a device that was away for long would have to sign in again.
        await Take(12, database => database.Execute("""
            UPDATE scores SET canUpdate = 0, nextTimeResetAt = @next WHERE pupilId = 1011 AND exerciseId IN (601, 602);
            INSERT INTO payments (pupilId, number, isVoid) VALUES (1011, 'exercise 604', 0);
            -- Version 13: finished, and begun anew.
            INSERT INTO payments (pupilId, number, isVoid) VALUES (1011, 'exercise 603 ' || @before, 0), (1011, 'exercise 603 ' || @anew, 1);
            UPDATE tokens SET usedAt = @now
            """, new { now = Now, next = In(10), before = In(-5), anew = In(-2) }));
        // The age of a result is the difference between sentAt and endedAt: with inSecondsAgo
        // 10800, they are 10801 and 1. A result that takesBack earns nothing, hence the negation.
        async Task<bool> Pays(int inExercise, string inPayment, int inSecondsAgo = 0) => !(await backend.Form("POST /v3/students/1011/scores", Device, "sentAt", $"{1 + inSecondsAgo}",
            "scores[0]", $$"""{"exerciseId":{{inExercise}},"stars":3,"isDone":true,"canUpdate":false,"payment":"{{inPayment}}","endedAt":1}""")).Data.Flag("takesBack");
        Assert.Equal((false, false), (await Pays(601, "a"), await Pays(604, "b")));
        // Three hours ago lies between the payment and the new beginning, so "old" belongs to the
        // round already paid, while "new" ended after the new beginning and pays.
        Assert.Equal((false, true), (await Pays(603, "old", inSecondsAgo: 3 * 3600), await Pays(603, "new")));
        // 36060 seconds are ten hours and one minute, just past nextTimeResetAt, so 601 may pay
        // again.
        await backend.Dev("POST /dev/clock", """{"addSeconds":36060}""");
        Assert.True(await Pays(601, "c"));
        // Nor when its chapter has begun anew since.
        await backend.Form("POST /v2/students/1011/scores/chapters/301/reset", Device);
        // This result ended before the clock was moved, when 602 still counted as finished, so
        // resetting the chapter afterwards doesn't make it pay.
        Assert.False(await Pays(602, "d", inSecondsAgo: 36060));
    }

    string Now => In(0);

    string In(int inHours) => backend.Time.GetUtcNow().AddHours(inHours).ToString("yyyy-MM-ddTHH:mm:ssZ");

    /// <summary>Goes on with the file of an earlier version, in which more has happened.</summary>
    Task Take(int inVersion, Action<SqliteConnection> inMeanwhile) => backend.Restart(inMeanwhile: () =>
    {
        // The pattern also catches the -wal and -shm files that SQLite keeps beside a database.
        // Left behind, they would belong to a database that is gone.
        foreach (var file in Directory.GetFiles(backend.DataFolder, "backend.db*"))
            File.Delete(file);
        using var database = Open();
        database.Execute(File.ReadAllText(FileOf(inVersion)));
        inMeanwhile(database);
    });

    /// <summary>The game and the authoring tool open it at the same moment.</summary>
    async Task GoOn(string inFile)
    {
        var neighbour = Task.FromResult<BackendServer>(null!);
        var fresh = Shape();
        await backend.Restart(inMeanwhile: () =>
        {
            foreach (var file in Directory.GetFiles(backend.DataFolder, "backend.db*"))
                File.Delete(file);
            using (var database = Open())
            {
                database.Execute(File.ReadAllText(inFile));
                // A device that was away for long has to sign in again.
                database.Execute("PRAGMA journal_mode = WAL; UPDATE tokens SET usedAt = strftime('%Y-%m-%dT%H:%M:%SZ')");
            }
            // Started without waiting for it, so that two servers open the old file at about the
            // same time and both have to cope with the upgrade.
            neighbour = Task.Run(() => BackendServer.StartAsync(TestBackend.Options(0, backend.DataFolder)));
        });
        await using var other = await neighbour;
        var carriedOn = Shape();
        Assert.True(fresh.SequenceEqual(carriedOn), $"Schema.sql and the steps to it differ: {string.Join(", ", fresh.Except(carriedOn).Union(carriedOn.Except(fresh)))}. "
            + $"If others have stores of version {Store.SchemaVersion} already, raise Store.SchemaVersion and write UpgradeFrom{Store.SchemaVersion}.sql. Else mend UpgradeFrom{Store.SchemaVersion - 1}.sql and {TakeOver}");

        // The device goes on where it was: two of its nine cakes shown but not reported, half a minute reported already.
        for (var i = 0; i < 2; i++)
            await backend.Form("POST /v2/students/1002/achievements", Device, "cakes", "3", "report", "next", "timeIncrement", "40");
        await backend.Form("POST /v2/students/1002/tumbo", Device, "cakes", "10");
        var own = await Ask("/v3/students/1002/achievements");
        // Play left 7 cakes after the meal, then showed 9 without reporting the other 2. The
        // report of 3 includes them, and sent twice under one name it counts once: 7 + 3 = 10.
        Assert.Equal((10, 35, 1540), (own.Int("cakes"), own.Int("coins"), own.Int("totalTime")));
        Assert.Equal((6, 3, 2), (own.Int("stars"), own.Int("mostQuestions"), own.Int("finishedChapters")));
        var brother = await Ask("/v3/students/1011/achievements");
        Assert.Equal((5, 2, 1), (brother.Int("stars"), brother.Int("mostQuestions"), brother.Int("finishedChapters")));
        var contest = (await backend.Send("GET /v2/students/1002/competitions", Device)).Json.GetProperty("currentCompetition");
        Assert.Equal([60, 60, 50, 15], contest.List("winners").Select(winner => winner.Int("score")));
        Assert.Equal("Straw hat", (await Ask("/v3/students/1002/tumbo?happiness=-1&energy-1")).List("equippedItems").Single().Text("name"));
        Assert.Equal(2, (await Ask("/v3/students/1002/subjects")).GetArrayLength());
        await backend.Form("POST /v3/support/conversation", Device, "message", "Hello", "number", "a");
        Assert.Equal(["Hello", "Is there a second exam?"], (await Ask("/v3/support/conversation")).List("messages").Select(message => message.Text("message")));
    }

    /// <summary>What children and others do before the next version comes, and all that is stored then.</summary>
    async Task<string> Play()
    {
        var (own, staff) = (await backend.SignIn(), await backend.SignInStaff());
        async Task<Answer> Send(string inRequest, params string[] inForm)
        {
            var answer = await backend.Form(inRequest, own, inForm);
            Assert.Equal(200, answer.Code);
            return answer;
        }

        // The brother is new and finishes a chapter.
        var brother = (await Send("POST /v3/students", "fullName", "Sami Haddad", "gender", "1", "birthDate", "2016-02-03", "school", "Jasmine School", "levelId", "5")).Data.Int("id");
        foreach (var (exercise, stars) in new[] { (601, 3), (602, 2) })
            await Send($"POST /v3/students/{brother}/scores", "scores[0]", $$"""{"exerciseId":{{exercise}},"stars":{{stars}},"isDone":true,"canUpdate":false,"payment":"{{exercise}}"}""");
        await Send($"POST /v2/students/{brother}/achievements", "timeIncrement", "150", "cakes", "2", "finishedChapters", "1", "report", "first");
        // A present, a hat, a cake eaten, a sister in her new year, a question to support, a word from an author.
        await Send("POST /v2/students/1002/reward/11/collect");
        await Send("POST /v2/students/1002/tumbo-item/71/attach");
        await Send("POST /v2/students/1002/tumbo/items/equip", "selectedItems[0]", "71");
        await Send("POST /v2/students/1002/in-app-notifications/1/seen");
        await Send("GET /v3/students/1002/achievements");
        await Send("POST /v2/students/1002/tumbo", "cakes", "7", "spending", "a", "spentCakes", "1", "spentDonuts", "0", "happiness", "90", "energy", "85.5");
        await Send("POST /v3/students/1003/update-level", "newLevelId", "5", "password", TestBackend.Password);
        await Send("POST /v3/support/conversation", "message", "Is there a second exam?", "number", "first");
        await backend.Form("PUT /v2/questions/702", staff, "hint", "Listen to them.");
        // Half a minute is reported, two more cakes are only shown.
        await Send("GET /v3/students/1002/achievements");
        await Send("POST /v2/students/1002/achievements", "timeIncrement", "30", "report", "last");
        await Send("POST /v2/students/1002/tumbo", "cakes", "9", "spending", "a", "spentCakes", "1", "spentDonuts", "0");

        using var database = Open();
        var text = new StringBuilder("PRAGMA foreign_keys = OFF;\nBEGIN;\n");
        // Triggers last: what they do has been done.
        foreach (var (type, name, sql) in database.Query<(string, string, string)>("SELECT type, name, sql FROM sqlite_schema WHERE sql IS NOT NULL ORDER BY type <> 'table', type = 'trigger', rootpage").ToList())
        {
            // SQLite makes sqlite_sequence itself along with the first AUTOINCREMENT table and
            // lets no statement create it, so the dump empties it and puts its rows back.
            text.Append(name == "sqlite_sequence" ? $"DELETE FROM {name}" : sql).Append(";\n");
            if (type != "table")
                continue;
            // For the columns id and name this builds quote([id]) || ',' || quote([name]), so that
            // SQLite itself writes each row as literals. A NULL becomes the word NULL instead of
            // making the whole row NULL.
            var values = string.Join(" || ',' || ", database.Query<string>("SELECT 'quote([' || name || '])' FROM pragma_table_info(@name)", new { name }));
            foreach (var row in database.Query<string>($"SELECT {values} FROM [{name}]"))
                text.Append($"INSERT INTO {name} VALUES({row});\n");
        }
        // The store holds a hash of the token, so exchanging the hash lets the fixed Device go on
        // with the dump. The user_version is no part of sqlite_schema and has to be written out
        // separately.
        return text.Replace(Tokens.Hash(own), Tokens.Hash(Device)).Append($"PRAGMA user_version = {Store.SchemaVersion};\nCOMMIT;\n").ToString();
    }

    async Task<System.Text.Json.JsonElement> Ask(string inPath) => (await backend.Send("GET " + inPath, Device)).Data;

    SqliteConnection Open() => new($"Data Source={backend.DataFolder}/backend.db;Pooling=False");

    List<string> Shape()
    {
        using var database = Open();
        database.Open();
        return Store.ShapeOf(database);
    }
}
