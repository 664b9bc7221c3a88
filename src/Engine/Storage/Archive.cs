using System.IO.Compression;

namespace Norvel.Engine;

public static class Archive
{
    /// <summary>Returns the content of one file of a zip archive.</summary>
    /// <exception cref="InvalidDataException">The archive is damaged, or has no such file.</exception>
    public static byte[] Read(byte[] inArchive, string inName)
    {
        using var archive = new ZipArchive(new MemoryStream(inArchive));
        using var file = archive.GetEntry(inName)?.Open() ?? throw new InvalidDataException("The archive has no file " + inName);
        using var content = new MemoryStream();
        file.CopyTo(content);
        return content.ToArray();
    }
}
