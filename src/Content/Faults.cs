using System.Text.Json;

namespace Norvel.Content;

/// <summary>One mistake and the file, below the content folder, in which it has to be mended.</summary>
sealed record Fault(string File, string Sentence)
{
    /// <summary>In the form of a compiler's error: every build shows such lines as its own.</summary>
    public override string ToString() => $"content/{File} : error LESSON: {Sentence}";
}

/// <summary>What is wrong with the content.</summary>
sealed class Faults
{
    readonly List<Fault> found = [];

    public IReadOnlyList<Fault> Found => found;

    public void Add(string inFile, string inSentence)
    {
        var fault = new Fault(inFile, inSentence);
        if (!found.Contains(fault))
            found.Add(fault);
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
            var text = File.ReadAllText(path);
            if (text.Contains('\uFFFD'))
                Add(inFile, "some letters can't be read: save the file as UTF-8");
            return JsonSerializer.Deserialize<T>(text, Json.Source);
        }
        catch (JsonException error)
        {
            // Its own words end with the place, counted from 0.
            Add(inFile, $"can't be read: {(error.LineNumber is { } line ? $"line {line + 1}: " : "")}{error.Message.Split(" Path: ")[0]}");
            return null;
        }
    }
}
