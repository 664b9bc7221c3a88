using System.Text.RegularExpressions;

namespace Norvel.Backend.Storage;

static partial class PrivateFile
{
    // Another process may be making such a file just now.
    static readonly TimeSpan LongestWork = TimeSpan.FromMinutes(1);

    /// <summary>A name beside the file, for what is swapped in once it is complete.</summary>
    public static string Beside(string inPath) => $"{inPath}.{Guid.NewGuid():N}";

    /// <summary>Deletes what a process has left beside its files when it was killed.</summary>
    public static void DeleteUnfinished(string inFolder)
    {
        foreach (var file in new DirectoryInfo(inFolder).EnumerateFiles().Where(static file => Unfinished().IsMatch(file.Name) && file.LastWriteTimeUtc + LongestWork < DateTime.UtcNow))
        {
            try { file.Delete(); }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException)
            {
                // Something else reads it just now, such as a virus scanner. The next start tries again.
            }
        }
    }

    // The database puts two more files beside its own.
    [GeneratedRegex(@"\.[0-9a-f]{32}(-wal|-shm|-journal)?$")]
    private static partial Regex Unfinished();

    /// <summary>Made when missing, and then only its owner may read it: it will hold children's names or passwords.</summary>
    public static FileStream Open(string inPath)
    {
        // Shared and never emptied: another process may be making the same file just now.
        var options = new FileStreamOptions { Mode = FileMode.OpenOrCreate, Access = FileAccess.Write, Share = FileShare.ReadWrite };
        if (!OperatingSystem.IsWindows())
            options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        return new(inPath, options);
    }

    /// <summary>Writes beside the file and swaps it in, so that it is complete at every moment.</summary>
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

    /// <summary>Renames a file. Windows refuses that while another program, such as a virus scanner, has it or the file at the target open: then it is retried for at most a second.</summary>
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
