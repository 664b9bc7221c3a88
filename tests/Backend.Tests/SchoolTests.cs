/*
 * Runs a back-end with different versions of accounts.json and checks what families then see:
 * contests, contacts, translations and accounts. Write replaces the file during a restart, so each
 * version takes effect when the back-end starts again, while the data stored before stays. Later
 * tests follow the codes that confirm a phone number or a new password, whether the school reads
 * them out or a program sends them. Days and minutes pass on the back-end's own clock, which the
 * tests move forward by hand. Steps within a test build on each other and can't be reordered.
 */
using System.Text.Json;
using Microsoft.Data.Sqlite;
using Norvel.Backend.Accounts;

namespace Norvel.Tests;

/// <summary>What a school writes into the accounts file of its common back-end, and codes by text message.</summary>
public sealed class SchoolTests : IAsyncLifetime
{
    const string Phone = "20000099";
    static readonly Uri Common = new("https://lumora.school.example/k7fq2x9m");

    /// <summary>
    /// xUnit creates a new instance of the class for each test case, so restarts, clock changes and
    /// stored data of one case don't reach another.
    /// </summary>
    readonly TestBackend backend = new();

    public ValueTask InitializeAsync() => backend.InitializeAsync();
    public ValueTask DisposeAsync() => backend.DisposeAsync();

    /// <summary>
    /// Counts from the back-end's clock, not the computer's. The same argument therefore gives
    /// another date after Time.Pass.
    /// </summary>
    string Day(int inDays) => $"{backend.Time.GetUtcNow().AddDays(inDays):yyyy-MM-dd}";

    /// <summary>
    /// The entries are raw JSON behind the staff list and must begin with a comma, or be empty.
    /// inChange may edit the text of the course for the same restart.
    /// </summary>
    Task Write(string inEntries, Func<string, string>? inChange = null, bool inLogs = true) => backend.Restart(inChange, inAddress: Common, inLogs: inLogs,
        inMeanwhile: () => File.WriteAllText(Path.Combine(backend.DataFolder, "accounts.json"), $$"""{"staff":[{"username":"editor","password":"1234"}]{{inEntries}}}"""));

    /// <summary>
    /// Signs in anew for each question, so it also works after a restart or a jump of the clock. It
    /// returns the whole answer, as these paths don't wrap it in "data".
    /// </summary>
    async Task<JsonElement> Ask(string inPath, string inLocale = "en") => (await backend.Send("GET " + inPath, await backend.SignIn(), inLocale)).Json;

    /// <summary>The running contest, the pupil's points in it, and the results in the ended ones.</summary>
    async Task<(string? Title, int Points, string Before)> Contests()
    {
        // Joins the ended contests in the order of the answer, which the tests expect to be newest
        // first, for example "Winter race: 30 Bicycle, " and then the older ones. While no contest
        // runs, the title is empty and the points are 0.
        var all = await Ask("/v2/students/1002/competitions");
        return (all.GetProperty("currentCompetition").Text("displayedTitle"), all.GetProperty("currentCompetitionData").Int("score"),
            string.Join(", ", all.List("previousCompetitions").Select(static result => $"{result.Text("displayedTitle")}: {result.Int("score")} {result.GetProperty("gift").Text("giftName")}")));
    }

    /// <summary>
    /// Three stars in one exercise are worth 30 points in the contest. The tests use a different
    /// exercise each time, so that the sum grows from 30 to 60.
    /// </summary>
    Task Finish(int inExercise) => Form("/v3/students/1002/scores", "scores[0]", $$"""{"exerciseId":{{inExercise}},"stars":3,"isDone":true,"canUpdate":false,"payment":"{{inExercise}}"}""");

    async Task Form(string inPath, params string[] inForm) => Assert.Equal(200, (await backend.Form("POST " + inPath, await backend.SignIn(), inForm)).Code);

