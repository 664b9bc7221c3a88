using System.Text;
using System.Text.Json;
using Norvel.Content.Templates;

namespace Norvel.Content.Pictures;

/// <summary>
/// Copies the pictures for the program's own screens out of the whole set, in the set's own format: those that ui-pictures.txt names and
/// those of the exercise kinds.
/// </summary>
static class UiPictures
{
    const string ListFile = "ui-pictures.txt";

    public static SortedDictionary<string, object> Read(string inContentFolder, PictureLibrary inLibrary, Faults inFaults)
    {
        var icons = new SortedDictionary<string, object>(StringComparer.Ordinal);
        foreach (var name in File.ReadAllLines(Path.Combine(inContentFolder, ListFile)).Select(line => line.Trim()).Where(line => line != "" && line[0] != '#'))
            Add(ListFile, name);
        var kinds = inFaults.Read<TemplateFile>(inContentFolder, TemplateFile.Name) ?? new TemplateFile();
        foreach (var name in kinds.categories.Select(category => category.picture).Concat(kinds.templates.Select(template => template.picture)))
            Add(TemplateFile.Name, name);
        return icons;

        void Add(string inFile, string inName)
        {
            if (inLibrary.GetBody(inName) is { } body)
                icons[inName] = new { body };
            else if (inLibrary.IsFetched)
                inFaults.Add(inFile, $"there is no picture \"{inName}\"");
        }
    }

    public static void Write(SortedDictionary<string, object> inIcons, string inPath) =>
        File.WriteAllText(inPath, JsonSerializer.Serialize(new { prefix = "ui", width = 32, height = 32, icons = inIcons }, Json.Output), new UTF8Encoding(false));
}
