/*
 * Write paints the sheets, copies the clips, writes the catalogue and then copies the documents.
 * On the way AddFile records name, size and hash in files, while Write itself fills assets and
 * narrows clipHead. WriteCatalog stores all three, so it must run after the last AddFile. The
 * lists are never emptied, so an instance is good for one Write.
 */
using System.IO.Compression;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Norvel.Content.Pictures;
using Norvel.Content.Voices;

namespace Norvel.Content.Building;

/// <summary>
/// Writes the folder that the back-end serves: sprite sheets, clips, their catalogue and the documents. The same content always gives the
/// same bytes.
/// </summary>
sealed class ResourceWriter(string inContentFolder, string inOutFolder)
{
    const string CatalogName = "catalog_ExternalRemoteCatalog";
    /// <summary>
    /// A new zip entry would otherwise carry the current time, and the archive would differ with
    /// each run. Zip can't store years before 1980.
    /// </summary>
    static readonly DateTimeOffset FixedTime = new(2000, 1, 1, 0, 0, 0, TimeSpan.Zero);

    readonly string platformFolder = Path.Combine(inOutFolder, "resources", "V13", "prod", "Android");
    readonly List<object> files = [], assets = [];
    // The bytes with which all clips begin. The catalogue contains them, so that the program downloads them only once.
    byte[]? clipHead;

    public void Write(IReadOnlyList<Sheet> inSheets, PictureLibrary inLibrary, IEnumerable<Clip> inClips)
    {
        Directory.CreateDirectory(Path.Combine(platformFolder, "files"));
        // Sheets are painted in parallel, but AsOrdered keeps their order, on which Zip relies to
        // pair each image with its sheet. The lists are filled afterwards in a plain loop, as List
        // isn't made for several threads.
        var painted = inSheets.AsParallel().AsOrdered().Select(sheet => SheetPainter.Paint(sheet, inLibrary)).ToList();
        foreach (var (sheet, image) in inSheets.Zip(painted))
        {
            AddFile(sheet.Key + ".png", image);
            var picture = new { name = sheet.Key + "_0", x = 0, y = 0, w = sheet.Width, h = sheet.Height };
            assets.Add(new { key = sheet.Key, kind = "sprites", file = sheet.Key + ".png", sprites = new[] { picture } });
        }

        foreach (var clip in inClips)
        {
            var sound = File.ReadAllBytes(VoiceBook.FileOf(inContentFolder, clip.id));
            // The first clip is compared with itself, so the head starts as the whole clip and can
            // only shrink: "OggS1" and then "OggS2" leave "OggS". With a single clip, the
            // catalogue contains all of it.
            clipHead = sound[..sound.AsSpan().CommonPrefixLength(clipHead ?? sound)];
            AddFile(clip.reference + ".ogg", sound);
            assets.Add(new { key = clip.reference, kind = "clip", file = clip.reference + ".ogg" });
        }

        WriteCatalog();
        var documents = Directory.CreateDirectory(Path.Combine(inOutFolder, "resources", "documents")).FullName;
        // Takes the files directly in the folder, not those in subfolders. File.Copy throws if the
        // target exists, so the documents must not be in the output folder yet.
        foreach (var file in Directory.GetFiles(Path.Combine(inContentFolder, "documents")))
            File.Copy(file, Path.Combine(documents, Path.GetFileName(file)));
    }

    void AddFile(string inName, byte[] inBytes)
    {
        File.WriteAllBytes(Path.Combine(platformFolder, "files", inName), inBytes);
        files.Add(new { name = inName, size = inBytes.Length, sha256 = Hash(inBytes) });
    }

    void WriteCatalog()
    {
        // These bytes are made once and used for the file, its hash and the archive, so the three
        // agree. Without clips the head is an empty array.
        var json = JsonSerializer.SerializeToUtf8Bytes(new { format = 1, root = "files/", clipHead = clipHead ?? [], files, assets }, Json.Output);
        File.WriteAllBytes(Path.Combine(platformFolder, CatalogName + ".json"), json);
        File.WriteAllText(Path.Combine(platformFolder, CatalogName + ".hash"), Hash(json), Encoding.ASCII);
        using var archive = new ZipArchive(File.Create(Path.Combine(platformFolder, CatalogName + ".zip")), ZipArchiveMode.Create);
        var entry = archive.CreateEntry(CatalogName + ".json", CompressionLevel.Optimal);
        entry.LastWriteTime = FixedTime;
        // Declared after the archive and therefore closed before it, as the archive writes its
        // table of contents when it is disposed.
        using var stream = entry.Open();
        stream.Write(json);
    }

    static string Hash(byte[] inBytes) => Convert.ToHexStringLower(SHA256.HashData(inBytes));
}
