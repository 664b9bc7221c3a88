using System.Text;
using Dapper;
using Microsoft.Data.Sqlite;
using Norvel.Backend.Storage;

namespace Norvel.Tests;

/// <summary>
/// The files in "earlier-versions" are real databases: each was written by the program of that version, after a pupil had played. Once
/// users have databases of a version, its file is never changed.
/// </summary>
public sealed class UpgradeTests : IAsyncLifetime
{
    const int FirstVersion = 15;
    static readonly string Folder = Path.Combine(AppContext.BaseDirectory, "earlier-versions");

    readonly TestBackend backend = new();

    public ValueTask InitializeAsync() => backend.InitializeAsync();
    public ValueTask DisposeAsync() => backend.DisposeAsync();

    [Fact]
    public async Task ADatabaseOfAnyVersionIsUpgraded()
    {
        static string FileOf(int inVersion) => Path.Combine(Folder, $"version-{inVersion}.sql");
        var fresh = Shape();
        // Only a program of this version can write its file, so this must happen before the next version is begun.
        await File.WriteAllTextAsync(Path.Combine(Folder, "present.sql"), await Play());
        Assert.True(File.Exists(FileOf(Store.SchemaVersion)), $"Version {Store.SchemaVersion} is new: take over what this run has written, "
            + $"cp tests/Backend.Tests/{Path.GetRelativePath(Path.Combine(AppContext.BaseDirectory, "../../.."), Folder)}/present.sql tests/Backend.Tests/earlier-versions/version-{Store.SchemaVersion}.sql");
        for (var version = FirstVersion; version <= Store.SchemaVersion; version++)
        {
            await backend.Restart(inMeanwhile: () =>
            {
                foreach (var old in Directory.GetFiles(backend.DataFolder, "backend.db*"))
                    File.Delete(old);
                using var database = Open();
                database.Execute(File.ReadAllText(FileOf(version)));
            });
            var carriedOn = Shape();
            Assert.True(fresh.SequenceEqual(carriedOn), $"The tables of a store of version {version} differ from those of Schema.sql: {string.Join(", ", fresh.Except(carriedOn).Union(carriedOn.Except(fresh)))}. "
                + $"To change them, raise Store.SchemaVersion and write UpgradeFrom….sql");
            // Earlier versions didn't store which questions are complete. The question 704 has no answers.
            if (version < 21)
                using (var database = Open())
                {
                    Assert.Equal([(701, true), (704, false)], database.Query<(int, bool)>("SELECT id, isComplete FROM questions WHERE id IN (701, 704) ORDER BY id"));
                    // Their authoring tools disabled exercises, and today no screen can enable them again.
                    Assert.Empty(database.Query<int>("SELECT id FROM exercises WHERE NOT enabled"));
                }
            var device = await backend.SignInAnother();
            var counts = (await backend.Send("GET /v3/students/1002/achievements", device)).Data;
            var contest = (await backend.Send("GET /v2/students/1002/competitions", device)).Json.GetProperty("currentCompetitionData");
            Assert.Equal((10, 8, 2, 80), (counts.Int("cakes"), counts.Int("stars"), counts.Int("finishedChapters"), contest.Int("score")));
        }
    }

    /// <summary>
    /// Version 16 accepted any name and avatar, also those that the programs of other children couldn't show. Avatars that exist stay.
    /// </summary>
    [Fact]
    public async Task ImpossibleNamesAndAvatarsAreCorrected()
    {
        await backend.Restart(inMeanwhile: () =>
        {
            foreach (var old in Directory.GetFiles(backend.DataFolder, "backend.db*"))
                File.Delete(old);
            using var database = Open();
            database.Execute(File.ReadAllText(Path.Combine(Folder, "version-16.sql")));
            database.Execute("UPDATE users SET avatarId = 7 WHERE id = 1003; UPDATE users SET fullName = @name, avatarId = -5, gender = 2 WHERE id = 1002", new { name = "Adam" + new string('\u00a0', 60_000) });
        });
        var pupil = (await backend.Send("GET /v3/students/1002", await backend.SignIn())).Data;
        Assert.Equal(("Adam" + new string(' ', 96), 2), (pupil.Text("fullName"), pupil.Int("avatarId")));
        Assert.Equal(7, (await backend.Send("GET /v3/students/1003", await backend.SignIn())).Data.Int("avatarId"));
    }

    /// <summary>Sends typical requests of a family and of an author, and returns the whole database as SQL.</summary>
    async Task<string> Play()
    {
        var (own, staff) = (await backend.SignIn(), await backend.SignInStaff());
        async Task Send(string inRequest, params string[] inForm) => Assert.Equal(200, (await backend.Form(inRequest, own, inForm)).Code);

        await Send("POST /v2/students/1002/scores/chapters/301/reset");
        foreach (var exercise in new[] { 601, 602 })
            await Send("POST /v3/students/1002/scores", "scores[0]", $$"""{"exerciseId":{{exercise}},"stars":3,"isDone":true,"canUpdate":false,"payment":"{{exercise}}","round":2}""");
        await backend.Earn(own, inCakes: 3, inSeconds: 60, inNumber: "601");
        // A trophy, a hat, an eaten cake, a present, a message to support, and a change by an author.
        await Send("POST /v2/students/1002/reward/11/collect");
        await Send("POST /v2/students/1002/tumbo-item/71/attach");
        await Send("POST /v2/students/1002/tumbo", "spending", "a", "spentCakes", "1", "spentDonuts", "0", "happiness", "90", "energy", "85.5");
        await Send("POST /v2/students/1002/in-app-notifications/1/seen", "device", "a");
        await Send("POST /v3/support/conversation", "message", "Is there a second exam?", "number", "first");
        await backend.Form("PUT /v2/questions/702", staff, "hint", "Listen to them.");

        using var database = Open();
        var text = new StringBuilder("PRAGMA foreign_keys = OFF;\nBEGIN;\n");
        foreach (var (type, name, sql) in database.Query<(string, string, string)>("SELECT type, name, sql FROM sqlite_schema WHERE sql IS NOT NULL ORDER BY type <> 'table', rootpage").ToList())
        {
            text.Append(name == "sqlite_sequence" ? $"DELETE FROM {name}" : sql).Append(";\n");
            if (type != "table")
                continue;
            var values = string.Join(" || ',' || ", database.Query<string>("SELECT 'quote([' || name || '])' FROM pragma_table_info(@name)", new { name }));
            foreach (var row in database.Query<string>($"SELECT {values} FROM [{name}]"))
                text.Append($"INSERT INTO {name} VALUES({row});\n");
        }
        return text.Append($"PRAGMA user_version = {Store.SchemaVersion};\nCOMMIT;\n").ToString();
    }

    SqliteConnection Open() => new($"Data Source={backend.DataFolder}/backend.db;Pooling=False");

    /// <summary>The columns of all tables, and the SQL of all indexes, views and triggers.</summary>
    List<string> Shape()
    {
        using var database = Open();
        return [.. database.Query<string>("""
            SELECT tables.name || '.' || columns.name || ' ' || columns.type FROM sqlite_schema AS tables, pragma_table_info(tables.name) AS columns WHERE tables.type = 'table'
            UNION SELECT sql FROM sqlite_schema WHERE type <> 'table' AND sql IS NOT NULL
            """)];
    }
}
