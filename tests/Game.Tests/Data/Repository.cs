namespace Norvel.Tests;

/// <summary>Finds files that tests read from the source tree.</summary>
static class Repository
{
    public static string PathOf(string inPath)
    {
        var folder = AppContext.BaseDirectory;
        while (!Path.Exists(Path.Combine(folder, inPath)))
            folder = Path.GetDirectoryName(folder) ?? throw new FileNotFoundException($"{inPath} is in no folder above the tests");
        return Path.Combine(folder, inPath);
    }
}
