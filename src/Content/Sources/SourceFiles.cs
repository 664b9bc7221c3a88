namespace Norvel.Content.Sources;

static class SourceFiles
{
    /// <summary>Returns file names relative to the content folder ("texts/hub.json"), in the same order on every machine.</summary>
    public static IEnumerable<string> List(string inContentFolder, string inSubfolder, string inPattern)
    {
        var folder = Path.Combine(inContentFolder, inSubfolder);
        string[] paths = Directory.Exists(folder) ? Directory.GetFiles(folder, inPattern) : [];
        return paths.Select(path => $"{inSubfolder}/{Path.GetFileName(path)}").Order(StringComparer.Ordinal);
    }
}
