using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using Dapper;
using Microsoft.Data.Sqlite;
using Norvel.Backend;
using Norvel.Backend.Accounts;
using Norvel.Backend.Storage;

namespace Norvel.Tests;

public sealed class StoreTests : IAsyncLifetime
{
    readonly TestBackend backend = new();

    public ValueTask InitializeAsync() => backend.InitializeAsync();
    public ValueTask DisposeAsync() => backend.DisposeAsync();

    string PathOf(string inFile) => Path.Combine(backend.DataFolder, inFile);

    /// <summary>After the first start the accounts are in the database, so a missing or damaged accounts file does no harm.</summary>
    [Theory]
    [InlineData("{ \"devKey\": \"for te")]
    [InlineData(null)]
    public async Task AFilledDatabaseNeedsNoAccountsFile(string? inContent)
    {
        await backend.Restart(inMeanwhile: () =>
        {
            File.Delete(PathOf("accounts.json"));
            if (inContent is not null)
                File.WriteAllText(PathOf("accounts.json"), inContent);
        });
        Assert.Equal(2, (await backend.Send("GET /v3/students", await backend.SignIn())).Data.GetArrayLength());
        if (inContent is not null)
            Assert.Equal(inContent, await File.ReadAllTextAsync(PathOf("accounts.json")));
    }

    [Fact]
    public async Task AnEmptyAccountsFileIsReplacedAtTheNextStart()
    {
        await backend.Restart(inMeanwhile: () =>
        {
            File.WriteAllText(PathOf("accounts.json"), "");
            File.Delete(PathOf("backend.db"));
        });
        Assert.Equal(2, (await backend.Send("GET /v3/students", await backend.SignIn())).Data.GetArrayLength());
    }

    /// <summary>The accounts file is read only once, so all mistakes in it must show at once. Phone numbers may be written as the program shows them.</summary>
    [Theory]
    [InlineData("2000001", "4821", 3, "no such phone number")]
    [InlineData("", "4821", 3, "no such phone number")]
    [InlineData("2,00001E+07", "4821", 3, "the phone number may only contain the digits 0 to 9")]
    [InlineData("٢٠٠٠٠٠١١", "4821", 3, "the phone number may only contain the digits 0 to 9")]
    [InlineData("+216 20 000 012", "4821", 3, "another family")]
    [InlineData("20 000 011", "48210", 3, "four digits")]
    [InlineData("20 000 011", "4821", 4, "which has 3 (Year 3), 5 (Year 5)")]
    [InlineData("2000001", "48210", 4, "levelId 4 of the pupil \"Yasmine\"")]
    public async Task AWrongFamilyStopsTheFirstStartUntilItIsCorrected(string inPhone, string inPassword, int inLevel, string inFault)
    {
        void Write(string inPhone, string inPassword, int inLevel) => File.WriteAllText(PathOf("accounts.json"), $$"""
            { "parents": [
                { "phone": "20000012", "password": "4821" },
                { "phone": "{{inPhone}}", "password": "{{inPassword}}", "fullName": "Karim Mansour", "pupils": [{ "fullName": "Yasmine", "levelId": {{inLevel}} }] }
            ] }
            """);
        var fault = await Assert.ThrowsAsync<JsonException>(() => backend.Restart(inMeanwhile: () =>
        {
            File.Delete(PathOf("backend.db"));
            Write(inPhone, inPassword, inLevel);
        }));
        Assert.StartsWith($"""{PathOf("accounts.json")}: family "Karim Mansour", phone "{inPhone}": """, fault.Message);
        Assert.Contains(inFault, fault.Message);

        await backend.Restart(inMeanwhile: () => Write("+216 20 000 011", "4821", 5));
        var pupil = (await backend.Send("GET /v3/students", await backend.SignIn("20000011", "4821"))).Data[0];
        // The school has just chosen the year, so the hub doesn't ask about the next one.
        Assert.Equal((5, true), (pupil.Int("levelId"), pupil.Flag("levelUpdated")));
    }

