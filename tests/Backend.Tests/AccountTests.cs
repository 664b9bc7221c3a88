/*
 * Tests the accounts of the back end, from the sign-up by phone to the pupils, the contests and
 * the dashboard, by sending requests to a TestBackend. xUnit creates a new instance of the class
 * for each test case and calls InitializeAsync before and DisposeAsync after it, so each case has
 * its own TestBackend. Codes come from the responses or from the list of sent messages, and time
 * passes only when a test moves the clock. Some tests also look at the stored data, through Holds
 * or directly in the SQLite database, because responses alone can't show what is kept.
 */
using System.Globalization;
using Dapper;
using Microsoft.Data.Sqlite;
using Norvel.Backend.Play;

namespace Norvel.Tests;

public sealed class AccountTests : IAsyncLifetime
{
    /// <summary>
    /// No account has this number at the start: a password reset for it is refused, and a parent
    /// may change to it.
    /// </summary>
    const string NewPhone = "21234567";
    readonly TestBackend backend = new();

    public ValueTask InitializeAsync() => backend.InitializeAsync();
    public ValueTask DisposeAsync() => backend.DisposeAsync();

    /// <summary>
    /// The code from the message is sent as the password, and it stays the password of the new
    /// account. The empty second argument stands where signed-in requests pass their token.
    /// </summary>
    Task<Answer> Register(string inCode, string inLevel = "5") =>
        backend.Form("POST /v3/auth/register", "", "phone", NewPhone, "password", inCode, "levelId", inLevel, "countryId", "1");

    /// <summary>
    /// Takes the last entry of the list, so call it before another message is sent.
    /// </summary>
    async Task<string> LastCode() => (await backend.Dev("GET /dev/sms")).Json.EnumerateArray().Last().Text("code")!;

    [Fact]
    public async Task ANewPhoneSignsUpWithItsCode()
    {
        // No code has been requested for this phone yet, so there is none that could match.
        Assert.Equal(422, (await Register("1234")).Code);
        var check = await backend.Form("POST /v3/auth/check-phone", "", "phone", NewPhone, "countryId", "1");
        var code = check.Data.Text("accessCode")!;
        Assert.Equal((await LastCode(), 3), (code, check.Data.Int("resendSmsCount")));
        // Asking again in the same way returns the same code. It doesn't use up a resend either:
        // the count is 3 before this request and 2 after the explicit resend below.
        Assert.Equal(code, (await backend.Form("POST /v3/auth/check-phone", "", "phone", NewPhone, "countryId", "1")).Data.Text("accessCode"));

        // With GET the same path sends the code again, which takes one from the count. The test
        // goes on with the code of this response, whether or not it differs from the first.
        var again = await backend.Send($"GET /v3/auth/check-phone?phone={NewPhone}");
        Assert.Equal((201, 2), (again.Code, again.Data.Int("resendSmsCount")));
        code = again.Data.Text("accessCode")!;

        var first = (await Register(code)).Data;
        // A repeated sign-up must return the pupil that exists already. Comparing the JSON text
        // covers all its fields, including the id.
        var repeated = (await Register(code)).Data;
        Assert.Equal(first.GetProperty("student").ToString(), repeated.GetProperty("student").ToString());
        Assert.Equal(5, first.GetProperty("student").GetProperty("level").Int("id"));
        // Signing in with the code shows that it became the password, and the single pupil shows
        // that the repetition added none.
        Assert.Single((await backend.Send("GET /v3/students", await backend.SignIn(NewPhone, code))).Data.EnumerateArray());
        // The device missed the first response, and the parent chose another level before the retry.
        Assert.Equal(3, (await Register(code, "3")).Data.GetProperty("student").GetProperty("level").Int("id"));
        // 601 seconds are one second more than ten minutes. From then on a repeated sign-up is
        // refused, even with the right code.
        await backend.Dev("POST /dev/clock", """{"addSeconds":601}""");
        Assert.Equal(422, (await Register(code)).Code);
    }

