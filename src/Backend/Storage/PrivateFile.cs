namespace Norvel.Backend.Storage;

static class PrivateFile
{
    /// <summary>An empty file that only its owner may read: it will hold children's names or passwords.</summary>
    public static FileStream Create(string inPath)
    {
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows())
            options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        return new(inPath, options);
    }
}
