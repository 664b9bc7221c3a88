using Dapper;
using Microsoft.Data.Sqlite;
using Norvel.Backend;
using Norvel.Backend.Storage;

namespace Norvel.Tests;

/// <summary>
/// The files in "earlier-versions" are real ones: each was written by the last program that had its version, after a child had
/// played. They are never changed.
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

    // That of the present version may be missing until the next one begins.
    public static TheoryData<int> Versions => [.. Enumerable.Range(2, Store.SchemaVersion - 1).Where(version => version < Store.SchemaVersion || File.Exists(FileOf(version)))];

    /// <summary>The game and the authoring tool open it at the same moment.</summary>
    [Theory]
    [MemberData(nameof(Versions))]
    public async Task AFileOfAnEarlierVersionIsCarriedOn(int inVersion)
    {
        var neighbour = Task.FromResult<BackendServer>(null!);
        var fresh = Shape();
        await backend.Restart(inMeanwhile: () =>
        {
            foreach (var file in Directory.GetFiles(backend.DataFolder, "backend.db*"))
                File.Delete(file);
            using (var database = Open())
            {
                database.Execute(File.ReadAllText(FileOf(inVersion)));
                // A device that was away for long has to sign in again.
                database.Execute("PRAGMA journal_mode = WAL; UPDATE tokens SET usedAt = strftime('%Y-%m-%dT%H:%M:%SZ')");
            }
            neighbour = Task.Run(() => BackendServer.StartAsync(TestBackend.Options(0, backend.DataFolder)));
        });
        await using var other = await neighbour;
        Assert.Equal(fresh, Shape());

        // The device goes on where it was: two of its nine cakes shown but not reported, half a minute reported already.
        for (var i = 0; i < 2; i++)
            await backend.Form("POST /v2/students/1002/achievements", Device, "cakes", "3", "report", "next", "timeIncrement", "40");
        await backend.Form("POST /v2/students/1002/tumbo", Device, "cakes", "10");
        var own = await Ask("/v3/students/1002/achievements");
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

    async Task<System.Text.Json.JsonElement> Ask(string inPath) => (await backend.Send("GET " + inPath, Device)).Data;

    SqliteConnection Open() => new($"Data Source={backend.DataFolder}/backend.db;Pooling=False");

    /// <summary>The columns of all tables, and whatever hangs on them.</summary>
    List<string> Shape()
    {
        using var database = Open();
        return [.. database.Query<string>("""
            SELECT tables.name || '.' || columns.name || ' ' || columns.type FROM sqlite_schema AS tables, pragma_table_info(tables.name) AS columns WHERE tables.type = 'table'
            UNION SELECT sql FROM sqlite_schema WHERE type <> 'table' AND sql IS NOT NULL
            """)];
    }
}