    [Fact]
    public async Task FiveWrongCodesNeedANewOne()
    {
        var code = (await backend.Form("POST /v3/auth/check-phone", "", "phone", NewPhone, "countryId", "1")).Data.Text("accessCode")!;
        // The five wrong tries are each answered with 422. The sixth has the right code and still
        // gets 429, so the limit takes precedence over a matching code.
        for (var i = 0; i < 5; i++)
            Assert.Equal(422, (await Register("no")).Code);
        Assert.Equal(429, (await Register(code)).Code);
    }

    /// <summary>After the sign-up the code is the account's password. So wrong tries are limited, and no file may contain it.</summary>
    [Fact]
    public async Task ASignUpCodeIsAPasswordFromThenOn()
    {
        var code = (await backend.Form("POST /v3/auth/check-phone", "", "phone", NewPhone, "countryId", "1")).Data.Text("accessCode")!;
        // The search must succeed before the sign-up. Otherwise its failure afterwards would prove
        // nothing.
        Assert.True(backend.Holds(NewPhone + "sign-up" + code));
        await Register(code);
        Assert.False(backend.Holds(NewPhone + "sign-up" + code));
        // Now the account exists, and the same limit must hold: otherwise repeated sign-ups would
        // be a way to try out its password without end.
        for (var i = 0; i < 5; i++)
            Assert.Equal(422, (await Register("no")).Code);
        Assert.Equal(429, (await Register(code)).Code);
    }

    [Fact]
    public async Task DeletedAccountsLeaveNoDataInTheFiles()
    {
        // This sign-up is never finished, so its phone is stored without an account. The end of
        // the test needs that.
        await backend.Form("POST /v3/auth/check-phone", "", "phone", NewPhone, "countryId", "1");
        var token = await backend.SignIn(TestBackend.Unverified);
        await backend.Form("POST /v3/auth/parent", token, "fullName", "Nobody Elsewhere");
        await backend.Form("POST /v3/support/conversation", token, "message", "A word in confidence");
        // Shows that Holds finds these texts while they are stored, so that not finding them later
        // means something.
        Assert.True(backend.Holds("Nobody Elsewhere") && backend.Holds("A word in confidence") && backend.Holds(NewPhone));
        // The pupils are deleted first, one by one, then the account itself. Each of these
        // requests carries the password.
        foreach (var pupil in (await backend.Send("GET /v3/students", token)).Data.EnumerateArray())
            await backend.Form($"DELETE /v3/students/{pupil.Int("id")}", token, "password", TestBackend.Password);
        await backend.Form("DELETE /v2/users", token, "password", TestBackend.Password);
        foreach (var secret in new[] { "Nobody Elsewhere", "A word in confidence", TestBackend.Unverified })
            Assert.False(backend.Holds(secret), secret);
        // The unfinished sign-up belongs to no account that could be deleted, so its phone has to
        // disappear by time. After 61 minutes it must be gone.
        backend.Time.Pass(TimeSpan.FromMinutes(61));
        Assert.False(backend.Holds(NewPhone));
    }

    /// <summary>
    /// Lists the columns that seem to refer to a user, judged by their names, but have no foreign
    /// key to users that deletes their rows along with the user. A new column of this kind fails
    /// the test until it gets such a key, or is emptied in another way and added to the list. A
    /// column whose name fits none of the patterns isn't noticed.
    /// </summary>
    [Fact]
    public void EveryTableLosesTheRowsOfDeletedUsers()
    {
        // Without pooling, the file is closed together with the connection and isn't held open
        // when the back end is disposed of.
        using var database = new SqliteConnection($"Data Source={backend.DataFolder}/backend.db;Pooling=False");
        // Families.Delete empties these columns, except for "openings", which contains only authors.
        Assert.Equal(["logs.studentId", "logs.userId", "openings.userId", "outages.userId", "tokens.currentPupil"], database.Query<string>("""
            SELECT tables.name || '.' || columns.name AS place FROM sqlite_schema AS tables, pragma_table_info(tables.name) AS columns
            WHERE tables.type = 'table' AND tables.name <> 'users'
                AND (columns.name LIKE '%pupil%' OR columns.name LIKE '%student%' OR columns.name LIKE '%userId' OR columns.name LIKE '%accountId' OR columns.name LIKE '%childId')
                AND NOT EXISTS (SELECT 1 FROM pragma_foreign_key_list(tables.name) WHERE [from] = columns.name AND [table] = 'users' AND on_delete = 'CASCADE')
            ORDER BY place
            """));
    }

