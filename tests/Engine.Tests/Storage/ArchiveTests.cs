/*
 * Checks that Archive.Extract either puts all files of a zip file into a folder or changes
 * nothing. Each test starts with two old files in a temporary folder, which Dispose removes, and
 * Zip writes the archive beside them.
 */
using System.IO.Compression;
using Norvel.Engine;

namespace Norvel.Tests.Storage;

public sealed class ArchiveTests : IDisposable
{
    readonly TestFolder folder = new();

    public ArchiveTests()
    {
        Directory.CreateDirectory(folder["data"]);
        File.WriteAllText(folder["data/catalogue.json"], "old");
        File.WriteAllText(folder["data/other.txt"], "kept");
    }

    public void Dispose() => folder.Dispose();

    [Fact]
    public void FilesTakeThePlaceOfOlderOnes()
    {
        Archive.Extract(Zip("catalogue.json", "sub/new.txt"), folder["data"]);
        Assert.Equal("fresh", File.ReadAllText(folder["data/catalogue.json"]));
        Assert.Equal("fresh", File.ReadAllText(folder["data/sub/new.txt"]));
        Assert.Equal("kept", File.ReadAllText(folder["data/other.txt"]));
    }

    /// <summary>
    /// The third name leads to a neighbour whose path also begins with that of the data folder, so
    /// comparing the beginnings of paths is not enough. Null stands for a damaged archive.
    /// </summary>
    [Theory]
    [InlineData("../escaped.txt")]
    [InlineData("sub/../../escaped.txt")]
    [InlineData("../data.new.txt")]
    [InlineData("/escaped.txt")]
    [InlineData(null)]
    public void AnArchiveThatLeadsOutOrIsDamagedChangesNothing(string? inName)
    {
        // The good entry comes first, so extracting before all names are checked would already
        // have replaced the catalogue.
        var archive = Zip("catalogue.json", inName ?? "x");
        if (inName is null) File.WriteAllBytes(archive, File.ReadAllBytes(archive)[..40]);
        Assert.Throws<InvalidDataException>(() => Archive.Extract(archive, folder["data"]));
        Assert.Equal("old", File.ReadAllText(folder["data/catalogue.json"]));
        // Leftover temporary files would show up here too.
        Assert.Equal(["archive.zip", "catalogue.json", "other.txt"],
            Directory.GetFiles(folder.Path, "*", SearchOption.AllDirectories).Select(Path.GetFileName).Order());
        Assert.False(File.Exists("/escaped.txt"));
    }

    string Zip(params string[] inNames)
    {
        using var archive = ZipFile.Open(folder["archive.zip"], ZipArchiveMode.Create);
        foreach (var name in inNames)
        {
            // Closed in each round, because a new archive allows only one open entry at a time.
            using var entry = new StreamWriter(archive.CreateEntry(name).Open());
            entry.Write("fresh");
        }
        return folder["archive.zip"];
    }
}
