/*
 * Sends sign-in, sign-up, password and token requests to a test backend and checks the status
 * codes, keys and data that come back. Status 401 stands for a refused password or token, 422 for
 * refused input and 429 for a limit that has been reached. A test changes the state of its own
 * backend step by step: the device and sender set on it hold for the requests that follow, while
 * restarts and a movable clock show what lasts and what expires. The steps therefore depend on
 * their order, even inside a tuple, whose calls run from left to right.
 */
using System.Text.Json;
using Dapper;
using Microsoft.Data.Sqlite;

namespace Norvel.Tests;

public sealed class SignInTests : IAsyncLifetime
{
    /// <summary>
    /// Users get a "seal" only after a restart with this address, as the test of the families' keys
    /// shows. The tests of keys, known devices and limits per address therefore begin with such a
    /// restart.
    /// </summary>
    static readonly Uri Common = new("https://lumora.school.example/k7fq2x9m");

    /// <summary>
    /// xUnit creates a new instance of this class for each test and each row of a theory, so a test
    /// doesn't start with the device, sender or clock that another one has set here.
    /// </summary>
    readonly TestBackend backend = new();

    /// <summary>
    /// xUnit awaits this before the test and DisposeAsync after it, so the tests can send requests
    /// at once.
    /// </summary>
    public ValueTask InitializeAsync() => backend.InitializeAsync();
    public ValueTask DisposeAsync() => backend.DisposeAsync();

    /// <summary>
    /// The empty second argument means that no token is sent. A call isn't a mere question: a wrong
    /// password raises the counts that lead to 429, and a right one clears those of the account.
    /// </summary>
    async Task<int> Try(string inPhone, string inPassword) => (await backend.Form("POST /v3/auth/login", "", "phone", inPhone, "password", inPassword)).Code;

    [Fact]
    public async Task FiveWrongPasswordsCloseTheAccountForAQuarterOfAnHour()
    {
        // Only those after the last right password count.
        for (var i = 0; i < 4; i++)
            Assert.Equal(401, await Try(TestBackend.Parent, "9999"));
        // Without this success, the first wrong password of the next loop would be the fifth in a
        // row, and the second would get 429 instead of 401.
        Assert.Equal(200, await Try(TestBackend.Parent, TestBackend.Password));
        // The fifth wrong password itself still gets 401. Only the request after it meets the
        // lock.
        for (var i = 0; i < 5; i++)
            Assert.Equal(401, await Try(TestBackend.Parent, "9999"));
        // The lock must outlast a restart, so it can't be held in memory alone.
        await backend.Restart();
        var closed = await backend.Form("POST /v3/auth/login", "", "phone", TestBackend.Parent, "password", TestBackend.Password);
        Assert.Equal(429, closed.Code);
        // A quarter of an hour is 900 seconds. The range leaves 100 seconds for the restart and
        // the requests since the lock began.
        Assert.InRange(closed.RetryAfter!.Value.TotalSeconds, 800, 900);
        // The lock belongs to one account, so another one still opens from the same place.
        Assert.Equal(200, await Try(TestBackend.Other, TestBackend.Password));

        // One second more than the longest possible wait of 900 seconds.
        await backend.Dev("POST /dev/clock", """{"addSeconds":901}""");
        Assert.Equal(200, await Try(TestBackend.Parent, TestBackend.Password));
    }

