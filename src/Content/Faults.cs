using System.Text.Json;

namespace Norvel.Content;

/// <summary>What is wrong with the content, each entry beginning with the file that has to be mended.</summary>
sealed class Faults
{
    readonly List<string> found = [];

    public IReadOnlyList<string> Found => found;

    public void Add(string inFile, string inFault)
    {
        var line = $"{inFile}: {inFault}";
        if (!found.Contains(line))
            found.Add(line);
    }

    /// <summary>Reads a source file; what can't be read becomes a fault and gives nothing.</summary>
    public T? Read<T>(string inFolder, string inFile) where T : class
    {
        var path = Path.Combine(inFolder, inFile);
        if (!File.Exists(path))
        {
            Add(inFile, "the file is missing");
            return null;
        }

        try
        {
            return JsonSerializer.Deserialize<T>(File.ReadAllText(path), Json.Source);
        }
        catch (JsonException error)
        {
            Add(inFile, $"can't be read: {error.Message}");
            return null;
        }
    }
}