    [Fact]
    public async Task ASchoolHoldsItsOwnContests()
    {
        // At noon, so that no day ends by itself.
        backend.Time.Pass(TimeSpan.FromDays(1.5) - backend.Time.GetUtcNow().TimeOfDay);
        // Kept as the starting point: the ended contests must stay in the list through all later
        // steps, and the points are compared again at the end.
        var own = await Contests();
        var before = own.Before;
        Assert.Equal(("Long run", true), (own.Title, own.Points > 0));
        // Dates are filled in when the function is called, so a text made before the clock moves
        // keeps its old days. With 0 as the last day, the contest begins and ends today, and it
        // still runs at noon.
        string Race(int inLastDay, string inTitle = "Winter race") => $$"""
            ,"contests":[{"startDate":"{{Day(0)}}","endDate":"{{Day(inLastDay)}}","displayedTitle":"{{inTitle}}","gifts":[{"giftName":"Bicycle","picture":"book"},{"giftName":"Surprise"}]}]
            ,"translations":[{"text":"Winter race","fr":"La course d’hiver"}]
            """;
        await Write(Race(0));
        await Finish(601);
        // The school's contest takes the place of the course's "Long run", whose points don't
        // carry over. The 30 points come from exercise 601 alone.
        Assert.Equal(("Winter race", 30, before), await Contests());
        var contest = (await Ask("/v2/students/1002/competitions", "fr")).GetProperty("currentCompetition");
        // The file names neither an icon number nor a place. The picture "book" becomes icon 501,
        // and the first gift in the list becomes the 1st place.
        Assert.Equal(("La course d’hiver", 501, "1st place"), (contest.Text("displayedTitle"), contest.List("gifts").First().Int("giftIconId"), contest.List("gifts").First().Text("giftOrder")));

        // The last day was a typing error. Its correction takes the prize back, so that only one child gets it.
        backend.Time.Pass(TimeSpan.FromDays(7));
        // No contest runs now. The one of the course doesn't fill the gap, because the file still
        // has its own "contests".
        Assert.Equal(("", 0, $"Winter race: 30 Bicycle, {before}"), await Contests());
        // Race would begin today, so its start is moved back to the day on which the contest
        // really began. If that was the 1st, today is the 8th and the corrected last day is the
        // 10th.
        var first = Race(2).Replace(Day(0), Day(-7), StringComparison.Ordinal);
        await Write(first);
        Assert.Equal(("Winter race", 30, before), await Contests());
        await Finish(602);

        // What has ended stays as it was, whatever the file says. A newer course doesn't add a contest that the school hasn't held.
        backend.Time.Pass(TimeSpan.FromDays(9));
        Assert.Equal(("", 0, $"Winter race: 60 Bicycle, {before}"), await Contests());
        await Write(first.Replace("Bicycle", "Pencil", StringComparison.Ordinal));
        // An empty list means that the school holds no contest, which differs from leaving the
        // entry out. The course's own contest gets yesterday as its last day here, so it would
        // show up among the ended ones if it counted.
        await Write(""","contests":[]""", course => course.Replace("2999-12-31", Day(-1), StringComparison.Ordinal));
        Assert.Equal(("", 0, $"Winter race: 60 Bicycle, {before}"), await Contests());

        // Without the entry, the contest of the course is back, with all stars.
        await Write("");
        var back = await Contests();
        Assert.Equal(("Long run", $"Winter race: 60 Bicycle, {before}"), (back.Title, back.Before));
        // Exercises 601 and 602 were done during the school's contest, but their stars count in
        // the course's contest too.
        Assert.True(back.Points > own.Points, $"{back.Points} points");
    }