    /// <summary>Each slip is named with its line, before anything is stored. Blanks and commas too many don't matter.</summary>
    [Theory]
    [InlineData("{ \"families\": [] }", "Line 1: the name \"families\"")]
    [InlineData("{ \"parents\": [\n{ \"phone\": 20000011, \"password\": \"4821\" }] }", "Line 2: the value of \"phone\"")]
    [InlineData("{ \"parents\": [\n{ \"phone\": \"20000011\", \"password\": \"4821\", \"pupils\": null }] }", "Line 2: the value of \"pupils\"")]
    [InlineData("{ \"parents\": [\n\n{ \"phone\": \"20000011\" \"password\": \"4821\" }] }", "Line 3: a comma")]
    [InlineData("{ \"staff\": [{ \"username\": \"a\", \"password\": \"\" }] }", "Everybody in \"staff\"")]
    [InlineData("{ \"staff\": [{ \"username\": \"a \", \"password\": \"x\" }, { \"username\": \"a\", \"password\": \"y\" }] }", "Everybody in \"staff\"")]
    [InlineData("{ \"staff\": [null] }", "null stands")]
    [InlineData("{ \"parents\": [{ \"phone\": \"20000011\", \"password\": \"4821\", \"pupils\": [null] }] }", "null stands")]
    [InlineData("{ \"staff\": [{ \"username\": \"hédi\", \"password\": \"x\" }] }", "Save it again with the encoding UTF-8.")]
    public async Task ASlipInTheAccountsFileIsNamed(string inContent, string inFault)
    {
        var fault = await Assert.ThrowsAsync<JsonException>(() => backend.Restart(inMeanwhile: () =>
        {
            File.Delete(PathOf("backend.db"));
            File.WriteAllText(PathOf("accounts.json"), inContent, Encoding.Latin1);
        }));
        Assert.StartsWith($"{PathOf("accounts.json")} can't be read. {inFault}", fault.Message);
        await backend.Restart(inMeanwhile: () => File.WriteAllText(PathOf("accounts.json"),
            "\uFEFF{ \"staff\": [{ \"username\": \"salma \", \"password\": \" long \", },], \"parents\": [{ \"phone\": \"20000011\", \"password\": \"4821\" }], }"));
        Assert.True((await backend.Send("GET /v3/auth/parent", await backend.SignIn("20000011", "4821"))).Data.Flag("verified"));
        Assert.Equal(200, (await backend.Form("POST /v2/auth/login/EDITOR", "", "username", "salma", "password", "long")).Code);
    }

    /// <summary>An administrator who has tried the file with one family must learn that the whole list comes too late.</summary>
    [Fact]
    public async Task FamiliesThatAreAddedToTheFileLaterAreReportedAsIgnored()
    {
        void Write(params string[] inPhones) => File.WriteAllText(PathOf("accounts.json"),
            $$"""{ "staff": [], "parents": [{{string.Join(", ", inPhones.Select(static phone => $$"""{ "phone": "{{phone}}", "password": "4821" }"""))}}] }""");
        await backend.Restart(inMeanwhile: () =>
        {
            File.Delete(PathOf("backend.db"));
            Write("20 000 011");
        });
        Assert.DoesNotContain("ignored", TestContext.Current.TestOutputHelper!.Output);
        await backend.Restart(inMeanwhile: () => Write("20000011", "20000012", "20000013"));
        Assert.Contains("are ignored, because the server has data already: 2.", TestContext.Current.TestOutputHelper!.Output);
    }

    /// <summary>A school may remove a year or a country from the course before the first start. The sample families of the program mustn't prevent that start.</summary>
    [Fact]
    public async Task TheSampleFamiliesFitEveryCourse()
    {
        await backend.Restart(course =>
        {
            var other = JsonNode.Parse(course)!;
            other["levels"]!.AsArray().RemoveAll(static level => (int)level!["id"]! == 5);
            foreach (var list in (string[])["subjects", "chapters", "labels", "countries"])
                other[list] = new JsonArray();
            return other.ToJsonString();
        }, () => File.Delete(PathOf("backend.db")));
        var children = (await backend.Send("GET /v3/students", await backend.SignIn())).Data;
        Assert.All(children.EnumerateArray(), static child => Assert.Equal(3, child.Int("levelId")));
    }