    /// <summary>
    /// Wrong passwords are counted apart for devices on which the account has signed in and for all
    /// others. This test moves "home" and "school" from one group to the other and checks which of
    /// them a lock reaches.
    /// </summary>
    [Fact]
    public async Task ADeviceThatTheAccountKnowsStaysOpenWhileStrangersGuess()
    {
        await backend.Restart(inAddress: Common);
        // Wrong passwords are counted from midnight on, which must not fall into this test.
        var now = backend.Time.GetUtcNow();
        // Moves the clock to the next midnight: at 22:30 it passes an hour and a half. The 100
        // minutes that pass further down then stay within one day.
        backend.Time.Pass(now.Date.AddDays(1) - now.DateTime);
        // One successful sign-in is what makes a device known to the account.
        foreach (var device in new[] { "home", "school" })
            Assert.Equal(200, await TryAt(device, TestBackend.Password));
        // The right password follows five wrong ones, and makes the device known again.
        await Guess("home");
        // The first sign-in shows that five wrong passwords on a known device don't lock the
        // account while nobody else guesses. The second shows that the device is still accepted
        // afterwards.
        Assert.Equal((200, 200), (await TryAt("home", TestBackend.Password), await TryAt("home", TestBackend.Password)));
        // Only the wrong passwords after the last right one count.
        await Guess("home", 4);
        // This splits eight wrong passwords into four and four. Without it the device would reach
        // five and share the strangers' lock below.
        Assert.Equal(200, await TryAt("home", TestBackend.Password));
        await Guess("home", 4);
        // These five come from no known device and close the account for such devices.
        await Guess();
        // "new" has the right password but was never used for this account, so it meets the lock
        // that the two known devices pass.
        Assert.Equal((429, 200, 200), (await TryAt("new", TestBackend.Password), await TryAt("home", TestBackend.Password), await TryAt("school", TestBackend.Password)));

        // Five wrong passwords end that, even slow ones. Otherwise the computers of a school could guess at all who have used them.
        for (var i = 0; i < 5; i++)
        {
            // The pauses of 20 minutes are longer than the lock of 15, so the count of a known
            // device must not start again merely because time has passed.
            Assert.Equal(401, await TryAt("school", "9999"));
            backend.Time.Pass(TimeSpan.FromMinutes(20));
        }
        // The 100 minutes since the last lock have ended it. Otherwise these guesses would get
        // 429, and the helper would fail.
        await Guess();
        Assert.Equal((429, 200), (await TryAt("school", TestBackend.Password), await TryAt("home", TestBackend.Password)));

        // The parent can sign in right after choosing a new password. The users of all other devices may know only the previous one.
        await backend.Form("POST /v3/auth/password-reset/create", "", "phone", TestBackend.Parent);
        // The newest message is the last in the list. Its code serves as the token of the reset
        // and, in this test, as the new password too.
        var code = (await backend.Dev("GET /dev/sms")).Json.EnumerateArray().Last().Text("code")!;
        // The reset has to come from this device, since it decides which one the account knows
        // afterwards.
        backend.Device = "school";
        Assert.Equal(200, (await backend.Form("POST /v3/auth/password-reset/reset", "", "phone", TestBackend.Parent, "token", code, "password", code)).Code);
        // The clock hasn't moved since the previous five guesses, yet these get 401 again, so the
        // earlier lock no longer holds after the reset.
        await Guess();
        // "home" was known until the reset and now counts as a stranger, even with the new
        // password. "school" had lost its place through wrong passwords and has regained it by
        // doing the reset.
        Assert.Equal((429, 429, 200), (await TryAt("new", code), await TryAt("home", code), await TryAt("school", code)));

        // Insists on 401 each time, so it also fails if an older lock is still in force or a new
        // one begins too early. An empty device stands for a stranger.
        async Task Guess(string inDevice = "", int inTimes = 5)
        {
            for (var i = 0; i < inTimes; i++)
                Assert.Equal(401, await TryAt(inDevice, "9999"));
        }

        // The device stays set after the call, so later requests that don't go through this helper
        // are sent from the last one used.
        Task<int> TryAt(string inDevice, string inPassword)
        {
            backend.Device = inDevice;
            return Try(TestBackend.Parent, inPassword);
        }
    }

    [Fact]
    public async Task OneAddressMayGuessAHundredTimesADay()
    {
        await backend.Restart(inAddress: Common);
        // The web server adds the last address. The caller may have invented those before it.
        backend.Sender = "198.51.100.1, 203.0.113.7";
        // The right password follows, so this one doesn't count.
        Assert.Equal((401, 200), (await Try(TestBackend.Other, "9999"), await Try(TestBackend.Other, TestBackend.Password)));
        // Makes "home" known to the parent before the address is used up. The last part of the
        // test needs one device that isn't a stranger.
        backend.Device = "home";
        Assert.Equal(200, await Try(TestBackend.Parent, TestBackend.Password));
        backend.Device = "";
        // Each guess uses another number, from 21000000 to 21000109, so no single account reaches
        // five wrong passwords and only the limit of the address can answer 429. The requests run
        // at the same time, so the count must also be exact when they overlap.
        var guesses = await Task.WhenAll(Enumerable.Range(0, 110).Select(i => Try($"{21_000_000 + i}", "9999")));
        Assert.Equal((100, 10), (guesses.Count(static code => code == 401), guesses.Count(static code => code == 429)));
        // Only the first address has changed. As the last one is what counts, even the right
        // password is still refused.
        backend.Sender = "198.51.100.2, 203.0.113.7";
        Assert.Equal(429, await Try(TestBackend.Parent, TestBackend.Password));
        // The responses to these would tell which phones have an account.
        foreach (var request in new[] { "check-phone", "password-reset/create" })
            Assert.Equal(429, (await backend.Form($"POST /v3/auth/{request}", "", "phone", TestBackend.Parent, "countryId", "1")).Code);
        // The family's own device at the same address isn't affected.
        backend.Device = "home";
        // Status 200 instead of 429 shows that a known device isn't held to the used-up limit of
        // its address.
        Assert.Equal(200, (await backend.Form("POST /v3/auth/check-phone", "", "phone", TestBackend.Parent, "countryId", "1")).Code);
        backend.Device = "";
        // A neighbouring address has its own count, so the same stranger without a device can sign
        // in from there.
        backend.Sender = "203.0.113.8";
        Assert.Equal(200, await Try(TestBackend.Parent, TestBackend.Password));
        backend.Sender = "203.0.113.7";
        // Back at the used-up address, the limit must be gone after a day.
        backend.Time.Pass(TimeSpan.FromDays(1));
        Assert.Equal(200, await Try(TestBackend.Parent, TestBackend.Password));
    }