    [Fact]
    public async Task ASchoolWritesItsContactsOverThoseOfTheCourse()
    {
        static string Publish(string inCourse) => inCourse.Replace("\"smsTimeDown\"", "\"phoneSales\": \"111\", \"smsTimeDown\"", StringComparison.Ordinal);
        // Reads four settings in French. A setting that is missing gives "-" and an empty one
        // gives nothing, so the two can be told apart.
        async Task<string> Contacts()
        {
            var settings = await Ask("/v2/getConfig", "fr");
            return string.Join(" ", ((string[])["phoneSales", "phoneCustomerService", "privacyText", "feedTumboMessage"]).Select(name => settings.TryGetProperty(name, out var text) ? text.GetString() : "-"));
        }
        await Write(""","school":{"phoneCustomerService":"222","privacyText":"Ask us"},"translations":[{"text":"Ask us","fr":"Demandez"}]""", Publish, inLogs: false);
        // The four words show one source each: the sales number from the course, the service
        // number from the file, the privacy text through the file's translation, and a text that
        // the file doesn't touch.
        Assert.Equal("111 222 Demandez Nourris-moi", await Contacts());
        // A mistake changes nothing, not even when a newer course arrives.
        await Write(""","school":{"phoneSale":"333"}""", Publish);
        Assert.Equal("111 222 Demandez Nourris-moi", await Contacts());
        Assert.Contains("The new lessons wait until", TestContext.Current.TestOutputHelper!.Output);
        // The empty sales number hides the 111 of the course, so the result begins with a blank.
        // The service number is gone from the file and the course has none, which gives "-".
        // Without its translation, the privacy text stays as written.
        await Write(""","school":{"phoneSales":"","privacyText":"Ask us"}""", Publish);
        Assert.Equal(" - Ask us Nourris-moi", await Contacts());
    }

    [Fact]
    public async Task NewFamiliesGetAccountsAndFormerOnesDoNotComeBack()
    {
        const string Others = "20000012";
        // Within this test, the name hides the class Families, which is why the calls of Remove
        // below spell out the namespace.
        static string Families(string inPassword, params string[] inPhones) => $$"""
            ,"contests":[],"parents":[{{string.Join(',', inPhones.Select(phone => $$"""{"phone":"{{phone}}","password":"{{inPassword}}","pupils":[{"fullName":"Yasmine","levelId":5}]}"""))}}]
            """;
        // Gives an empty text if the phone can't sign in, and otherwise the name of the family's
        // first pupil. The login is tried first because SignInAnother is meant for a sign-in that
        // works.
        async Task<string> Sees(string inPhone)
        {
            if ((await backend.Form("POST /v3/auth/login", "", "phone", inPhone, "password", "4821")).Code != 200)
                return "";
            return (await backend.Send("GET /v3/students", await backend.SignInAnother(inPhone, "4821"))).Data[0].Text("fullName")!;
        }
        // Searches all output of the test so far, so a line from an earlier restart would match
        // too. Each text looked for has to be specific to its step.
        void Logged(string inLine) => Assert.Contains(inLine, TestContext.Current.TestOutputHelper!.Output);

        // Five digits aren't accepted as a password here, and then neither family gets an account.
        await Write(Families("48210", Phone, Others));
        Logged("No family was added.");
        await Write(Families("4821", Phone, Others));
        Logged("New families: 2. Now set \"parents\" to [] in");
        Assert.Equal(("Yasmine", "Yasmine"), (await Sees(Phone), await Sees(Others)));

        Norvel.Backend.Accounts.Families.Remove(backend.DataFolder, Phone);
        // The list mixes a removed family, an existing one and a new one. As two of them had
        // accounts before, nothing is added, not even the new number. The removed family counts
        // among the two but isn't named as having an account.
        await Write(Families("4821", Phone, Others, "20000013"));
        Logged("others there have accounts already: 2.");
        Logged($"These have accounts: {Others}.");
        Assert.Equal(("", "Yasmine", ""), (await Sees(Phone), await Sees(Others), await Sees("20000013")));

        // New lessons aren't a change of the file. The school's entries stay.
        Norvel.Backend.Accounts.Families.Remove(backend.DataFolder, Others);
        // The course is handed over unchanged and accounts.json isn't written. The entry of the
        // removed family still stands in the file but must not create the account again, and 0
        // points show that the empty contest list still applies.
        await backend.Restart(static course => course, inAddress: Common);
        Assert.Equal(("", "", 0), (await Sees(Phone), await Sees(Others), (await Contests()).Points));
    }

