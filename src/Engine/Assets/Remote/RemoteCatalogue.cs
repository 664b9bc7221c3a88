using System.Security.Cryptography;
using SkiaSharp;

namespace Norvel.Engine;

/// <summary>
/// Downloads picture sheets and clips, and loads those that were downloaded. Loaded assets are shared and counted: each load needs one
/// <see cref="Release"/>. All work runs in the background; the asset catalogue passes the results to the main thread.
/// </summary>
public sealed class RemoteCatalogue
{
    const int TransfersAtOnce = 16;

    sealed class Held(RemoteFile inFile, Task<object> inContent)
    {
        public RemoteFile File { get; } = inFile;
        public Task<object> Content { get; } = inContent;
        public int Holders { get; set; }
    }

    readonly PictureLibrary pictures;
    readonly FileCache files;
    readonly SheetCutter cutter = new();
    readonly Dictionary<string, Held> held = [];
    volatile RemoteIndex index = new();

    public RemoteCatalogue(string inDataFolder, Web inWeb, PictureLibrary inPictures)
    {
        pictures = inPictures;
        files = new FileCache(Path.Combine(inDataFolder, "asset_cache"), inWeb);
    }

    /// <summary>The address of the folder that holds the catalogue file, with a slash at its end. Files are downloaded from there.</summary>
    public string Address { get; set; } = "";

    /// <summary>The SHA-256 of the catalogue file in use.</summary>
    public string Hash => index.Hash;

    /// <summary>Reads a catalogue file, unless its content is in use already. If that fails, the previous catalogue stays in use.</summary>
    public void Load(string inPath) => Load(PrivateFile.Read(inPath));

    public void Load(byte[] inContent)
    {
        var hash = Convert.ToHexStringLower(SHA256.HashData(inContent));
        if (hash != index.Hash) index = RemoteIndex.Read(inContent, hash);
    }

    /// <exception cref="KeyNotFoundException">A key is not in the catalogue.</exception>
    public long MissingBytes(params IEnumerable<string> inKeys) => index.FilesOf(inKeys).Where(inFile => !files.Has(inFile)).Sum(inFile => inFile.Size);

    /// <param name="inProgress">Gets the progress from 0 to 1, on a background thread.</param>
    public async Task DownloadAsync(IEnumerable<string> inKeys, Action<float>? inProgress = null)
    {
        var now = index;
        var missing = now.FilesOf(inKeys).FindAll(inFile => !files.Has(inFile));
        long total = missing.Sum(inFile => inFile.Size), received = 0;
        var options = new ParallelOptions { MaxDegreeOfParallelism = TransfersAtOnce };
        await Parallel.ForEachAsync(missing, options, async (inFile, _) =>
            await files.Fetch(inFile, Address + now.Root + Uri.EscapeDataString(inFile.Name), now.HeadOf(inFile),
                inCount => inProgress?.Invoke(Math.Min(1, (float)Interlocked.Add(ref received, inCount) / total))));
        inProgress?.Invoke(1);
    }

    /// <summary>Loads the pictures of a sheet, in the sheet's order. Each name ends in "_" and the picture's number.</summary>
    public async Task<IReadOnlyList<Picture>> LoadSpritesAsync(string inKey) => (IReadOnlyList<Picture>)await Hold(inKey, "sprites", ReadSprites);

    public async Task<SoundClip> LoadClipAsync(string inKey) => (SoundClip)await Hold(inKey, "clip", inAsset => SoundClip.Read(inAsset.Key, files.Read(inAsset.File)));

    /// <summary>Releases one load of this key. The last release destroys the pictures or the clip.</summary>
    public void Release(string inKey)
    {
        Held? last;
        lock (held)
        {
            if (!held.TryGetValue(inKey, out last) || --last.Holders > 0) return;
            held.Remove(inKey);
        }
        if (!last.Content.IsCompletedSuccessfully) return;
        if (last.Content.Result is SoundClip clip) clip.Destroy();
        else foreach (var picture in (IReadOnlyList<Picture>)last.Content.Result) picture.Destroy();
    }

    /// <summary>Deletes the local copies of these keys' files, except files that another loaded key needs.</summary>
    public void Clear(params IEnumerable<string> inKeys)
    {
        var keys = inKeys.ToHashSet();
        HashSet<RemoteFile> needed;
        lock (held) needed = [.. held.Where(inOther => !keys.Contains(inOther.Key)).Select(inOther => inOther.Value.File)];
        foreach (var file in index.FilesOf(keys))
            if (!needed.Contains(file)) files.Delete(file);
    }

    async Task<object> Hold(string inKey, string inKind, Func<RemoteAsset, object> inRead)
    {
        var asset = index.Get(inKey);
        if (asset.Kind != inKind) throw new InvalidDataException($"The asset {inKey} is of the kind {asset.Kind}, not {inKind}");
        Held? mine;
        lock (held)
        {
            if (!held.TryGetValue(inKey, out mine)) mine = held[inKey] = new Held(asset.File, Task.Run(() => inRead(asset)));
            mine.Holders++;
        }
        try { return await mine.Content; }
        catch
        {
            // The failed task is removed, so that the next load starts again.
            lock (held)
                if (held.GetValueOrDefault(inKey) == mine) held.Remove(inKey);
            throw;
        }
    }

    /// <summary>
    /// Reads the pictures of a sheet. The sheet stays compressed in memory: decoded it takes up to 16 MB, and few of its pictures are ever shown.
    /// </summary>
    List<Picture> ReadSprites(RemoteAsset inAsset)
    {
        var file = files.Read(inAsset.File);
        var sheet = SKRectI.Create(SheetCutter.SizeOf(inAsset.File.Name, file));
        return inAsset.Sprites.Select(inSprite =>
        {
            var cell = inSprite.Cell;
            if (cell.IsEmpty || !sheet.Contains(cell)) throw new InvalidDataException($"The picture {inSprite.Name} lies outside its sheet");
            return new Picture(inSprite.Name, pictures.Cache, cell.Size, () => cutter.Cut(file, cell), () => cutter.CutSoon(file, cell));
        }).ToList();
    }
}