    /// <summary>
    /// A pupil has copied the number of a computer on which many families have signed in, and the questions of the school's address are used up. On the
    /// same day, all families sign in one after the other at another computer.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task AKnownComputerMayAskTwentyTimesADay(bool inGuessesPasswords)
    {
        // Twenty-one families are one more than the daily allowance of a known device, so the last
        // one shows the limit. Both computers are known to all of them before the address is used
        // up.
        await backend.Restart(inAddress: Common);
        var now = backend.Time.GetUtcNow();
        // Starts the test at midnight, so that the day's counts don't begin anew between its
        // steps.
        backend.Time.Pass(now.Date.AddDays(1) - now.DateTime);
        var families = new Dictionary<string, string>();
        for (var i = 0; i < 21; i++)
        {
            backend.Device = "copied";
            var phone = $"{22_000_000 + i}";
            // The code of the sign-up is the family's password, and is kept for signing in later.
            families[phone] = (await SignUp(phone, "1")).Password;
            backend.Device = "class";
            Assert.Equal((200, 200), await Enter(phone));
        }
        // From here on, an answer to "copied" or "class" must come from the allowance of the
        // device itself, because the address has none left.
        await UseUpQuestions();

        // With false, 21 questions are asked, of which 20 are answered and 1 is refused. With
        // true, each family gets four wrong passwords, one fewer than would lock it: the first
        // five families use up the 20, and the other 64 of 84 tries are refused.
        backend.Device = "copied";
        var answers = new List<int>();
        foreach (var phone in families.Keys)
        {
            if (!inGuessesPasswords)
            {
                answers.Add(await Check(phone));
                continue;
            }
            for (var i = 0; i < 4; i++)
                answers.Add(await Try(phone, "no"));
            // The right password takes back only the question about the phone.
            await Enter(phone);
        }
        Assert.Equal((20, answers.Count - 20), (answers.Count(static code => code is 200 or 401), answers.Count(static code => code == 429)));
        // This is the last of the 21 families. Once the allowance is used up, even its right
        // password is refused on this device.
        Assert.Equal((429, 429), await Enter("22000020"));

        // This computer asks about 21 phones too, but a right password follows each question and
        // takes it back, so the allowance isn't used up.
        backend.Device = "class";
        foreach (var phone in families.Keys)
            Assert.Equal((200, 200), await Enter(phone));
        backend.Time.Pass(TimeSpan.FromDays(1));
        // The new day has also refilled the allowance of the address. Using it up again proves
        // that the device's own allowance has returned.
        await UseUpQuestions();
        backend.Device = "copied";
        Assert.Equal((200, 200), await Enter("22000020"));

        // Leaves the device empty, so the caller must set one afterwards. The answers in the loop
        // aren't checked, because earlier questions may already have used part of the hundred.
        // Only the refusal at the end matters.
        async Task UseUpQuestions()
        {
            backend.Device = "";
            for (var i = 0; i < 100; i++)
                await Check($"{23_000_000 + i}");
            Assert.Equal(429, await Check(TestBackend.Parent));
        }

        async Task<int> Check(string inPhone) => (await backend.Form("POST /v3/auth/check-phone", "", "phone", inPhone, "countryId", "1")).Code;
        // The question comes before the sign-in, which matters because only a right password that
        // follows takes the question back.
        async Task<(int, int)> Enter(string inPhone) => (await Check(inPhone), await Try(inPhone, families[inPhone]));
    }

    /// <summary>A provider may give a single line all addresses that begin with the same 48 bits.</summary>
    [Fact]
    public async Task AllAddressesOfOneLineShareTheirGuesses()
    {
        // The addresses differ in their fourth and last groups, for example 2001:db8:7:64::64 for
        // i = 100, but share the 48 bits of 2001:db8:7. They thus use up one allowance of 100, and
        // the 101st guess gets 429. 2001:db8:8::1 differs within the 48 bits and may still guess.
        await backend.Restart(inAddress: Common);
        var codes = new List<int>();
        for (var i = 0; i < 101; i++)
            codes.Add(await TryFrom($"2001:db8:7:{i:x}::{i:x}", $"{21_000_000 + i}"));
        Assert.Equal((100, 429, 401), (codes.Count(static code => code == 401), codes[^1], await TryFrom("2001:db8:8::1", "21000000")));

        Task<int> TryFrom(string inAddress, string inPhone)
        {
            backend.Sender = inAddress;
            return Try(inPhone, "9999");
        }
    }

