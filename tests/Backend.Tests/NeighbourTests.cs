using Norvel.Backend;

namespace Norvel.Tests;

public class NeighbourTests
{
    /// <summary>The game and the authoring tool each start a server, and a user may open both at once on a new computer.</summary>
    [Fact]
    public async Task TwoServersShareOneDatabaseFromItsFirstMomentOn()
    {
        var folder = Directory.CreateTempSubdirectory("backend-");
        try
        {
            var options = TestBackend.Options(0, folder.FullName);
            var servers = await Task.WhenAll(Task.Run(() => BackendServer.StartAsync(options)), Task.Run(() => BackendServer.StartAsync(options)));
            await using var one = servers[0];
            await using var other = servers[1];
            using var client = new HttpClient();

            var login = await Post(one, "/v3/auth/login", "phone", TestBackend.Parent, "password", TestBackend.Password);
            client.DefaultRequestHeaders.Authorization = new("Bearer", login.Data.GetProperty("token").Text("token"));
            var before = await Cakes(other, 0);
            await Task.WhenAll(Enumerable.Range(0, 40).Select(i => Cakes(servers[i % 2], 1)));
            Assert.Equal(before + 40, await Cakes(one, 0));

            async Task<int> Cakes(BackendServer inServer, int inGained) =>
                (await Post(inServer, "/v2/students/1002/achievements", "gains[0]", $$"""{"number":"{{Guid.NewGuid()}}","cakes":{{inGained}}}""")).Json.Int("cakes");

            async Task<Answer> Post(BackendServer inServer, string inPath, params string[] inForm)
            {
                using var form = new FormUrlEncodedContent(inForm.Chunk(2).Select(pair => KeyValuePair.Create(pair[0], pair[1])));
                using var response = await client.PostAsync(inServer.BaseAddress + inPath, form);
                Assert.Equal(200, (int)response.StatusCode);
                return new(response.StatusCode, await response.Content.ReadAsStringAsync(), null);
            }
        }
        finally
        {
            folder.Delete(recursive: true);
        }
    }
}
