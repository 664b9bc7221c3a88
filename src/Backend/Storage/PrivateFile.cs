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
}