    /// <summary>With another key, a family or an author couldn't read what their devices have stored.</summary>
    [Fact]
    public async Task EachFamilyHasAKeyThatStaysTheSame()
    {
        string[] users = [TestBackend.Parent, TestBackend.Other, "editor"];
        // Before the restart with the common address, no user has a key.
        Assert.All(await Keys(), static key => Assert.Null(key));
        await backend.Restart(inAddress: Common);
        var first = await Keys();
        Assert.All(first, static key => Assert.True(key is { key.Length: 64, oldUsers: > 1000 }));
        // No two of the users may share a key, and this includes the author.
        Assert.Equal(users.Length, first.Distinct().Count());
        // The key belongs in the answers about the user, not in those about the students.
        Assert.DoesNotContain("seal", (await backend.Send("GET /v3/students", await backend.SignIn())).Text);

        await backend.Restart(static course => course, inAddress: Common);
        // After 99 days key and oldUsers are both unchanged. Two days later oldUsers is 0, while
        // the key must still be the same, or stored data would become unreadable.
        backend.Time.Pass(TimeSpan.FromDays(99));
        Assert.Equal(first, await Keys());
        backend.Time.Pass(TimeSpan.FromDays(2));
        Assert.Equal(first.Select(static key => (key!.Value.key, 0)), (await Keys()).Select(static key => key!.Value));

        // No device stores older data of the users of a new database.
        await backend.Restart(inMeanwhile: () => Array.ForEach(Directory.GetFiles(backend.DataFolder, "backend.*"), File.Delete), inAddress: Common);
        Assert.All(await Keys(), static key => Assert.Equal(0, key!.Value.oldUsers));

        // Signs each user in and reads the user twice, from the answer to the sign-in and with the
        // new token. Distinct leaves one entry only if both agree, and Assert.Single fails
        // otherwise.
        async Task<List<(string key, int oldUsers)?>> Keys()
        {
            List<(string, int)?> keys = [];
            foreach (var user in users)
            {
                var answer = user == "editor" ? await backend.Form("POST /v2/auth/login/EDITOR", "", "username", user, "password", TestBackend.Password)
                    : await backend.Form("POST /v3/auth/login", "", "phone", user, "password", TestBackend.Password);
                // The sign-in of staff answers with the bare object, that of parents wraps it in
                // data.
                var result = user == "editor" ? answer.Json : answer.Data;
                var again = (await backend.Send("GET /v3/auth/parent", result.GetProperty("token").Text("token")!)).Data;
                keys.Add(Assert.Single(new[] { result.GetProperty("parent"), again }.Select(Read).Distinct()));
            }
            return keys;
        }

        // A user without a seal gives null, so a missing key differs from one whose oldUsers is 0.
        static (string, int)? Read(JsonElement inUser) => inUser.TryGetProperty("seal", out var seal) ? (seal.Text("key")!, seal.Int("oldUsers")) : null;
    }

    /// <summary>
    /// A server that has protected the families' data for a while begins to protect those of authors. Their devices still store unencrypted data, which must
    /// not be deleted.
    /// </summary>
    [Fact]
    public async Task TheDataOfAuthorsFromBeforeTheirProtectionCountAsOld()
    {
        // The first restart creates the records of the keys, which the second one then changes.
        await backend.Restart(inAddress: Common);
        await backend.Restart(inMeanwhile: () =>
        {
            // Without pooling, the connection lets go of the file as soon as it is disposed,
            // before the backend continues with it.
            using var database = new SqliteConnection($"Data Source={backend.DataFolder}/backend.db;Pooling=False");
            database.Open();
            // Leaves the record that the families use, with no old users, and deletes the other,
            // so that the backend has to make a new one for the authors.
            database.Execute("DELETE FROM documents WHERE kind = 'familySecret' AND id > 0; UPDATE documents SET json = json_set(json, '$.oldUsers', 0) WHERE kind = 'familySecret'");
        }, inAddress: Common);
        var author = (await backend.Send("GET /v3/auth/parent", await backend.SignInStaff())).Data;
        var parent = (await backend.Send("GET /v3/auth/parent", await backend.SignIn())).Data;
        // An author counts as old if oldUsers is at least the author's id. The value of the
        // families must stay 0, since their record wasn't new.
        Assert.Equal((true, 0), (author.GetProperty("seal").Int("oldUsers") >= author.Int("id"), parent.GetProperty("seal").Int("oldUsers")));
    }

    /// <summary>
    /// A restored backup lacks the families and authors that came later. The next ones get their ids, but must not be able to read what the computers of
    /// the school have stored for them.
    /// </summary>
    [Fact]
    public async Task AfterARestoreNoFamilyGetsTheKeyOfAnother()
    {
        await backend.Restart(inAddress: Common);
        var (file, backup) = (Path.Combine(backend.DataFolder, "backend.db"), Path.Combine(backend.DataFolder, "backup"));
        // The copy is made after the first restart, so the backup already has the records from
        // which keys are made. Otherwise different keys after the restore would prove little.
        await backend.Restart(inMeanwhile: () => File.Copy(file, backup), inAddress: Common);
        var lost = await SignUp("20000098");
        await backend.Restart(inMeanwhile: () => File.Copy(backup, file, overwrite: true), inAddress: Common);
        backend.Time.Pass(TimeSpan.FromHours(1));
        var next = await SignUp("20000099");
        // Equal ids are the condition for this test: if they differed, different keys would be no
        // surprise.
        Assert.Equal(lost.id, next.id);
        Assert.NotEqual(lost.key, next.key);

        // Each call goes back to the same backup and names a single author, so both authors get
        // the same next id.
        var (amal, nour) = (await Hire("أمل"), await Hire("نور"));
        Assert.Equal(amal.id, nour.id);
        Assert.NotEqual(amal.key, nour.key);

        async Task<(int id, string key)> Hire(string inName)
        {
            // In this raw string a single brace is plain JSON, and only double braces insert a
            // value.
            await backend.Restart(inMeanwhile: () =>
            {
                File.Copy(backup, file, overwrite: true);
                File.WriteAllText(Path.Combine(backend.DataFolder, "accounts.json"), $$"""{"staff":[{"username":"{{inName}}","password":"1234"}]}""");
            }, inAddress: Common);
            return Read((await backend.Form("POST /v2/auth/login/EDITOR", "", "username", inName, "password", "1234")).Json.GetProperty("parent"));
        }

        // Hides the class's method of the same name, because this test needs the key instead of
        // the password.
        async Task<(int id, string key)> SignUp(string inPhone)
        {
            var code = (await backend.Form("POST /v3/auth/check-phone", "", "phone", inPhone, "countryId", "1")).Data.Text("accessCode")!;
            return Read((await backend.Form("POST /v3/auth/register", "", "phone", inPhone, "countryId", "1", "password", code, "levelId", "3")).Data.GetProperty("parent"));
        }

        static (int, string) Read(JsonElement inUser) => (inUser.Int("id"), inUser.GetProperty("seal").Text("key")!);
    }

