namespace Norvel.Content.Sources;

static class SourceFiles
{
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
