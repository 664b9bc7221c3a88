using Norvel.Data;

namespace Norvel.Tests;

public class SettingsPlaceTests
{
    /// <summary>If two servers shared a folder, one would get the sign-in and the results that belong to the other.</summary>
    [Fact]
    public void EveryServerHasAFolderOfItsOwn()
    {
        string[] servers =
        [
            "https://school.example.org", "https://school-example.org", "http://localhost", "http://localhost:5000", "http://[::1]:5000", "https://school.example.org/a",
            "https://school.example.org/A", "https://مدرسة.example.org", $"https://{new string('a', 60)}.{new string('b', 60)}.org", $"https://{new string('a', 60)}.{new string('b', 60)}.com",
        ];
        var folders = servers.Select(static server => SettingsPlace.In("/data", new Uri(server))).Append(SettingsPlace.In("/data", null)).ToList();
        Assert.Equal(folders.Count, folders.Distinct(StringComparer.OrdinalIgnoreCase).Count());
        Assert.All(folders.SkipLast(1), static folder => Assert.Matches("^/data[/\\\\][a-z0-9._-]{1,120}$", folder));
        Assert.Equal(folders[0], SettingsPlace.In("/data", new Uri("HTTPS://School.Example.org:443/")));
    }
}
