namespace Norvel.Content.Sources;

static class SourceFiles
{
    /// <returns>The content folder beside or above the current folder, or null if there is none.</returns>
    public static string? FindFolder()
    {
        for (var folder = new DirectoryInfo(Environment.CurrentDirectory); folder is not null; folder = folder.Parent)
            if (File.Exists(Path.Combine(folder.FullName, "content", "templates.json")))
                return Path.Combine(folder.FullName, "content");
        return null;
    }

    /// <summary>
    /// Returns file names relative to the content folder ("texts/hub.json"), in the same order on every machine. Editors and file managers
    /// put hidden files of their own beside the content, such as .DS_Store, so names that begin with a dot are left out.
    /// </summary>
    public static IEnumerable<string> List(string inContentFolder, string inSubfolder, string inPattern)
    {
        var folder = Path.Combine(inContentFolder, inSubfolder);
        string[] paths = Directory.Exists(folder) ? Directory.GetFiles(folder, inPattern) : [];
        return paths.Select(Path.GetFileName).Where(static name => !name!.StartsWith('.')).Select(name => $"{inSubfolder}/{name}").Order(StringComparer.Ordinal);
    }
}
