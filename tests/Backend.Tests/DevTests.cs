/*
 * Exercises the backend's /dev requests, which plant faults and list past requests, each test
 * against a backend of its own that xUnit sets up and disposes of.
 */
namespace Norvel.Tests;

public sealed class DevTests : IAsyncLifetime
{
    readonly TestBackend backend = new();

    public ValueTask InitializeAsync() => backend.InitializeAsync();
    public ValueTask DisposeAsync() => backend.DisposeAsync();

    /// <summary>The status that the caller gets, 0 for no response, and whether the request was carried out.</summary>
    [Theory]
    [InlineData("pass", 200, true)]
    [InlineData("status", 503, false)]
    [InlineData("cut", 0, false)]
    [InlineData("lose", 0, true)]
    [InlineData("half", 0, true)]
    public async Task AFaultDoesWhatItSays(string inFault, int inStatus, bool inIsStored)
    {
        var token = await backend.SignIn();
        // The skip of 1 spends itself on the first Cakes(), which uses the same request as the
        // earning, so the fault meets the earning of 5 cakes and, with times at 1, not the Cakes()
        // that checks it.
        await backend.Dev("POST /dev/faults", $$"""{"method":"POST","path":"/v2/students/*/achievements","skip":1,"times":1,"do":"{{inFault}}"}""");
        var cakes = await Cakes();
        int status;
        try
        {
            status = (await backend.Earn(token, inCakes: 5)).Code;
        }
        catch (HttpRequestException)
        {
            status = 0;
        }
        Assert.Equal(inStatus, status);
        Assert.Equal(cakes + (inIsStored ? 5 : 0), await Cakes());

        async Task<int> Cakes() => (await backend.Earn(token)).Json.Int("cakes");
    }

    [Fact]
    public async Task RequestsAreListedWithoutSecrets()
    {
        await backend.SignIn();
        Assert.Equal(404, (await backend.Dev("GET /dev/requests", inKey: "guess")).Code);
        // The refused request above is not the last one listed: the sign-in is.
        var request = (await backend.Dev("GET /dev/requests?after=0")).Json.EnumerateArray().Last();
        Assert.Equal("phone=20000001&password=***", request.Text("form"));
        Assert.Equal(200, request.Int("status"));
    }
}