    /// <summary>
    /// Each case holds one mistake and a part of the message that names it. In the last one, "A"
    /// ends on the day on which "B" begins. Last days count as part of a contest, so the two
    /// overlap, whatever their order in the file.
    /// </summary>
    [Theory]
    [InlineData("""{"contests":[null]}""", "null stands")]
    [InlineData("""{"contests":[{"startDate":"2027-01-11","endDate":"2027-02-12","displayedTitle":"A","gifts":[null]}]}""", "null stands")]
    [InlineData("""{"translations":[null]}""", "null stands")]
    [InlineData("""{"translations":[{"fr":"Demandez"}]}""", "\"text\"")]
    [InlineData("""{"contests":[{"startDate":"11.1.2027","endDate":"2027-02-12","displayedTitle":"A"}]}""", "Line 1: the value of \"startDate\" has the wrong form")]
    [InlineData("""{"contests":[{"startDate":"2027-01-11","endDate":"2027-02-12"}]}""", "2027-01-11 needs a \"displayedTitle\"")]
    [InlineData("""{"contests":[{"startDate":"2027-02-12","endDate":"2027-01-11","displayedTitle":"Race"}]}""", "\"Race\" needs")]
    [InlineData("""{"contests":[{"endDate":"2027-01-11","displayedTitle":"Race"}]}""", "\"Race\" needs")]
    [InlineData("""{"contests":[{"startDate":"2027-02-12","endDate":"2027-03-11","displayedTitle":"B"},{"startDate":"2027-01-11","endDate":"2027-02-12","displayedTitle":"A"}]}""", "\"B\" begins before \"A\"")]
    public void AMistakeInTheFileIsNamed(string inFile, string inMessage)
    {
        var (file, logged) = (Path.Combine(backend.DataFolder, "accounts.json"), "");
        File.WriteAllText(file, inFile);
        // Calls the reader directly, without a restart. A mistake gives null for the whole file,
        // and the reason arrives only through the callback.
        Assert.Null(AccountsFile.Find(file, inIsKnown: false, line => logged = line));
        Assert.Contains(inMessage, logged);
    }

