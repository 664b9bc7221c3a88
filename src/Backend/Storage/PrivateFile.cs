using System.Text.RegularExpressions;

namespace Norvel.Backend.Storage;

static partial class PrivateFile
{
    // Another process may still be writing a temporary file that was changed within this time.
    static readonly TimeSpan LongestWork = TimeSpan.FromMinutes(1);

    /// <summary>Returns a temporary name beside the file, for a new version that replaces the file once it is complete.</summary>
    public static string Beside(string inPath) => $"{inPath}.{Guid.NewGuid():N}";

    /// <summary>Deletes the temporary files of processes that were killed.</summary>
    public static void DeleteUnfinished(string inFolder)
    {
        foreach (var file in new DirectoryInfo(inFolder).EnumerateFiles().Where(static file => Unfinished().IsMatch(file.Name) && file.LastWriteTimeUtc + LongestWork < DateTime.UtcNow))
        {
            try { file.Delete(); }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException)
            {
                // Another program, such as a virus scanner, is reading the file. The next start deletes it.
            }
        }
    }

    // Matches temporary names, also with the endings of the files that SQLite creates beside a database.
    [GeneratedRegex(@"\.[0-9a-f]{32}(-wal|-shm|-journal)?$")]
    private static partial Regex Unfinished();

    /// <summary>Opens a file for writing. A new file can be read only by its owner: it will contain children's names or passwords.</summary>
    public static FileStream Open(string inPath)
    {
        var options = new FileStreamOptions { Mode = FileMode.OpenOrCreate, Access = FileAccess.Write, Share = FileShare.ReadWrite };
        if (!OperatingSystem.IsWindows())
            options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        return new(inPath, options);
    }

    /// <summary>Writes a temporary file that then replaces the old one, so that the file is complete at every moment.</summary>
    public static void Replace(string inPath, Action<Stream> inWrite)
    {
        var path = Beside(inPath);
        try
        {
            using (var file = Open(path))
            {
                inWrite(file);
                file.Flush(flushToDisk: true);
            }
            Move(path, inPath, inOverwrite: true);
        }
        catch
        {
            File.Delete(path);
            throw;
        }
    }

    /// <summary>Renames a file. Windows refuses this while another program, such as a virus scanner, has the file open: then the call is retried for a second.</summary>
    public static void Move(string inPath, string inTarget, bool inOverwrite)
    {
        if (!OperatingSystem.IsWindows() || !SpinWait.SpinUntil(TryMove, 1000))
            File.Move(inPath, inTarget, inOverwrite);

        bool TryMove()
        {
            try
            {
                File.Move(inPath, inTarget, inOverwrite);
                return true;
            }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException)
            {
                return false;
            }
        }
    }
}