    [Fact]
    public async Task AForgottenPasswordIsReplacedByTheCode()
    {
        // The reset is made with the first token, which must stay valid. The second must be
        // refused afterwards, so that a reset signs out other devices.
        var (here, elsewhere) = (await backend.SignIn(), await backend.SignInAnother());
        Assert.Equal(201, (await backend.Form("POST /v3/auth/password-reset/create", here, "phone", TestBackend.Parent)).Code);
        // Read before further resets are requested below, since those may send newer codes.
        var code = await LastCode();
        async Task<int> Reset(string inCode) =>
            (await backend.Form("POST /v3/auth/password-reset/reset", here, "phone", TestBackend.Parent, "token", inCode, "password", inCode)).Code;
        // A device that missed the first response repeats the request.
        Assert.Equal((200, 200, 422), (await Reset(code), await Reset(code), await Reset("no")));
        Assert.Equal((200, 401), ((await backend.Send("GET /v3/students", here)).Code, (await backend.Send("GET /v3/students", elsewhere)).Code));
        // Reset sends the code as the new password too, so the code must now work for signing in.
        Assert.Equal(200, (await backend.Form("POST /v3/auth/login", "", "phone", TestBackend.Parent, "password", code)).Code);

        // Together with the request at the start, these three make four that are answered with
        // 201. The fifth gets 200 instead, and a phone without an account gets 422.
        for (var sent = 1; sent < 4; sent++)
            Assert.Equal(201, (await backend.Form("POST /v3/auth/password-reset/create", here, "phone", TestBackend.Parent)).Code);
        Assert.Equal(200, (await backend.Form("POST /v3/auth/password-reset/create", here, "phone", TestBackend.Parent)).Code);
        Assert.Equal(422, (await backend.Form("POST /v3/auth/password-reset/create", here, "phone", NewPhone)).Code);
    }

    [Fact]
    public async Task AnUnverifiedParentVerifiesThePhone()
    {
        var token = await backend.SignIn(TestBackend.Unverified);
        Assert.Equal(200, (await backend.Form("POST /v3/auth/parent-verify", token, "code", await LastCode())).Code);
        // Once the phone is verified, the code no longer matters: even a wrong one is answered
        // with 200, so a repeated request does no harm.
        Assert.Equal(200, (await backend.Form("POST /v3/auth/parent-verify", token, "code", "again")).Code);
        Assert.True((await backend.Send("GET /v3/auth/parent", token)).Data.Flag("verified"));
    }

