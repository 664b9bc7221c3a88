namespace Norvel.Backend.Storage;

static class PrivateFile
{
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
        var path = $"{inPath}.{Guid.NewGuid():N}";
        try
        {
            using (var file = Open(path))
            {
                inWrite(file);
                file.Flush(flushToDisk: true);
            }
            File.Move(path, inPath, overwrite: true);
        }
        catch
        {
            File.Delete(path);
            throw;
        }
    }
}
