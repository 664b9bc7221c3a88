using System.Security.Cryptography;

namespace Norvel.Engine;

/// <summary>Local copies of remote files, named by their hash. A file that has its final name is always complete.</summary>
sealed class FileCache(string inFolder, Web inWeb)
{
    readonly HashSet<string> intact = [];
    readonly Dictionary<string, Task> arriving = [];

    public bool Has(RemoteFile inFile) => new FileInfo(PathOf(inFile)) is { Exists: true } copy && copy.Length == inFile.Size;

    /// <summary>Downloads a file. Two callers that want the same file share one download; only the first caller gets its progress.</summary>
    /// <param name="inHead">The bytes with which the file begins; only the rest is downloaded.</param>
    public Task Fetch(RemoteFile inFile, string inAddress, byte[] inHead, Action<int> inReceived)
    {
        lock (arriving)
        {
            if (arriving.TryGetValue(inFile.Hash, out var running)) return running;
            return arriving[inFile.Hash] = Task.Run(async () =>
            {
                try { await FetchNow(inFile, inAddress, inHead, inReceived); }
                finally
                {
                    lock (arriving) arriving.Remove(inFile.Hash);
                }
            });
        }
    }

    /// <summary>Reads a local copy. Its hash is checked once per process, which finds copies that were damaged on the disk.</summary>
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

    async Task FetchNow(RemoteFile inFile, string inAddress, byte[] inHead, Action<int> inReceived)
    {
        // Another call may have downloaded the file since the caller checked.
        if (Has(inFile)) return;
        Directory.CreateDirectory(inFolder);
        var arrived = PathOf(inFile) + ".new";
        try
        {
            await inWeb.Fetch(inAddress, arrived, inHead, inReceived);
            using (var content = File.OpenRead(arrived))
                if (content.Length != inFile.Size || Convert.ToHexStringLower(await SHA256.HashDataAsync(content)) != inFile.Hash)
                    throw new InvalidDataException($"The file {inFile.Name} arrived damaged");
            PrivateFile.Move(arrived, PathOf(inFile));
        }
        // Some proxies respond to a request for a part of a file with an error or with the wrong bytes. The whole file is requested then.
        catch (Exception error) when (inHead.Length > 0 && (error is InvalidDataException || error.Message.StartsWith("HTTP/1.1 ", StringComparison.Ordinal)))
        {
            await FetchNow(inFile, inAddress, [], inReceived);
        }
        finally { File.Delete(arrived); }
    }

    string PathOf(RemoteFile inFile) => Path.Combine(inFolder, inFile.Hash);

    /// <summary>The error for a missing or damaged copy. Callers recognise it by its text, delete the copy and download the file again.</summary>
    static InvalidDataException Damaged(RemoteFile inFile, Exception? inCause = null) =>
        new("Unable to load dependent bundle from location " + inFile.Name, inCause);
}
