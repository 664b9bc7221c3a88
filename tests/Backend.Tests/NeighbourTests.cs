using System.Net;
using System.Net.Sockets;
using System.Net.WebSockets;
using System.Text;
using Dapper;
using Microsoft.Data.Sqlite;
using Norvel.Backend;
using Norvel.Backend.Http;

namespace Norvel.Tests;

public class NeighbourTests
{
    [Fact]
    public async Task AServerWhosePortIsInUseDoesNotTouchItsData()
    {
        await using var backend = new TestBackend();
        await backend.InitializeAsync();
        var data = Path.Combine(backend.DataFolder, "other");
        await Assert.ThrowsAsync<IOException>(() => BackendServer.StartAsync(TestBackend.Options(new Uri(backend.Address).Port, data)));
        Assert.False(Directory.Exists(data));
    }

    /// <summary>Opening the data can take long, for example when a newer version upgrades them. No device may lose its connection or its sign-in by that.</summary>
    [Fact]
    public async Task RequestsWaitUntilTheDataAreOpen()
    {
        await using var backend = new TestBackend();
        await backend.InitializeAsync();
        using var client = new HttpClient { DefaultRequestHeaders = { Authorization = new("Bearer", await backend.SignIn()) } };
        using var busy = new SqliteConnection($"Data Source={backend.DataFolder}/backend.db;Pooling=False");
        busy.Open();
        busy.Execute("BEGIN IMMEDIATE");
        using var probe = new TcpListener(IPAddress.Loopback, 0);
        probe.Start();
        var port = ((IPEndPoint)probe.LocalEndpoint).Port;
        probe.Stop();
        var start = BackendServer.StartAsync(TestBackend.Options(port, backend.DataFolder));
        var asked = client.GetAsync($"http://127.0.0.1:{port}/v3/auth/parent");
        Assert.False(start.IsCompleted);
        busy.Execute("ROLLBACK");
        await using var server = await start;
        using var answer = await asked;
        Assert.Equal(200, (int)answer.StatusCode);
    }

    /// <summary>Each long request takes memory and may fill the disk. On a family's own back-end nothing of this is limited.</summary>
    [Fact]
    public async Task ACommonServerLimitsWhatOneFamilyAndStrangersSend()
    {
        await using var backend = new TestBackend();
        await backend.InitializeAsync();
        var (family, other) = (await backend.SignIn(), await backend.SignInAnother(TestBackend.Other));
        string[] large = [.. Enumerable.Range(0, 30).SelectMany(static i => new[] { $"unknown{i}", new string('a', 60_000) })];
        Task<Answer> Send(string inToken, int inPairs = 30) => backend.Form("POST /v3/students/1002/scores", inToken, large[..(2 * inPairs)]);
        Assert.Equal(200, (await Send(family)).Code);

        await backend.Restart(inAddress: new("https://lumora.school.example"));
        Assert.Equal(401, (await backend.Form("POST /v3/auth/check-phone", "", ["phone", "20000099", .. large[..2]])).Code);
        // The longest message to support takes 12 kB.
        Assert.Equal(200, (await backend.Form("POST /v3/devices/a/support/conversation", "", "message", new string('ش', 2000))).Code);
        var (sent, answer) = (0, await Send(family));
        for (; answer.Code == 200; answer = await Send(family))
            sent++;
        Assert.InRange(sent, 5, 10);
        Assert.Equal((429, true), (answer.Code, answer.RetryAfter > TimeSpan.Zero));
        // The refused request has cost nothing.
        Assert.Equal(200, (await Send(family, inPairs: 20)).Code);
        Assert.Equal(404, (await Send(other)).Code);

        // A caller with a copied access token can use up the rest, too. The family still reads and signs in.
        foreach (var pairs in (int[])[1, 0])
            while ((await Send(family, pairs)).Code == 200) { }
        Assert.Equal(200, (await backend.Send("GET /v3/students", await backend.SignInAnother())).Code);
    }

