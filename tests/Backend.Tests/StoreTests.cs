using System.Text.Json.Nodes;

namespace Norvel.Tests;

public sealed class StoreTests : IAsyncLifetime
{
    readonly TestBackend backend = new();

    public ValueTask InitializeAsync() => backend.InitializeAsync();
    public ValueTask DisposeAsync() => backend.DisposeAsync();

    string PathOf(string inFile) => Path.Combine(backend.DataFolder, inFile);

    /// <summary>The accounts are in the database by then.</summary>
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
    public async Task AFirstStartOnAFullDiskIsMadeUpFor()
    {
        await backend.Restart(inMeanwhile: () =>
        {
            File.WriteAllText(PathOf("accounts.json"), "");
            File.Delete(PathOf("backend.db"));
        });
        Assert.Equal(2, (await backend.Send("GET /v3/students", await backend.SignIn())).Data.GetArrayLength());
    }

    /// <summary>Numbers below 100 stand for certain subjects, also where there was none to begin with.</summary>
    [Fact]
    public async Task TheFirstSubjectOfAnEmptyCourseIsNoneOfTheKnownOnes()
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

    /// <summary>Whoever knows how may still save what is in there. An empty file held families before, too.</summary>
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