    [Fact]
    public async Task ACodeWorksOnceTheAdministratorHasReadItOut()
    {
        const string phone = "20000099";
        // Without a development key the answer holds "-" in place of the code, so the test has to
        // read the code from the database.
        await backend.Restart(inAddress: Common, inDevKey: null);
        Assert.Equal("-", await Check());
        var code = Change("SELECT code FROM codes");
        // A code that exists but hasn't been marked as told is neither confirmed nor accepted,
        // even if it is right.
        Assert.Equal(("-", 422), (await Check(code), await Register(code)));

        // Strangers who ask or guess don't void the code that the parent was told.
        Assert.Equal(code, Change("UPDATE codes SET isTold = 1 WHERE phone = '+21620000099' RETURNING code"));
        backend.Sender = "203.0.113.7";
        // Picks a code that differs from the real one in any case.
        var wrong = code == "1111" ? "2222" : "1111";
        for (var i = 0; i < 5; i++)
            Assert.Equal("-", await Check(wrong));
        // After five wrong codes this address is refused even with the right one, while asking for
        // another message still gets 201. Neither may change the code that was told.
        Assert.Equal((429, 201), (await Register(code), (await backend.Send($"GET /v3/auth/check-phone?phone={phone}")).Code));
        backend.Sender = "203.0.113.8";
        // From another address a wrong code is refused without using up the right one. The check
        // has to come before the registration, which creates the account.
        Assert.Equal((422, code, 200), (await Register(wrong), await Check(code), await Register(code)));

        // The same holds for a new password.
        async Task<int> Reset(string inCode) => (await backend.Form("POST /v3/auth/password-reset/reset", "", "phone", phone, "token", inCode, "password", inCode)).Code;
        Assert.Equal("-", (await backend.Form("POST /v3/auth/password-reset/create", "", "phone", phone)).Data.Text("accessCode"));
        code = Change("SELECT code FROM codes WHERE purpose = 'reset'");
        Assert.Equal(422, await Reset(code));
        Change("UPDATE codes SET isTold = 1");
        // Signing in with the code works only after the reset has made it the password, so the
        // order counts.
        Assert.Equal((200, 200), (await Reset(code), await Try(phone, code)));

        // Gives "-" unless the code sent along is the right one and has been told. Then it gives
        // the code itself.
        async Task<string?> Check(string inCode = "") => (await backend.Form("POST /v3/auth/check-phone", "", "phone", phone, "countryId", "1", "code", inCode)).Data.Text("accessCode");
        async Task<int> Register(string inCode) => (await backend.Form("POST /v3/auth/register", "", "phone", phone, "password", inCode, "countryId", "1", "levelId", "5")).Code;

        // Returns the first column of the first row, or an empty text if there is none, as for an
        // UPDATE without RETURNING.
        string Change(string inSql)
        {
            using var database = new SqliteConnection($"Data Source={backend.DataFolder}/backend.db;Pooling=False");
            database.Open();
            return database.ExecuteScalar<string>(inSql) ?? "";
        }
    }

    [Fact]
    public async Task LocksEndOnceAWrongClockIsCorrected()
    {
        const string phone = "20000099";
        async Task<int> CodesLeft() => (await backend.Form("POST /v3/auth/check-phone", "", "phone", phone, "countryId", "1")).Data.Int("resendSmsCount");
        // The lock and the used-up messages below are recorded a day in the future. If they held
        // until then, correcting the clock would leave the parent locked out for more than a day.
        await backend.Dev("POST /dev/clock", """{"addSeconds":86400}""");
        for (var i = 0; i < 5; i++)
            await Try(TestBackend.Parent, "9999");
        // Asks for the first code. The three requests in the loop then use up the repeats, which
        // leaves 0.
        await CodesLeft();
        for (var i = 0; i < 3; i++)
            await backend.Send($"GET /v3/auth/check-phone?phone={phone}");
        Assert.Equal((429, 0), (await Try(TestBackend.Parent, TestBackend.Password), await CodesLeft()));
        await backend.Dev("POST /dev/clock", """{"addSeconds":-86400}""");
        // Both limits are gone at once, and the number has all three repeats again.
        Assert.Equal((200, 3), (await Try(TestBackend.Parent, TestBackend.Password), await CodesLeft()));
    }