    /// <summary>Classmates see the four digits that a family types every day, and also new ones.</summary>
    [Fact]
    public async Task WhatCannotBeUndoneNeedsACodeThatWasTypedOnTheSameSignIn()
    {
        const string NewPhone = "21234567";
        await backend.Restart(inAddress: Common, inDevKey: null);
        // The local functions below read these three variables at each call. Assigning one changes
        // who asks, for which number and with which password.
        var (token, phone, password) = (await backend.SignIn(), TestBackend.Parent, TestBackend.Password);
        // The right password on a valid sign-in isn't enough for any of the three requests.
        await DemandRefused();
        // The same digits in another country are another number.
        Assert.Equal(403, await Send("POST /v3/auth/parent/update-phone", "newPhone", phone, "countryCode", "FR"));
        Assert.Equal(422, await Send("POST /v2/students/1002/scores/chapters/301/reset"));

        // The mother calls the school a day later.
        await AskForPassword();
        backend.Time.Pass(TimeSpan.FromDays(1));
        // A classmate asks later. The school still reads out the code for the new password.
        await Send("POST /v3/auth/parent-verify/resend");
        await ChoosePassword();
        // One minute after the code was typed, the right to delete still holds. At the end of the
        // test, eleven minutes are too many.
        backend.Time.Pass(TimeSpan.FromMinutes(1));
        // A classmate has seen the new password, and repeats the request that has set it.
        var own = token;
        token = await backend.SignInAnother(phone, password);
        // The repeated request succeeds, but it doesn't give this second sign-in the right that
        // the first one earned by typing the code.
        Assert.Equal(200, await Send("POST /v3/auth/password-reset/reset", "phone", phone, "token", password));
        await DemandRefused();
        token = own;
        await AskAsStranger();
        // The values of a tuple are worked out from left to right, so the pupil is deleted before
        // the second request looks for it.
        Assert.Equal((200, 404), (await Send("DELETE /v3/students/1002"), (await backend.Send("GET /v3/students/1002", token)).Code));
        // The new number changes nothing before its own code was read out.
        Assert.Equal((200, 200, phone), (await ChangePhone(), await ChangePhone("-"), await StoredPhone()));
        // The school reads out this code under the new number, while the account still has the old
        // one. Five wrong tries by a stranger must not spend it.
        var code = Code(NewPhone);
        await AskAsStranger();
        Assert.Equal((200, NewPhone), (await ChangePhone(code), await StoredPhone()));
        // The response got lost.
        Assert.Equal(200, await ChangePhone());

        phone = NewPhone;
        await AskForPassword();
        await ChoosePassword();
        backend.Time.Pass(TimeSpan.FromMinutes(11));
        Assert.Equal((403, phone), (await Send("DELETE /v2/users"), await StoredPhone()));

        async Task DemandRefused()
        {
            Assert.Equal((403, 403, 403), (await Send("DELETE /v3/students/1002"), await Send("DELETE /v2/users"), await ChangePhone()));
            Assert.Equal(phone, await StoredPhone());
        }
        // Asks for a new password without a sign-in, then types five wrong codes for the new
        // number. What the family has achieved so far must outlast both.
        async Task AskAsStranger()
        {
            await backend.Form("POST /v3/auth/password-reset/create", "", "phone", phone, "countryId", "1");
            for (var i = 0; i < 5; i++)
                await backend.Form("POST /v3/auth/check-phone", "", "phone", NewPhone, "countryId", "1", "code", "wrong");
        }
        // TellCode returns a sentence whose sixth word starts with the code. The first four
        // characters are taken, without any punctuation behind them.
        string Code(string inPhone) => Families.TellCode(backend.DataFolder, inPhone, backend.Time).Split(' ')[5][..4];
        async Task<int> Send(string inRequest, params string[] inForm) => (await backend.Form(inRequest, token, ["password", password, .. inForm])).Code;
        Task<int> ChangePhone(string inCode = "") => Send("POST /v3/auth/parent/update-phone", "newPhone", NewPhone, "countryCode", "TN", "code", inCode);
        async Task<string?> StoredPhone() => (await backend.Send("GET /v3/auth/parent", token)).Data.Text("phone");
        async Task AskForPassword() => Assert.Equal(201, await Send("POST /v3/auth/password-reset/create", "phone", phone));
        async Task ChoosePassword()
        {
            // The code itself becomes the new password. It is assigned before the request, because
            // Send adds the variable as the "password" field.
            password = Code(phone);
            Assert.Equal(200, await Send("POST /v3/auth/password-reset/reset", "phone", phone, "token", password));
        }
    }

    [Fact]
    public async Task ParentsWhoHaveJustSignedUpCanDeleteUnlessAClassmateWasFaster()
    {
        await backend.Restart(inAddress: Common, inDevKey: null);
        await backend.Form("POST /v3/auth/check-phone", "", "phone", Phone, "countryId", "1");
        var code = Families.TellCode(backend.DataFolder, Phone, backend.Time).Split(' ')[5][..4];
        var first = await Register();
        // Signing up with the code counts as having typed it, so this sign-in may delete without
        // asking for another code.
        Assert.Equal(200, await Delete(first, $"/v3/students/{first.GetProperty("student").Int("id")}"));
        // Either request may be that of a classmate who has seen the code.
        var second = await Register();
        // Signing up again with the same phone and code succeeds, but from then on neither sign-in
        // may delete the account, as the back-end can't tell whose is whose.
        Assert.Equal((403, 403), (await Delete(first, "/v2/users"), await Delete(second, "/v2/users")));

        async Task<JsonElement> Register() => (await backend.Form("POST /v3/auth/register", "", "phone", Phone, "countryId", "1", "password", code, "levelId", "5")).Data;
        async Task<int> Delete(JsonElement inFamily, string inPath) => (await backend.Form("DELETE " + inPath, inFamily.GetProperty("token").Text("token")!, "password", code)).Code;
    }

