/*
 * Climbs from the folder of the running tests until a folder holds content/templates.json, and
 * throws if even the root of the drive has none.
 */
namespace Norvel.Tests;

/// <summary>The content folder of this working tree.</summary>
static class TestContent
{
    public static string Folder { get; } = Find();

    static string Find()
    {
        var folder = new DirectoryInfo(AppContext.BaseDirectory);
        while (!File.Exists(Path.Combine(folder.FullName, "content", "templates.json")))
            folder = folder.Parent ?? throw new DirectoryNotFoundException("No content folder above the tests");
        return Path.Combine(folder.FullName, "content");
    }
}