    /// <summary>One computer with thousands of sockets would take the memory of a common server. Its sockets don't keep the requests of the same school out.</summary>
    [Fact]
    public async Task ACommonServerLimitsTheSocketsOfOneAddress()
    {
        await using var backend = new TestBackend();
        await backend.InitializeAsync();
        await backend.Restart(inAddress: new("https://lumora.school.example"));
        backend.Sender = "203.0.113.7";
        var sockets = new List<ClientWebSocket>();
        for (var i = 0; i < 200; i++)
            Assert.Equal(101, await Open(backend.Sender));
        Assert.Equal((503, 101, 200), (await Open(backend.Sender), await Open("203.0.113.8"), (await backend.Send("GET /v3/countries")).Code));
        sockets.ForEach(static socket => socket.Dispose());

        async Task<int> Open(string inSender)
        {
            var socket = new ClientWebSocket { Options = { CollectHttpResponseDetails = true } };
            sockets.Add(socket);
            socket.Options.SetRequestHeader("X-Forwarded-For", inSender);
            await Record.ExceptionAsync(() => socket.ConnectAsync(new($"{backend.Address.Replace("http", "ws")}/push?token={sockets.Count}"), TestContext.Current.CancellationToken));
            return (int)socket.HttpStatusCode;
        }
    }

    /// <summary>One computer with thousands of open requests must not keep the others of its school out.</summary>
    [Fact]
    public async Task TheOldestRequestsOfAFullAddressEnd()
    {
        await using var backend = new TestBackend();
        await backend.InitializeAsync();
        await backend.Restart(inAddress: new("https://lumora.school.example"));
        backend.Sender = "203.0.113.7";
        using var limit = new CancellationTokenSource(TimeSpan.FromMinutes(1));
        var (server, body) = (new Uri(backend.Address), $"phone={TestBackend.Parent}&password={TestBackend.Password}");
        var open = new List<TcpClient>();
        for (var i = 0; i < 1010; i++)
        {
            open.Add(new(server.Host, server.Port));
            await Send(i, $"POST /v3/auth/login HTTP/1.1\r\nHost: {server.Authority}\r\nX-Forwarded-For: {backend.Sender}\r\nExpect: 100-continue\r\nContent-Length: {body.Length}\r\n\r\n");
            // The server waits for the body, so this request is open before the next one.
            Assert.StartsWith("HTTP/1.1 100", await Read(i));
        }
        for (var i = 0; i < 10; i++)
            Assert.Equal("", await Read(i));
        foreach (var i in (int[])[10, 1009])
        {
            await Send(i, body);
            Assert.StartsWith("HTTP/1.1 200", await Read(i));
        }
        Assert.Equal(200, (await backend.Form("POST /v3/auth/login", "", "phone", TestBackend.Other, "password", TestBackend.Password)).Code);
        open.ForEach(static client => client.Dispose());

        ValueTask Send(int inClient, string inText) => open[inClient].GetStream().WriteAsync(Encoding.ASCII.GetBytes(inText), limit.Token);

        async Task<string> Read(int inClient)
        {
            var answer = new byte[1000];
            try { return Encoding.ASCII.GetString(answer, 0, await open[inClient].GetStream().ReadAsync(answer, limit.Token)); }
            catch (IOException) { return ""; }
        }
    }