    /// <summary>The program writes what it was given into files, and ends with the number in the file "status".</summary>
    [Fact]
    public async Task ACodeComesByTextMessageOrFromTheSchool()
    {
        if (OperatingSystem.IsWindows())
            return;
        // Bounds the waiting for the program in real time, which the back-end's clock doesn't
        // affect. A message that never comes ends the test with an exception instead of an endless
        // loop.
        using var limit = new CancellationTokenSource(TimeSpan.FromMinutes(1));
        var folder = Directory.CreateDirectory(Path.Combine(backend.DataFolder, "sms")).FullName;
        var program = Path.Combine(folder, "send");
        // The program gets the phone number as its argument and the message on standard input. It
        // adds one line per message to "sent" before it ends, so even a message reported as failed
        // can be read there.
        await File.WriteAllTextAsync(program, $"#!/bin/sh\ncd {folder}\necho \"$1 $(cat)\" >> sent\nexit $(cat status)\n");
        File.SetUnixFileMode(program, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute);
        await File.WriteAllTextAsync(Path.Combine(folder, "status"), "0");
        await backend.Restart(inAddress: Common, inDevKey: null, inSms: program);

        // A parent who types the number again gets no second message.
        Assert.Equal(("sms", "sms", "1"), (await Check(), await Check(), Query("SELECT count(*) FROM sms")));
        var code = await Arrived(1);
        // Wrong digits send nothing.
        Assert.Equal(("sms", code), (await Check(code == "1111" ? "2222" : "1111"), await Check(code)));
        Assert.Equal(200, await Register(code));

        // The message with the code for a new password can't be sent, so the school reads the code out.
        await File.WriteAllTextAsync(Path.Combine(folder, "status"), "1");
        Assert.Equal((201, ""), await Reset());
        code = await Arrived(2);
        // The line in "sent" appears before the program ends, so the back-end may not know of the
        // failure yet. The test waits until the code is marked as not told.
        while (Query("SELECT isTold FROM codes WHERE purpose = 'reset'") != "0")
            await Task.Delay(10, limit.Token);
        // The code is refused until the school has read it out. TellCode below is what makes the
        // same digits valid.
        Assert.Equal(422, await Choose(code));
        Assert.Equal((201, "-"), await Reset());
        Assert.Contains(code, Families.TellCode(backend.DataFolder, Phone, backend.Time));
        // Strangers can neither replace a code that was read out nor void it with wrong digits.
        await File.WriteAllTextAsync(Path.Combine(folder, "status"), "0");
        Assert.Equal((201, "-"), await Reset());
        backend.Sender = "203.0.113.8";
        for (var i = 0; i < 5; i++)
            Assert.Equal(422, await Choose("wrong"));
        backend.Sender = "";
        Assert.Equal(200, await Choose(code));

        // After four messages within an hour, the school is asked at once. The parent can type the digits of either of the last two.
        Assert.Equal((201, ""), await Reset());
        code = await Arrived(3);
        // Sign-up, the failed message and the one before this made three. The first request here
        // sends the fourth, with the same code, and the second is referred to the school.
        Assert.Equal([(201, ""), (201, "-")], [await Reset(), await Reset()]);
        Assert.Equal(code, await Arrived(4));

        // After 60 mistyped numbers at a school, families can still sign in there.
        backend.Sender = "203.0.113.9";
        for (var i = 0; i < 60; i++)
            Assert.Equal("sms", await SignUp(i));
        Assert.Equal(200, (await backend.Form("POST /v3/auth/login", "", "phone", TestBackend.Parent, "password", TestBackend.Password)).Code);
        // The 101st message isn't sent. The first right code of a phone allows one more.
        for (var i = 0; i < 40; i++)
            Assert.Equal("sms", await SendAgain(i));
        // The 60 sign-ups and 40 repeats make 100 messages from this sender. The phone registered
        // next is number 50, whose code is still unused, and it earns exactly one more.
        Assert.Equal("-", await SendAgain(40));
        var right = Query("SELECT code FROM codes WHERE phone = '+21621000050'");
        Assert.Equal(200, (await backend.Form("POST /v3/auth/register", "", "phone", "21000050", "countryId", "1", "password", right, "levelId", "5")).Code);
        Assert.Equal(("sms", "-"), (await SendAgain(40), await SendAgain(41)));
        backend.Sender = "203.0.113.10";
        Assert.Equal("sms", await SignUp(60));
        // Four messages went to the first phone, 100 to the numbers of one sender, one was earned
        // by the right code, and one came from the next sender, whose count is separate.
        await Arrived(4 + 100 + 1 + 1);

        async Task<string?> SignUp(int inNumber) => (await backend.Send("POST /v3/auth/check-phone", "", "en", "phone", $"{21_000_000 + inNumber}", "countryId", "1")).Data.Text("accessCode");
        // Uses GET because a repeated POST for the same number sends no second message.
        async Task<string?> SendAgain(int inNumber) => (await backend.Send($"GET /v3/auth/check-phone?phone={21_000_000 + inNumber}&countryId=1", "", "en")).Data.Text("accessCode");

        // A stranger with many addresses has five guesses, too.
        code = Query("SELECT code FROM codes WHERE purpose = 'reset'");
        // Senders 11 to 15 each guess wrong once. The sixth try has the right code but gets 429,
        // so the guesses are counted per code and not per sender.
        for (var i = 11; i <= 16; i++)
        {
            backend.Sender = $"203.0.113.{i}";
            Assert.Equal(i < 16 ? 422 : 429, await Choose(i < 16 ? "wrong" : code));
        }
        // If no message arrives, the parent calls the school, perhaps on the next day.
        backend.Time.Pass(TimeSpan.FromDays(1));
        Assert.Contains(code, Families.TellCode(backend.DataFolder, Phone, backend.Time));

        // Waits for the given number of messages since the start of the test, not for new ones,
        // and returns the code in the last line.
        async Task<string> Arrived(int inCount)
        {
            var sent = Path.Combine(folder, "sent");
            string[] lines;
            while ((lines = File.Exists(sent) ? await File.ReadAllLinesAsync(sent) : []).Length < inCount)
                await Task.Delay(10, limit.Token);
            Assert.Matches(@"^\+2162\d{7} Lumora: your code is \d{4}\. ", lines[^1]);
            return lines[^1].Split(' ')[5][..4];
        }

        async Task<string?> Check(string inCode = "") => (await Send("check-phone", "code", inCode)).Data.Text("accessCode");
        async Task<int> Register(string inCode) => (await Send("register", "password", inCode, "levelId", "5")).Code;
        async Task<int> Choose(string inCode) => (await Send("password-reset/reset", "token", inCode, "password", inCode)).Code;
        // An answer without "data" gives an empty text, which here means that a message was sent.
        // With "data", "-" means that the parent has to ask the school.
        async Task<(int, string?)> Reset() => await Send("password-reset/create") is var answer && answer.Json.TryGetProperty("data", out var known) ? (answer.Code, known.Text("accessCode")) : (answer.Code, "");
        Task<Answer> Send(string inPath, params string[] inForm) => backend.Send("POST /v3/auth/" + inPath, "", "en", ["phone", Phone, "countryId", "1", .. inForm]);

        string Query(string inSql)
        {
            // Without pooling, the file is closed as soon as the query ends, so no idle connection
            // keeps hold of the back-end's database.
            using var database = new SqliteConnection($"Data Source={backend.DataFolder}/backend.db;Pooling=False");
            database.Open();
            using var query = database.CreateCommand();
            query.CommandText = inSql;
            return $"{query.ExecuteScalar()}";
        }
    }
}