    [Theory]
    [InlineData("20000001' OR '1'='1")]
    [InlineData("' UNION SELECT id FROM users --")]
    [InlineData("../../accounts.json")]
    [InlineData("")]
    public async Task UnusualPhoneNumbersAreTreatedAsUnknown(string inPhone)
    {
        // The texts must reach the database as values and not as part of a query. Sign-in treats
        // them as an unknown phone, the check refuses them, and the two students are still there.
        Assert.Equal(401, await Try(inPhone, TestBackend.Password));
        Assert.Equal(422, (await backend.Form("POST /v3/auth/check-phone", "", "phone", inPhone, "countryId", "1")).Code);
        Assert.Equal(2, (await backend.Send("GET /v3/students", await backend.SignIn())).Data.GetArrayLength());
    }

    /// <summary>The account is found with or without a 0 before the number.</summary>
    [Fact]
    public async Task ANumberIsLookedForInItsOwnCountryFirst()
    {
        async Task<Answer> Check(string inPhone, string inCountry) => await backend.Form("POST /v3/auth/check-phone", "", "phone", inPhone, "countryId", inCountry);
        foreach (var (phone, country) in new[] { ("0612345678", "2"), ("612345678", "4") })
        {
            var code = (await Check(phone, country)).Data.Text("accessCode")!;
            Assert.Equal(200, (await backend.Form("POST /v3/auth/register", "", "phone", phone, "password", code, "countryId", country, "levelId", "5")).Code);
        }
        // Each question is spelled exactly like the other country's account. The answer must still
        // be the account of the country asked for, written as it was stored.
        Assert.Equal(("0612345678", "612345678"), ((await Check("612345678", "2")).Data.Text("phone"), (await Check("0612345678", "4")).Data.Text("phone")));
    }

    /// <summary>Signs a parent up and returns their id and password.</summary>
    async Task<(int Id, string Password)> SignUp(string inPhone, string inCountry)
    {
        // Works only for a phone without an account, since the answer holds no code for a known
        // one. Registration takes the code in the password field, so the code becomes the first
        // password.
        var code = (await backend.Form("POST /v3/auth/check-phone", "", "phone", inPhone, "countryId", inCountry)).Data.Text("accessCode")!;
        var made = await backend.Form("POST /v3/auth/register", "", "phone", inPhone, "password", code, "countryId", inCountry, "levelId", "5");
        return (made.Data.GetProperty("parent").Int("id"), code);
    }

    [Fact]
    public async Task FamiliesWithTheSameDigitsInTwoCountriesKeepApart()
    {
        const string phone = "612345678";
        // The order matters: the French family signs up first, and a request without a country is
        // later taken to mean it.
        var (french, algerian) = (await SignUp(phone, "2"), await SignUp(phone, "4"));
        Task<Answer> SignIn(string inPassword, params string[] inCountry) => backend.Form("POST /v3/auth/login", "", ["phone", phone, "password", inPassword, .. inCountry]);
        async Task<int> WhoSignsIn(string inPassword, params string[] inCountry) => (await SignIn(inPassword, inCountry)).Data.GetProperty("parent").Int("id");
        Assert.Equal((french.Id, algerian.Id), (await WhoSignsIn(french.Password, "countryId", "2"), await WhoSignsIn(algerian.Password, "countryId", "4")));
        // Older programs don't send the country with every request. Without it, the number belongs to the family that signed up first.
        Assert.Equal(french.Id, await WhoSignsIn(french.Password));

        // The token is fetched before the wrong passwords, because the lock then refuses this
        // family's sign-in.
        var token = (await SignIn(algerian.Password, "countryId", "4")).Data.GetProperty("token").Text("token")!;
        for (var i = 0; i < 5; i++)
            await SignIn("no", "countryId", "4");
        // The lock holds for the number in one country only, although the digits are the same.
        Assert.Equal((429, 200), ((await SignIn(algerian.Password, "countryId", "4")).Code, (await SignIn(french.Password, "countryId", "2")).Code));
        // Each family has its own codes. If a signed-in parent's request contains no country, it is about the parent's own phone.
        foreach (var (family, asking, country) in new[] { (french.Id, "", new[] { "countryId", "2" }), (algerian.Id, token, []), (algerian.Id, "", ["countryId", "4"]) })
        {
            Assert.Equal(201, (await backend.Form("POST /v3/auth/password-reset/create", asking, ["phone", phone, .. country])).Code);
            var code = (await backend.Dev("GET /dev/sms")).Json.EnumerateArray().Last().Text("code")!;
            Assert.Equal(200, (await backend.Form("POST /v3/auth/password-reset/reset", asking, ["phone", phone, "token", code, "password", code, .. country])).Code);
            // The id shows whose password has changed. The Algerian family can sign in here
            // without any wait, so the reset has also ended its lock.
            Assert.Equal(family, await WhoSignsIn(code, "countryId", family == french.Id ? "2" : "4"));
        }

        async Task<int> Move(string inPhone, string inCountry) =>
            (await backend.Form("POST /v3/auth/parent/update-phone", await backend.SignIn(), "newPhone", inPhone, "countryCode", inCountry, "password", TestBackend.Password)).Code;
        // The first two numbers belong to the families above, the second despite its extra 0. In
        // Italy nobody has the number, so the move succeeds.
        Assert.Equal((422, 422, 200), (await Move(phone, "DZ"), await Move("0" + phone, "FR"), await Move(phone, "IT")));
    }

