using System.Text.Json;
using SkiaSharp;

namespace Norvel.Engine;

sealed record RemoteFile(string Name, long Size, string Hash);

sealed record RemoteAsset(string Key, string Kind, RemoteFile File, IReadOnlyList<(string Name, SKRectI Cell)> Sprites);

/// <summary>The content of one catalogue file.</summary>
sealed class RemoteIndex
{
    const int Format = 1;

    readonly Dictionary<string, RemoteAsset> assets = [];
    byte[] clipHead = [];

    /// <summary>The folder of the files, relative to that of the catalogue file.</summary>
    public string Root { get; private init; } = "";
    /// <summary>The SHA-256 of the file.</summary>
    public string Hash { get; private init; } = "";

    public RemoteAsset Get(string inKey) =>
        assets.GetValueOrDefault(inKey) ?? throw new KeyNotFoundException($"The catalogue has no asset {inKey}");

    /// <summary>The files of these keys. A file that serves several keys is listed once.</summary>
    public List<RemoteFile> FilesOf(IEnumerable<string> inKeys) => [.. inKeys.Select(inKey => Get(inKey).File).Distinct()];

    /// <summary>The bytes with which the file begins, if the catalogue contains them. All clips begin with the same 3 kB, often half of their length.</summary>
    public byte[] HeadOf(RemoteFile inFile) => inFile.Name.EndsWith(".ogg", StringComparison.Ordinal) && inFile.Size > clipHead.Length ? clipHead : [];

    /// <exception cref="InvalidDataException">The content isn't a catalogue of a known format.</exception>
    public static RemoteIndex Read(byte[] inContent, string inHash)
    {
        try
        {
            using var json = JsonDocument.Parse(inContent);
            var root = json.RootElement;
            if (root.GetProperty("format").GetInt32() is var format and not Format)
                throw new InvalidDataException($"The catalogue has the unknown format {format}");
            var index = new RemoteIndex { Root = TextOf(root, "root"), Hash = inHash };
            if (root.TryGetProperty("clipHead", out var head)) index.clipHead = head.GetBytesFromBase64();
            var files = root.GetProperty("files").EnumerateArray().Select(ReadFile).ToDictionary(inFile => inFile.Name);
            foreach (var asset in root.GetProperty("assets").EnumerateArray())
            {
                var key = TextOf(asset, "key");
                var sprites = asset.TryGetProperty("sprites", out var cells) ? cells.EnumerateArray().Select(ReadSprite).ToList() : [];
                index.assets[key] = new RemoteAsset(key, TextOf(asset, "kind"), files[TextOf(asset, "file")], sprites);
            }
            return index;
        }
        catch (Exception error) when (error is JsonException or KeyNotFoundException or InvalidOperationException or ArgumentException or FormatException)
        {
            throw new InvalidDataException($"The catalogue can't be read: {error.Message}", error);
        }
    }

    static RemoteFile ReadFile(JsonElement inFile)
    {
        var hash = TextOf(inFile, "sha256");
        // The hash becomes the name of the copy on the disk, so it must not contain a path.
        if (hash.Length != 64 || !hash.All(char.IsAsciiHexDigitLower)) throw new FormatException($"Not a SHA-256: {hash}");
        return new RemoteFile(TextOf(inFile, "name"), inFile.GetProperty("size").GetInt64(), hash);
    }

    static (string, SKRectI) ReadSprite(JsonElement inSprite)
    {
        int Number(string inName) => inSprite.GetProperty(inName).GetInt32();
        return (TextOf(inSprite, "name"), SKRectI.Create(Number("x"), Number("y"), Number("w"), Number("h")));
    }

    static string TextOf(JsonElement inOwner, string inName) => inOwner.GetProperty(inName).GetString() ?? "";
}
