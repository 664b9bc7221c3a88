using System.Text;
using System.Text.Json;

namespace Norvel.Content.Pictures;

/// <summary>Cuts the pictures that the program's own screens show out of the whole set, in the set's own format.</summary>
static class UiPictures
{
    const string ListFile = "ui-pictures.txt";

    public static SortedDictionary<string, object> Read(string inContentFolder, PictureLibrary inLibrary, Faults inFaults)
    {
        var icons = new SortedDictionary<string, object>(StringComparer.Ordinal);
        foreach (var name in File.ReadAllLines(Path.Combine(inContentFolder, ListFile)).Select(line => line.Trim()).Where(line => line != "" && line[0] != '#'))
            if (inLibrary.GetBody(name) is { } body)
                icons[name] = new { body };
            else if (inLibrary.IsFetched)
                inFaults.Add(ListFile, $"there is no picture \"{name}\"");
        return icons;
    }

    public static void Write(SortedDictionary<string, object> inIcons, string inPath) =>
        File.WriteAllText(inPath, JsonSerializer.Serialize(new { prefix = "ui", width = 32, height = 32, icons = inIcons }, Json.Output), new UTF8Encoding(false));
}