    /// <summary>Many people write a 0 before a national number, and some write the country's prefix. In Italy the 0 is part of numbers that aren't mobile.</summary>
    [Theory]
    [InlineData("1", "20123456", "21620123456", true)]
    [InlineData("1", "21620123456", "20123456", true)]
    [InlineData("2", "330612345678", "0612345678", true)]
    [InlineData("2", "0612345678", "33612345678", true)]
    [InlineData("2", "0033612345678", "612345678", true)]
    [InlineData("16", "393912345678", "3912345678", true)]
    [InlineData("16", "390612345678", "0612345678", true)]
    [InlineData("16", "03391234567", "3391234567", true)]
    [InlineData("16", "3391234567", "3903391234567", true)]
    [InlineData("16", "0331234567", "331234567", false)]
    [InlineData("16", "12345678", "3912345678", false)]
    public async Task APhoneIsTheSameHoweverItIsWritten(string inCountry, string inStored, string inTyped, bool inIsSame)
    {
        await SignUp(inStored, inCountry);
        var check = (await backend.Form("POST /v3/auth/check-phone", "", "phone", inTyped, "countryId", inCountry)).Data;
        // A known number gives the stored spelling and no code, an unknown one an empty phone and
        // a code. For instance 0033612345678 without 0033 is 612345678, which is the stored
        // number, whereas 3912345678 is a whole Italian mobile number and not 12345678 with a
        // prefix.
        Assert.Equal((inIsSame ? inStored : "", inIsSame), (check.Text("phone"), check.Text("accessCode") == ""));
    }

    /// <summary>The computer may be set to another country than the family's.</summary>
    [Fact]
    public async Task AnAccountInAnotherCountryIsFoundBeforeACodeIsSent()
    {
        // Asks with country 2 although the account is in country 1. The last value tells whether
        // the answer contains a code.
        async Task<(string?, int, bool)> Check(string inPhone, params string[] inMore)
        {
            var check = (await backend.Form("POST /v3/auth/check-phone", "", ["phone", inPhone, "countryId", "2", .. inMore])).Data;
            return (check.Text("phone"), check.Int("countryId"), check.Text("accessCode") != "");
        }
        // The number needn't be written as in the account.
        foreach (var written in new[] { "", "0", "216" })
            Assert.Equal((TestBackend.Parent, 1, false), await Check(written + TestBackend.Parent, "elsewhere", "1"));
        // Must come before the next check, which treats the number as a new one in country 2 and
        // gives out a code.
        Assert.Empty((await backend.Dev("GET /dev/sms")).Json.EnumerateArray());
        Assert.Equal(("", 0, true), await Check(TestBackend.Parent));
    }

    [Fact]
    public async Task ATokenLastsOverARestartUntilItIsSignedOut()
    {
        var (phone, editor) = (await backend.SignIn(), await backend.SignInStaff());
        await backend.Restart();
        Assert.Equal("Salma Haddad", (await backend.Send("GET /v3/auth/parent", phone)).Data.Text("fullName"));
        Assert.Equal("editor", (await backend.Send("GET /v3/auth/parent", editor)).Data.Text("username"));

        Assert.Equal(200, (await backend.Send("POST /v3/auth/logout", phone)).Code);
        // Signing out twice is no error, so a program may repeat the request if it missed the
        // answer.
        Assert.Equal(200, (await backend.Send("POST /v3/auth/logout", phone)).Code);
        Assert.Equal(401, (await backend.Send("GET /v3/auth/parent", phone)).Code);
        // The author's token hasn't been used for 91 days, which is longer than it lasts.
        await backend.Dev("POST /dev/clock", $$"""{"addSeconds":{{91 * 24 * 3600}}}""");
        Assert.Equal(401, (await backend.Send("GET /v3/auth/parent", editor)).Code);
    }

    /// <summary>A token that was last used while the clock was ahead must not stay valid until that date.</summary>
    [Fact]
    public async Task ATokenExpiresAlthoughTheClockWasYearsAhead()
    {
        var other = await backend.SignIn();
        await Shift(1500);
        var ahead = await backend.SignInAnother();
        // The older token has expired at this date, but being refused must not delete it, because
        // it is needed again once the clock is right.
        Assert.Equal((401, 200), (await Ask(other), await Ask(ahead)));
        await Shift(-1500);
        Assert.Equal((401, 200), (await Ask(ahead), await Ask(other)));

        // With the clock two months ahead the token is still valid, but it doesn't last longer than others.
        await Shift(60);
        Assert.Equal(200, await Ask(other));
        await Shift(-60);
        Assert.Equal(200, await Ask(other));
        // Each use makes the token last longer.
        for (var i = 0; i < 2; i++)
        {
            // Two steps of 60 days make 120, more than a token lasts unused. It survives because
            // the request in between renews it, whereas the 91 days after the loop pass without
            // one.
            await Shift(60);
            Assert.Equal(200, await Ask(other));
        }
        await Shift(91);
        Assert.Equal(401, await Ask(other));

        async Task<int> Ask(string inToken) => (await backend.Send("GET /v3/auth/parent", inToken)).Code;
        // Shifts are relative and add up, and a negative number goes back.
        Task Shift(int inDays) => backend.Dev("POST /dev/clock", $$"""{"addSeconds":{{inDays * 24 * 3600}}}""");
    }