    [Fact]
    public async Task AdministratorsTellCodesAndRemoveFamiliesWhileTheServerRuns()
    {
        await backend.Restart(inAddress: new("https://lumora.school.example"), inDevKey: null);
        string Fault(Func<string> inCommand) => Assert.ThrowsAny<IOException>(inCommand).Message;
        Assert.Contains("nobody has asked", Assert.Throws<InvalidDataException>(() => Families.TellCode(backend.DataFolder, "20000099", backend.Time)).Message);
        await backend.Form("POST /v3/auth/check-phone", "", "phone", "20000099", "countryId", "1");
        // Strangers may have asked for codes for numbers of other countries that look like this one.
        for (var country = 2; country < 5; country++)
            await backend.Form("POST /v3/auth/check-phone", "", "phone", "21620000099", "countryId", $"{country}");
        string Tell(string inPhone = "+216 20 000 099") => Families.TellCode(backend.DataFolder, inPhone, backend.Time).Split("is ")[1][..4];
        Tell();
        // After an attack, the same code can be told again.
        await using (var database = new SqliteConnection($"Data Source={backend.DataFolder}/backend.db;Pooling=False"))
            database.Execute("UPDATE codes SET wrong = 500");
        var code = Tell();
        Assert.Equal(200, (await backend.Form("POST /v3/auth/register", "", "phone", "20000099", "password", code, "countryId", "1", "levelId", "5")).Code);

        // This parent has two codes: one to confirm the phone, and a later one for a new password.
        await backend.SignIn(TestBackend.Unverified);
        backend.Time.Pass(TimeSpan.FromMinutes(1));
        await backend.Form("POST /v3/auth/password-reset/create", "", "phone", TestBackend.Unverified);
        code = Tell(TestBackend.Unverified);
        Assert.Equal(200, (await backend.Form("POST /v3/auth/password-reset/reset", "", "phone", TestBackend.Unverified, "token", code, "password", code)).Code);

        Assert.Equal("Removed: +21620000001, Salma Haddad, Adam Haddad, Lina Haddad.", Families.Remove(backend.DataFolder, "0021620000001"));
        Assert.False(backend.Holds("Salma Haddad") || backend.Holds("Adam Haddad"));
        Assert.Equal(401, (await backend.Form("POST /v3/auth/login", "", "phone", TestBackend.Parent, "password", TestBackend.Password)).Code);
        Assert.Contains("No family", Assert.Throws<InvalidDataException>(() => Families.Remove(backend.DataFolder, TestBackend.Parent)).Message);
        Assert.Contains("missing", Fault(() => Families.Remove(PathOf("elsewhere"), TestBackend.Other)));
        Assert.False(Directory.Exists(PathOf("elsewhere")));
    }

