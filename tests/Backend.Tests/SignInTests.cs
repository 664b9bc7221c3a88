namespace Norvel.Tests;

public sealed class SignInTests : IAsyncLifetime
{
    readonly TestBackend backend = new();

    public ValueTask InitializeAsync() => backend.InitializeAsync();
    public ValueTask DisposeAsync() => backend.DisposeAsync();

    async Task<int> Try(string inPhone, string inPassword) => (await backend.Form("POST /v3/auth/login", "", "phone", inPhone, "password", inPassword)).Code;

    [Fact]
    public async Task FiveWrongPasswordsCloseTheAccountForAQuarterOfAnHour()
    {
        for (var i = 0; i < 5; i++)
            Assert.Equal(401, await Try(TestBackend.Parent, "9999"));
        await backend.Restart();
        var closed = await backend.Form("POST /v3/auth/login", "", "phone", TestBackend.Parent, "password", TestBackend.Password);
        Assert.Equal(429, closed.Code);
        Assert.InRange(closed.RetryAfter!.Value.TotalSeconds, 800, 900);
        Assert.Equal(200, await Try(TestBackend.Other, TestBackend.Password));

        await backend.Dev("POST /dev/clock", """{"addSeconds":901}""");
        Assert.Equal(200, await Try(TestBackend.Parent, TestBackend.Password));
    }

    [Fact]
    public async Task AClockThatWasADayAheadClosesNothingOnceItIsRight()
    {
        const string phone = "20000099";
        async Task<int> CodesLeft() => (await backend.Form("POST /v3/auth/check-phone", "", "phone", phone, "countryId", "1")).Data.Int("resendSmsCount");
        await backend.Dev("POST /dev/clock", """{"addSeconds":86400}""");
        for (var i = 0; i < 5; i++)
            await Try(TestBackend.Parent, "9999");
        await CodesLeft();
        for (var i = 0; i < 3; i++)
            await backend.Send($"GET /v3/auth/check-phone?phone={phone}");
        Assert.Equal((429, 0), (await Try(TestBackend.Parent, TestBackend.Password), await CodesLeft()));
        await backend.Dev("POST /dev/clock", """{"addSeconds":-86400}""");
        Assert.Equal((200, 3), (await Try(TestBackend.Parent, TestBackend.Password), await CodesLeft()));
    }

    [Theory]
    [InlineData("20000001' OR '1'='1")]
    [InlineData("' UNION SELECT id FROM users --")]
    [InlineData("../../accounts.json")]
    [InlineData("")]
    public async Task OddPhonesAreJustUnknown(string inPhone)
    {
        Assert.Equal(401, await Try(inPhone, TestBackend.Password));
        Assert.Equal(422, (await backend.Form("POST /v3/auth/check-phone", "", "phone", inPhone, "countryId", "1")).Code);
        Assert.Equal(2, (await backend.Send("GET /v3/students", await backend.SignIn())).Data.GetArrayLength());
    }

    /// <summary>Whether or not a 0 is typed before it.</summary>
    [Fact]
    public async Task ANumberIsLookedForInItsOwnCountryFirst()
    {
        async Task<Answer> Check(string inPhone, string inCountry) => await backend.Form("POST /v3/auth/check-phone", "", "phone", inPhone, "countryId", inCountry);
        foreach (var (phone, country) in new[] { ("0612345678", "2"), ("612345678", "4") })
        {
            var code = (await Check(phone, country)).Data.Text("accessCode")!;
            Assert.Equal(200, (await backend.Form("POST /v3/auth/register", "", "phone", phone, "password", code, "countryId", country, "levelId", "5")).Code);
        }
        Assert.Equal(("0612345678", "612345678"), ((await Check("612345678", "2")).Data.Text("phone"), (await Check("0612345678", "4")).Data.Text("phone")));
    }

    [Fact]
    public async Task ATokenLastsOverARestartUntilItIsSignedOut()
    {
        var (phone, editor) = (await backend.SignIn(), await backend.SignInStaff());
        await backend.Restart();
        Assert.Equal("Salma Haddad", (await backend.Send("GET /v3/auth/parent", phone)).Data.Text("fullName"));
        Assert.Equal("editor", (await backend.Send("GET /v3/auth/parent", editor)).Data.Text("username"));

        Assert.Equal(200, (await backend.Send("POST /v3/auth/logout", phone)).Code);
        Assert.Equal(200, (await backend.Send("POST /v3/auth/logout", phone)).Code);
        Assert.Equal(401, (await backend.Send("GET /v3/auth/parent", phone)).Code);
        await backend.Dev("POST /dev/clock", $$"""{"addSeconds":{{91 * 24 * 3600}}}""");
        Assert.Equal(401, (await backend.Send("GET /v3/auth/parent", editor)).Code);
    }

    [Fact]
    public async Task AccountsAreTheOwnersAlone()
    {
        if (!OperatingSystem.IsWindows())
            foreach (var file in Directory.GetFiles(backend.DataFolder))
                Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(file));
        Assert.DoesNotContain("\"1234\"", await File.ReadAllTextAsync(Path.Combine(backend.DataFolder, "backend.db"), System.Text.Encoding.Latin1));
    }
}