    /// <summary>A computer with an empty battery begins in 1970, and its clock is corrected a minute later.</summary>
    [Fact]
    public async Task AServerThatKeepsSignInsDoesSoWhateverTheClockSays()
    {
        var (own, signedOut) = (await backend.SignIn(), await backend.SignInAnother());
        await backend.Restart(inKeepsSignIns: true);
        await backend.Send("POST /v3/auth/logout", signedOut);
        // The shifts add up to 20,000 days back, then the present, then 100 days ahead, where an
        // unused token would normally have expired. The one that was signed out must not come back
        // at any of these dates.
        foreach (var days in new[] { -20_000, 20_000, 100 })
        {
            // The product is an int. 20,000 days are 1,728,000,000 seconds and still fit, but
            // 25,000 would overflow.
            await backend.Dev("POST /dev/clock", $$"""{"addSeconds":{{days * 24 * 3600}}}""");
            Assert.Equal((200, 401), ((await backend.Send("GET /v3/auth/parent", own)).Code, (await backend.Send("GET /v3/auth/parent", signedOut)).Code));
        }
    }

    /// <summary>The owner edits the accounts file and restarts the program. Authors whose password stays the same remain signed in.</summary>
    [Fact]
    public async Task StaffAreThoseOfTheAccountsFileAndSoAreTheirPasswords()
    {
        await Write("""[{"username":"editor","password":"1234"},{"username":"amal","password":"blue lamp"},{"username":"sami","password":"9"}]""");
        var (editor, amal, sami) = (await SignIn("editor", "1234"), await SignIn("amal", "blue lamp"), await SignIn("sami", "9"));
        // Gives Sami some work, to check later that it stays when his account is gone.
        Assert.Equal(200, (await backend.Form("POST /v2/exercises", sami.Token, "chapterId", "301", "title", "Written by Sami", "index", "9")).Code);
        // Locks Amal's account. The new password in the file must end the lock, or the sign-ins
        // below would get 429 instead of 401 and 200.
        for (var i = 0; i < 5; i++)
            Assert.Equal(401, (await SignIn("amal", "forgotten")).Code);

        await Write("""[{"username":"editor","password":"1234","fullName":"Nour"},{"username":"amal","password":"green lamp"}]""");
        // The token still works because the password is the same, and the changed name shows that
        // the file was read again.
        Assert.Equal("Nour", (await backend.Send("GET /v3/auth/parent", editor.Token)).Data.Text("fullName"));
        Assert.Equal((401, 401), ((await backend.Send("GET /v3/auth/parent", amal.Token)).Code, (await backend.Send("GET /v3/auth/parent", sami.Token)).Code));
        Assert.Equal((401, 200, 401), ((await SignIn("amal", "blue lamp")).Code, (await SignIn("amal", "green lamp")).Code, (await SignIn("sami", "9")).Code));
        Assert.Contains("Written by Sami", (await backend.Send("GET /v2/levels/5/subjects/10/chapters/301", editor.Token)).Text);

        // A mistake in the file, or a file without staff, locks out no author.
        foreach (var slip in new[] { """[{"username":"amal" "password":"1"}]""", """[{"username":"amal"}]""", """[{"username":"amal","password":"1"},{"username":"amal","password":"2"}]""", "null" })
        {
            // The four mistakes are a missing comma, a missing password, a name used twice and no
            // list at all. In each case the accounts of the last valid file must remain in force.
            await Write(slip);
            Assert.Equal((200, 200), ((await backend.Send("GET /v3/auth/parent", editor.Token)).Code, (await SignIn("amal", "green lamp")).Code));
        }

        // The text goes into the file unchecked, so that the test can also write broken JSON. Of
        // the three closing braces, two end the inserted value and the last one belongs to the
        // JSON.
        Task Write(string inStaff) => backend.Restart(inMeanwhile: () => File.WriteAllText(Path.Combine(backend.DataFolder, "accounts.json"), $$"""{"staff":{{inStaff}}}"""));

        // A refused sign-in gives an empty token instead of an exception, so the tests can compare
        // the code.
        async Task<(int Code, string Token)> SignIn(string inName, string inPassword)
        {
            var answer = await backend.Form("POST /v2/auth/login/EDITOR", "", "username", inName, "password", inPassword);
            return (answer.Code, answer.Code == 200 ? answer.Json.GetProperty("token").Text("token")! : "");
        }
    }

    [Fact]
    public async Task AccountsAreTheOwnersAlone()
    {
        // Windows has no such file modes, and reading them there throws an exception.
        if (!OperatingSystem.IsWindows())
            foreach (var file in Directory.GetFiles(backend.DataFolder))
                Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(file));
        // The back-end has the file open for writing.
        using var database = new StreamReader(new FileStream(Path.Combine(backend.DataFolder, "backend.db"), FileMode.Open, FileAccess.Read, FileShare.ReadWrite), System.Text.Encoding.Latin1);
        // Latin1 turns each byte into one character, so a binary file can be searched for plain
        // text. The quotes limit the search to a JSON string, as the bare digits could occur in
        // some number by chance.
        Assert.DoesNotContain("\"1234\"", await database.ReadToEndAsync());
    }
}
