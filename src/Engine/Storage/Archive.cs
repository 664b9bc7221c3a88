using System.IO.Compression;

namespace Norvel.Engine;

public static class Archive
{
    /// <summary>
    /// Extracts a zip archive into a folder. All files are first extracted into
    /// another folder and then moved one by one, so a damaged archive changes nothing.
    /// </summary>
    /// <exception cref="InvalidDataException">The archive is damaged, or one of its names leads out of the folder.</exception>
    public static void Extract(string inArchive, string inFolder)
    {
        var fresh = Path.TrimEndingDirectorySeparator(Path.GetFullPath(inFolder)) + ".new";
        if (Directory.Exists(fresh)) Directory.Delete(fresh, recursive: true);
        Directory.CreateDirectory(fresh);
        try
        {
            using (var archive = ZipFile.OpenRead(inArchive))
            {
                var files = archive.Entries.Select(inEntry => (Entry: inEntry, Path: Inside(fresh, inEntry.FullName))).ToList();
                foreach (var (entry, path) in files)
                {
                    if (entry.Name == "")
                    {
                        Directory.CreateDirectory(path);
                        continue;
                    }
                    Directory.CreateDirectory(Path.GetDirectoryName(path)!);
                    entry.ExtractToFile(path, overwrite: true);
                }
            }
            foreach (var file in Directory.EnumerateFiles(fresh, "*", SearchOption.AllDirectories))
            {
                var target = Path.Combine(inFolder, Path.GetRelativePath(fresh, file));
                Directory.CreateDirectory(Path.GetDirectoryName(target)!);
                PrivateFile.Move(file, target);
            }
        }
        finally { Directory.Delete(fresh, recursive: true); }
    }

    static string Inside(string inFolder, string inName)
    {
        var path = Path.GetFullPath(Path.Combine(inFolder, inName));
        if (path.StartsWith(inFolder + Path.DirectorySeparatorChar, StringComparison.Ordinal)) return path;
        throw new InvalidDataException($"The archive holds a name outside its folder: {inName}");
    }
}
