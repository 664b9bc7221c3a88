using System.Security.Cryptography;

namespace Norvel.Engine;

/// <summary>Copies of remote files, named by their hash. Whatever lies here under its final name arrived whole.</summary>
sealed class FileCache(string inFolder, Web inWeb)
{
    readonly HashSet<string> intact = [];
    readonly Dictionary<string, Task> arriving = [];

    public bool Has(RemoteFile inFile) => new FileInfo(PathOf(inFile)) is { Exists: true } copy && copy.Length == inFile.Size;

    /// <summary>Two callers that want the same file share one transfer; the first one hears its progress.</summary>
    public Task Fetch(RemoteFile inFile, string inAddress, Action<int> inReceived)
    {
        lock (arriving)
        {
            if (arriving.TryGetValue(inFile.Hash, out var running)) return running;
            return arriving[inFile.Hash] = Task.Run(async () =>
            {
                try { await FetchNow(inFile, inAddress, inReceived); }
                finally
                {
                    lock (arriving) arriving.Remove(inFile.Hash);
                }
            });
        }
    }

    /// <summary>The hash is checked once per process; that is what finds a copy that was damaged on the disk.</summary>
    public byte[] Read(RemoteFile inFile)
    {
        byte[] content;
        try { content = File.ReadAllBytes(PathOf(inFile)); }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException) { throw Damaged(inFile, error); }
        bool isKnown;
        lock (intact) isKnown = intact.Contains(inFile.Hash);
        if (isKnown) return content;
        if (Convert.ToHexStringLower(SHA256.HashData(content)) != inFile.Hash) throw Damaged(inFile);
        lock (intact) intact.Add(inFile.Hash);
        return content;
    }

    public void Delete(RemoteFile inFile)
    {
        lock (intact) intact.Remove(inFile.Hash);
        if (File.Exists(PathOf(inFile))) File.Delete(PathOf(inFile));
    }

    async Task FetchNow(RemoteFile inFile, string inAddress, Action<int> inReceived)
    {
        // It may have arrived since the caller looked.
        if (Has(inFile)) return;
        Directory.CreateDirectory(inFolder);
        var arrived = PathOf(inFile) + ".new";
        try
        {
            await inWeb.Fetch(inAddress, arrived, inReceived);
            using (var content = File.OpenRead(arrived))
                if (content.Length != inFile.Size || Convert.ToHexStringLower(await SHA256.HashDataAsync(content)) != inFile.Hash)
                    throw new InvalidDataException($"The file {inFile.Name} arrived damaged");
            PrivateFile.Move(arrived, PathOf(inFile));
        }
        finally { File.Delete(arrived); }
    }

    string PathOf(RemoteFile inFile) => Path.Combine(inFolder, inFile.Hash);

    /// <summary>Callers know this text: they clear the copy and load once more.</summary>
    static InvalidDataException Damaged(RemoteFile inFile, Exception? inCause = null) =>
        new("Unable to load dependent bundle from location " + inFile.Name, inCause);
}
