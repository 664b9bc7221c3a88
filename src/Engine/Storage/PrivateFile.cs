namespace Norvel.Engine;

/// <summary>Writes files that only their owner may read. Each is written under another name first, so it is always complete.</summary>
public static class PrivateFile
{
    public const string NewSuffix = ".new";

    public static void CreateFolder(string inFolder)
    {
        if (OperatingSystem.IsWindows()) Directory.CreateDirectory(inFolder);
        else Directory.CreateDirectory(inFolder, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute);
    }

    public static void Write(string inPath, ReadOnlySpan<byte> inContent)
    {
        var path = inPath + NewSuffix;
        // A file left behind by a killed process might have other permissions, so it is deleted and not reused.
        File.Delete(path);
        var options = new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write, Share = FileShare.None };
        // On Windows, other users can't read the user's data folder anyway.
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        using (var file = new FileStream(path, options))
        {
            file.Write(inContent);
            file.Flush(flushToDisk: true);
        }
        Move(path, inPath);
    }

    /// <summary>Renames a file and replaces the one at the target.</summary>
    public static void Move(string inPath, string inTarget) => Retry(() => File.Move(inPath, inTarget, overwrite: true));

    /// <summary>Returns nothing for files without a length, such as named pipes and devices: reading them might never end.</summary>
    public static byte[] Read(string inPath)
    {
        byte[] content = [];
        Retry(() =>
        {
            if (new FileInfo(File.ResolveLinkTarget(inPath, returnFinalTarget: true)?.FullName ?? inPath).Length > 0) content = File.ReadAllBytes(inPath);
        });
        return content;
    }

    /// <summary>Windows refuses access to a file while another program, such as a virus scanner, has it open: then the call is retried for a second.</summary>
    static void Retry(Action inCall)
    {
        if (!OperatingSystem.IsWindows() || !SpinWait.SpinUntil(HasSucceeded, 1000)) inCall();

        bool HasSucceeded()
        {
            try
            {
                inCall();
                return true;
            }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException) { return false; }
        }
    }
}