    /// <summary>After an older copy was restored by mistake, a new child gets the id of another family's child, who is only in the right copy.</summary>
    [Fact]
    public async Task ARestoreBringsBackAllButDeletedUsers()
    {
        Task Restart(string? inCopy = null) => backend.Restart(inAddress: new("https://lumora.school.example"), inMeanwhile: () =>
        {
            if (inCopy != null)
                File.Copy(PathOf(inCopy), PathOf("backend.db"), overwrite: true);
        });
        void Copy(string inCopy)
        {
            using var database = new SqliteConnection($"Data Source={PathOf("backend.db")};Pooling=False");
            database.Execute("VACUUM INTO @copy", new { copy = PathOf(inCopy) });
        }
        async Task<int> Add(string inToken)
        {
            backend.Time.Pass(TimeSpan.FromMinutes(1));
            return (await backend.Form("POST /v3/students", inToken, "fullName", "Zied", "levelId", "3")).Data.Int("id");
        }
        async Task Delete(int inPupil, string inToken) =>
            Assert.Equal(200, (await backend.Form($"DELETE /v3/students/{inPupil}", inToken, "password", TestBackend.Password)).Code);
        async Task<IEnumerable<int>> Children(string inToken) => (await backend.Send("GET /v3/students", inToken)).Data.EnumerateArray().Select(static child => child.Int("id"));

        await Restart();
        var (own, other) = (await backend.SignIn(), await backend.SignIn(TestBackend.Other));
        await backend.Form("POST /v2/logs/store", own, "logs[0]", """{"message":"Adam Haddad"}""", "studentId", "1002");
        Copy("older");
        var child = await Add(own);
        Copy("right");
        await Restart("older");
        Assert.Equal(child, await Add(other));
        await Delete(child, other);
        // A power cut may leave half a line in the list.
        await File.AppendAllTextAsync(PathOf("backend.deleted"), "1003 20");
        await Delete(1002, own);
        Families.Remove(backend.DataFolder, TestBackend.Unverified);

        await Restart("right");
        Assert.Equal([1003, child], await Children(own));
        Assert.False(backend.Holds("Adam Haddad"));
        Assert.Contains("No family", Assert.Throws<InvalidDataException>(() => Families.Remove(backend.DataFolder, TestBackend.Unverified)).Message);
    }

    /// <summary>A server that created a new database beside a copy would have no results, and strangers could sign in with the sample accounts.</summary>
    [Fact]
    public async Task AServerWithoutItsFilesDoesNotBeginAnew()
    {
        Task<FileNotFoundException> Refused(Action inMeanwhile) =>
            Assert.ThrowsAsync<FileNotFoundException>(() => backend.Restart(inMeanwhile: inMeanwhile, inAddress: new("https://lumora.school.example")));

        Assert.StartsWith(PathOf("backend.db"), (await Refused(() => File.Move(PathOf("backend.db"), PathOf("copy.db")))).Message);
        var fault = await Refused(() =>
        {
            File.Delete(PathOf("copy.db"));
            File.Delete(PathOf("accounts.json"));
        });
        Assert.StartsWith(PathOf("accounts.json"), fault.Message);
        Assert.False(File.Exists(PathOf("accounts.json")));
    }

    /// <summary>Ids below 100 are reserved for the subjects of the course, even if it has none at first.</summary>
    [Fact]
    public async Task TheFirstSubjectOfAnEmptyCourseGetsNoReservedId()
    {
        await backend.Restart(course =>
        {
            var empty = JsonNode.Parse(course)!;
            foreach (var list in (string[])["subjects", "chapters", "labels"])
                empty[list] = new JsonArray();
            return empty.ToJsonString();
        }, () => File.Delete(PathOf("backend.db")));
        var subject = await backend.Form("POST /v3/subjects", await backend.SignInStaff(), "name", "Science", "levels[]", "3", "index", "1", "language", "fr");
        Assert.Equal(100, subject.Data.Int("id"));
    }

    [Fact]
    public async Task ChildrenWithoutAYearBeginInTheFirstOneThatStaffMakes()
    {
        await backend.Restart(course =>
        {
            var empty = JsonNode.Parse(course)!;
            foreach (var list in (string[])["levels", "subjects", "chapters"])
                empty[list] = new JsonArray();
            return empty.ToJsonString();
        }, () => File.Delete(PathOf("backend.db")));
        var staff = await backend.SignInStaff();
        var first = (await backend.Form("POST /v3/levels", staff, "name", "Year 1", "index", "1")).Data.Int("id");
        await backend.Form("POST /v3/levels", staff, "name", "Year 2", "index", "2");
        var children = (await backend.Send("GET /v3/students", await backend.SignIn())).Data;
        Assert.All(children.EnumerateArray(), child => Assert.Equal(first, child.Int("levelId")));
    }