    [Fact]
    public async Task SettingsKeepThePhoneUntilThePasswordIsGiven()
    {
        var token = await backend.SignIn();
        // The phones are too short, taken by another account, and free. The name is stored each
        // time, with its line break turned into a space, so "S 0" from the last round is what
        // remains.
        foreach (var (phone, error) in new[] { ("12", 1001), (TestBackend.Other, 1002), (NewPhone, 0) })
            Assert.Equal(error, (await backend.Form("POST /v3/auth/parent", token, "phone", phone, "fullName", "S\n" + error)).Data.Int("errorCode"));
        // A wrong password gives 400. A taken phone gives 422 even with the right password.
        Assert.Equal(400, (await backend.Form("POST /v3/auth/parent/update-phone", token, "newPhone", NewPhone, "password", "0000")).Code);
        Assert.Equal(422, (await backend.Form("POST /v3/auth/parent/update-phone", token, "newPhone", TestBackend.Other, "password", TestBackend.Password)).Code);
        var parent = (await backend.Send("GET /v3/auth/parent", token)).Data;
        // The phone is still the old one, although the settings reported no error for the free
        // number: they check a phone but don't change it.
        Assert.Equal(("S 0", TestBackend.Parent), (parent.Text("fullName"), parent.Text("phone")));
        // Gives the parent a region, so that the two changes of phone below can show when it is
        // kept and when it is cleared.
        await backend.Form("POST /v3/auth/parent", token, "stateId", "1");
        // The code is requested while the old phone is still valid, to show that changing the
        // phone cancels it.
        await backend.Form("POST /v3/auth/password-reset/create", token, "phone", TestBackend.Parent);
        var code = await LastCode();
        Assert.Equal((NewPhone, 1), await ChangePhone(NewPhone, "TN"));
        // A code that was sent to the old phone is void.
        Assert.Equal(422, (await backend.Form("POST /v3/auth/password-reset/reset", token, "phone", TestBackend.Parent, "token", code, "password", code)).Code);
        // The region belonged to the old country.
        Assert.Equal(("612345678", 0), await ChangePhone("612345678", "FR"));

        // Reads the parent again after the change, so the result is what the back end stored and
        // not what the response to the change claims.
        async Task<(string?, int)> ChangePhone(string inPhone, string inCountry)
        {
            Assert.Equal(200, (await backend.Form("POST /v3/auth/parent/update-phone", token, "newPhone", inPhone, "password", TestBackend.Password, "countryCode", inCountry)).Code);
            var changed = (await backend.Send("GET /v3/auth/parent", token)).Data;
            return (changed.Text("phone"), changed.Int("stateId"));
        }
    }

    [Fact]
    public async Task AParentAddsChangesAndDeletesAPupil()
    {
        var token = await backend.SignIn();
        string[] form = ["fullName", "Zied", "levelId", "3", "gender", "1", "school", "", "birthDate", "2017-01-31", "avatarId", "0", "number", "a"];
        // This form contains the name and the level twice, with different values. The next request
        // must return the same id with the name Zied and level 3, so it doesn't add a second
        // pupil.
        var first = (await backend.Form("POST /v3/students", token, [.. form, "fullName", "Zie", "levelId", "5"])).Data;
        var pupil = (await backend.Form("POST /v3/students", token, form)).Data;
        Assert.Equal((first.Int("id"), "Zied", 3), (pupil.Int("id"), pupil.Text("fullName"), pupil.Int("levelId")));
        var path = "/v3/students/" + pupil.Int("id");
        // Dates are accepted as year-month-day, as in the form above, but not in this notation.
        Assert.Equal(422, (await backend.Form("POST /v3/students", token, "fullName", "X", "levelId", "3", "birthDate", "31.1.2017")).Code);
        // A birth date can't be in the future. Tomorrow is allowed, because some devices are in a later time zone.
        string Day(int inAhead) => backend.Time.GetUtcNow().AddDays(inAhead).ToString("yyyy-MM-dd");
        // Day counts from the clock of the back end, so the limit is tested exactly, whatever the
        // date of the computer is.
        Assert.Equal(422, (await backend.Form($"POST {path}", token, "birthDate", Day(2))).Code);
        Assert.Equal(200, (await backend.Form($"POST {path}", token, "birthDate", Day(1))).Code);
        // Level 9 is only for authors.
        Assert.Equal(422, (await backend.Form("POST /v3/students", token, "fullName", "X", "levelId", "9", "birthDate", "")).Code);
        // levelUpdated is true, because the level was chosen in the current school year.
        Assert.Equal((1, 0, true), (pupil.Int("avatarId"), pupil.Int("tumboId"), pupil.Flag("levelUpdated")));

        // This path changes the name but ignores the level, which stays 3. A level is changed only
        // by update-level, which asks for the password.
        Assert.Equal(3, (await backend.Form($"POST {path}", token, "fullName", "Zied B.", "levelId", "5")).Data.Int("levelId"));
        Assert.Equal(401, (await backend.Form($"POST {path}/update-level", token, "newLevelId", "5", "password", "0000")).Code);
        var moved = (await backend.Form($"POST {path}/update-level", token, "newLevelId", "5", "password", TestBackend.Password)).Data;
        Assert.Equal((5, true, "Zied B."), (moved.Int("levelId"), moved.Flag("levelUpdated"), moved.Text("fullName")));
        // The choice of the level is valid for one school year.
        await using (var database = new SqliteConnection($"Data Source={backend.DataFolder}/backend.db;Pooling=False"))
            database.Execute("UPDATE users SET yearChosenAt = '2020-09-01T08:00:00Z'");
        // The date is set directly in the database, because a request can't choose it. A choice
        // from 2020 has expired, so the flag is false.
        Assert.False((await backend.Send($"GET {path}", token)).Data.Flag("levelUpdated"));

        // The avatar that a pupil started with follows the gender; a chosen one stays.
        Assert.Equal(2, (await backend.Form($"POST {path}", token, "gender", "2")).Data.Int("avatarId"));
        // From here on the avatar counts as chosen, so the next change of gender must leave 7 in
        // place.
        await backend.Form($"POST {path}", token, "avatarId", "7");
        Assert.Equal(7, (await backend.Form($"POST {path}", token, "gender", "1")).Data.Int("avatarId"));

        // Without a password nothing is deleted: the next request still finds the pupil.
        Assert.Equal(400, (await backend.Form($"DELETE {path}", token)).Code);
        Assert.Equal(200, (await backend.Form($"DELETE {path}", token, "password", TestBackend.Password)).Code);
        Assert.Equal(404, (await backend.Send($"GET {path}", token)).Code);
        Assert.Equal(200, (await backend.Form("DELETE /v2/users", token, "password", TestBackend.Password)).Json.Int("status"));
        // The token was valid until now and must end with its account.
        Assert.Equal(401, (await backend.Send("GET /v3/students", token)).Code);
    }