    /// <summary>The next turn is that of the asker who has used the database for the shortest time, not of the request that has waited longest.</summary>
    [Fact]
    public async Task ThoseWhoHaveUsedTheLeastAreNext()
    {
        var (turns, order) = (new Turns(1), new List<string>());
        using var isFree = new ManualResetEventSlim();
        using var lost = new CancellationTokenSource();
        Task<bool> Do(string inAsker, string inWork, CancellationToken inStop = default) => turns.Do(inAsker, () =>
        {
            order.Add(inWork);
            return inWork != "slow" || isFree.Wait(TimeSpan.FromMinutes(1));
        }, inStop);
        var slow = Task.Run(() => Do("busy", "slow"));
        Assert.True(SpinWait.SpinUntil(() => order.Count == 1, TimeSpan.FromMinutes(1)));
        Task<bool>[] others = [Do("busy", "next"), Do("a", "a1"), Do("b", "b1"), Do("a", "a2")];
        var cancelled = Do("c", "cancelled", lost.Token);
        lost.Cancel();
        await Assert.ThrowsAnyAsync<OperationCanceledException>(() => cancelled);
        isFree.Set();
        Assert.All(await Task.WhenAll([slow, .. others]), Assert.True);
        Assert.Equal(["slow", "a1", "b1"], order[..3]);
        Assert.Equal(["a2", "next"], order[3..].Order());
    }

    /// <summary>One pupil who sends hundreds of requests must not hold up the others of the same school, signed in or not.</summary>
    [Theory]
    [InlineData("Bearer {0}", "")]
    // A web page has the token in its address.
    [InlineData("Bearer nobody", "?token={0}")]
    // The requests come from a stranger, and a computer that a family knows needn't wait for them.
    [InlineData("Bearer nobody", "", "tablet")]
    public async Task EverybodyWaitsOnlyForTheirOwnRequests(string inHeader, string inQuery, string inDevice = "")
    {
        await using var backend = new TestBackend();
        await backend.InitializeAsync();
        var busy = await backend.SignIn();
        await backend.Restart(inAddress: new("https://lumora.school.example"));
        // The server learns the user of a token from its first request after a restart, or from the sign-in.
        Assert.Equal(200, (await backend.Send("GET /v3/students", busy)).Code);
        backend.Device = inDevice;
        var other = await backend.SignInAnother(TestBackend.Other);
        using var database = new SqliteConnection($"Data Source={backend.DataFolder}/backend.db;Pooling=False");
        database.Open();
        database.Execute("BEGIN IMMEDIATE");
        using var limit = new CancellationTokenSource(TimeSpan.FromMinutes(1));
        var (server, many) = (new Uri(backend.Address), new List<TcpClient>());
        for (var i = 0; i < 600; i++)
        {
            many.Add(new(server.Host, server.Port));
            var stream = many[i].GetStream();
            await stream.WriteAsync(Encoding.ASCII.GetBytes($"GET /v2/students/1002/reward-categories{string.Format(inQuery, busy)} HTTP/1.1\r\n"
                + $"Host: {server.Authority}\r\nAuthorization: {string.Format(inHeader, busy)}\r\nExpect: 100-continue\r\nContent-Length: 1\r\n\r\n"), limit.Token);
            // The server waits for the body, so this request is open before the next one.
            await stream.ReadExactlyAsync(new byte["HTTP/1.1 100 Continue\r\n\r\n".Length], limit.Token);
            await stream.WriteAsync("a"u8.ToArray(), limit.Token);
        }
        Task<Answer>[] others = [backend.Send("GET /v3/students", other), backend.Send("GET /v3/levels")];
        database.Execute("ROLLBACK");
        Assert.All(await Task.WhenAll(others), static answer => Assert.Equal(200, answer.Code));
        Assert.InRange(many.Count(static client => client.Available > 0), 0, 400);
        many.ForEach(static client => client.Dispose());
    }

    [Fact]
    public async Task ASignInDoesNotWaitForAHundredOfAnotherUser()
    {
        await using var backend = new TestBackend();
        await backend.InitializeAsync();
        await backend.Restart(inAddress: new("https://lumora.school.example"));
        var many = Enumerable.Range(0, 100).Select(_ => backend.SignInAnother()).ToList();
        await Task.WhenAny(many);
        await backend.SignInAnother(TestBackend.Other);
        Assert.InRange(many.Count(static signIn => signIn.IsCompleted), 1, 90);
        await Task.WhenAll(many);
    }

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