    /// <summary>Only old files are deleted, because another process may be creating one at this moment. Copies that a user has put there stay.</summary>
    [Fact]
    public async Task FilesOfAnInterruptedFirstStartAreDeleted()
    {
        string[] own = ["backend.db.old", $"backend.db.{new string('a', 31)}", $"backend.db.{new string('b', 32)}"], left = [$"backend.db.{new string('a', 32)}", $"backend.db.{new string('a', 32)}-wal"];
        await backend.Restart(inMeanwhile: () =>
        {
            foreach (var name in own.Concat(left))
                File.WriteAllText(PathOf(name), "");
            foreach (var name in own[..2].Concat(left))
                File.SetLastWriteTimeUtc(PathOf(name), DateTime.UtcNow.AddHours(-1));
        });
        Assert.Equal([.. own.Concat(left).Select(name => own.Contains(name))], own.Concat(left).Select(name => File.Exists(PathOf(name))));
    }

    /// <summary>If a request finds damaged data, the program reports this instead of asking the user to try again and again.</summary>
    [Fact]
    public async Task DamagedDataAreReportedOnceARequestReadsThem()
    {
        var token = await backend.SignIn();
        await backend.Restart(inMeanwhile: () =>
        {
            using var database = new SqliteConnection($"Data Source={PathOf("backend.db")};Pooling=False");
            var (size, page) = database.QuerySingle<(int, int)>("SELECT page_size, rootpage FROM sqlite_schema, pragma_page_size WHERE name = 'fields'");
            database.Close();
            using var file = File.OpenWrite(PathOf("backend.db"));
            file.Position = size * (page - 1);
            file.Write(new byte[size]);
        });
        Assert.Equal(500, (await backend.Send("GET /v3/students/1002/chapters/301", token)).Code);
        Assert.True(backend.IsDamaged);
        // A server for many families says it at the start, before results are refused.
        Assert.Contains("is damaged. Restore your last backup", (await Assert.ThrowsAsync<InvalidDataException>(() => backend.Restart(inAddress: new("https://lumora.school.example")))).Message);
    }

    /// <summary>A newer program may upgrade the database while this server runs. Devices retry a request that gets the status 503.</summary>
    [Fact]
    public async Task NothingIsWrittenToADatabaseThatHasBecomeNewer()
    {
        var token = await backend.SignIn();
        using var newer = new SqliteConnection($"Data Source={PathOf("backend.db")};Pooling=False");
        newer.Open();
        newer.Execute("INSERT INTO sms (phone, purpose, code, sentAt) VALUES ('1', '', '1', '2020-01-01T00:00:00Z')");
        newer.Execute($"PRAGMA user_version = {Store.SchemaVersion + 1}");
        var before = newer.QuerySingle<long>("PRAGMA data_version");
        Assert.Equal(503, (await backend.Earn(token, inCakes: 1)).Code);
        Assert.Equal(503, (await backend.Send("GET /v3/auth/parent", token)).Code);
        // The server's own cleaning must not end the process either.
        backend.Time.Pass(TimeSpan.FromMinutes(2));
        Assert.Equal(before, newer.QuerySingle<long>("PRAGMA data_version"));

        newer.Execute($"PRAGMA user_version = {Store.SchemaVersion}");
        Assert.Equal(200, (await backend.Earn(token, inCakes: 1)).Code);
    }

    /// <summary>The damaged file isn't changed, because an expert may still be able to save data from it. An empty file once contained families, too.</summary>
    [Theory]
    [InlineData(0, 0)]
    [InlineData(0.5, 0)]
    [InlineData(1, 100)]
    public async Task ADamagedDatabaseIsLeftAsItIs(double inKept, int inOverwritten)
    {
        var damaged = Array.Empty<byte>();
        await Assert.ThrowsAnyAsync<Exception>(() => backend.Restart(inMeanwhile: () =>
        {
            damaged = File.ReadAllBytes(PathOf("backend.db"));
            damaged = damaged[..(int)(damaged.Length * inKept)];
            damaged.AsSpan(0, inOverwritten).Clear();
            File.WriteAllBytes(PathOf("backend.db"), damaged);
        }));
        Assert.Equal(damaged, await File.ReadAllBytesAsync(PathOf("backend.db")));
    }
}