    /// <summary>
    /// The border between two school years depends on when the level was chosen. A choice of 31 May
    /// 2027 no longer holds on 1 July 2027, but one of 1 June 2027 already counts for the next year
    /// and holds until 30 June 2028.
    /// </summary>
    [Theory]
    [InlineData("2027-09-15", "2028-06-30", true)]
    [InlineData("2027-09-15", "2028-07-01", false)]
    [InlineData("2027-05-31", "2027-07-01", false)]
    [InlineData("2027-06-01", "2027-06-10", true)]
    [InlineData("2027-06-01", "2028-06-30", true)]
    [InlineData("2027-06-01", "2028-07-01", false)]
    public void AChosenYearHoldsUntilTheNextSummer(string inChosenAt, string inNow, bool inHolds) =>
        Assert.Equal(inHolds, Pupils.HoldsYear(DateTime.Parse(inChosenAt, CultureInfo.InvariantCulture), DateTime.Parse(inNow, CultureInfo.InvariantCulture)));

    /// <summary>Children of other families see a pupil's avatar and first name in contests.</summary>
    [Fact]
    public async Task ANameIsShortAndAnAvatarExists()
    {
        // The name contains a mark that reverses the direction of writing, two unusual blanks and
        // a control character. The mark must vanish, and the others must become plain spaces.
        var pupil = (await backend.Form("POST /v3/students/1002", await backend.SignIn(), "fullName", "\u202eZie\u00a0is\u2800so\u001bgreat" + string.Concat(Enumerable.Repeat("🦊", 200)), "avatarId", "-5", "gender", "2")).Data;
        // The 15 characters of the words and 85 foxes make 100. A fox takes two UTF-16 units, so
        // the limit counts whole characters and splits none. The impossible avatar -5 becomes 2,
        // the one that belongs to gender 2.
        Assert.Equal(("Zie is so great" + string.Concat(Enumerable.Repeat("🦊", 85)), 2), (pupil.Text("fullName"), pupil.Int("avatarId")));
    }

    /// <summary>A family that names each child with one word could otherwise write a sentence to all other families.</summary>
    [Fact]
    public async Task OtherFamiliesSeeTheNamesOfFourChildren()
    {
        var token = await backend.SignIn();
        foreach (var name in (string[])["Come", "to", "my", "shop"])
            await backend.Form("POST /v3/students", token, "fullName", name, "levelId", "5");
        // Replaces all results by one equal result for each child of the family, so that all six
        // of them are among the winners.
        using (var database = new SqliteConnection($"Data Source={backend.DataFolder}/backend.db;Pooling=False"))
            database.Execute("DELETE FROM finishes; DELETE FROM contestStars; INSERT INTO finishes SELECT id, 'a', 1, 1, '2026-02-03', 3, 1 FROM users WHERE parentId = 1001");
        // Leaves out winners whose studentId isn't above 0, so only the children entered above are
        // compared.
        async Task<IEnumerable<string?>> Names(int inPupil, string inToken) => (await backend.Send($"GET /v2/students/{inPupil}/competitions", inToken)).Json
            .GetProperty("currentCompetition").List("winners").Where(static result => result.Int("studentId") > 0).Select(static result => result.Text("studentName"));
        // The family had two children before, so the other family sees these and the first two new
        // ones. The remaining two keep their places, but with empty names. The family itself sees
        // all six, with full names.
        Assert.Equal(["Adam", "Lina", "Come", "to", "", ""], await Names(1007, await backend.SignIn(TestBackend.Other)));
        Assert.Equal(["Adam Haddad", "Lina Haddad", "Come", "to", "my", "shop"], await Names(1002, token));
    }

    [Theory]
    [InlineData(null, 50)]
    [InlineData("https://lumora.example", 40)]
    public async Task ACommonBackEndLimitsTheChildrenOfAFamily(string? inAddress, int inMost)
    {
        await backend.Restart(inAddress: inAddress is null ? null : new(inAddress));
        var token = await backend.SignIn();
        // The count is the number of children that the family would have after the request,
        // including those it starts with. With a limit of 40, requests 41 to 50 are refused; with
        // 50, the loop ends at the last one allowed.
        for (var count = (await backend.Send("GET /v3/students", token)).Data.GetArrayLength() + 1; count <= 50; count++)
            Assert.Equal(count <= inMost ? 200 : 422, (await backend.Form("POST /v3/students", token, "fullName", "Zie", "levelId", "5")).Code);
    }

    [Fact]
    public async Task TheDashboardShowsOwnPupilsOnly()
    {
        var token = await backend.SignIn();
        // A name can contain markup. The page must show it as text, or the script would run in the
        // browser of whoever opens the dashboard.
        await backend.Form("POST /v3/students/1002", token, "fullName", "<script>Adam</script>");
        var page = await backend.Send($"GET /1002/dashboard?token={token}");
        Assert.Contains("&lt;script&gt;Adam", page.Text);
        Assert.Contains("English", page.Text);
        // The digits 0 to 9 are used in all languages, as in the program itself.
        foreach (var locale in (string[])["ar", "fr", "en"]) Assert.Matches("<td>[0-9]+%</td>", (await backend.Send($"GET /1002/dashboard?token={token}", inLocale: locale)).Text);
        // 75 minutes are 1 h 15 min, enough to make the page show hours. The pattern also requires
        // that the minutes stay below 60.
        await backend.Earn(token, inSeconds: 75 * 60);
        Assert.Matches("[0-9] h [0-5]?[0-9] min", (await backend.Send($"GET /1002/dashboard?token={token}", inLocale: "en")).Text);
        // Even after an empty name is sent, the page must not have an empty heading.
        await backend.Form("POST /v3/students/1002", token, "fullName", "");
        Assert.DoesNotContain("<h1></h1>", (await backend.Send($"GET /1002/dashboard?token={token}")).Text);
        // For another family the pupil doesn't seem to exist, hence 404 and not a refusal. Without
        // a token the answer is 401.
        Assert.Equal(404, (await backend.Send($"GET /1002/dashboard?token={await backend.SignIn(TestBackend.Other)}")).Code);
        Assert.Equal(401, (await backend.Send("GET /1002/dashboard")).Code);
    }
}
