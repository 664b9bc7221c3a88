using System.Text.Json;

namespace Norvel.Content;

/// <summary>One mistake and the file, below the content folder, in which it has to be mended.</summary>
/// <param name="Line">0 where the sentence itself says the place.</param>
sealed record Fault(string File, string Sentence, int Line = 0)
{
    /// <summary>In the form of a compiler's error: every build shows such lines as its own and stops.</summary>
    public override string ToString() => $"content/{File}{(Line > 0 ? $"({Line})" : "")} : error LESSON: {Sentence}";
}

/// <summary>What is wrong with the content.</summary>
sealed class Faults
{
    readonly List<Fault> found = [];

    public IReadOnlyList<Fault> Found => found;

    /// <param name="inPlace">Where in the file, such as "exercise 1, question 2".</param>
    public void Add(string inFile, string inSentence, string inPlace = "") => Add(new Fault(inFile, inPlace == "" ? inSentence : $"{inPlace}: {inSentence}"));

    void Add(Fault inFault)
    {
        // Some files are read for several things.
        if (!found.Contains(inFault))
            found.Add(inFault);
    }

    /// <returns>Null for a file that doesn't fit its record, which is a fault.</returns>
    public T? Read<T>(string inFolder, string inFile) where T : class
    {
        try
        {
            return JsonSerializer.Deserialize<T>(File.ReadAllText(Path.Combine(inFolder, inFile)), Json.Source);
        }
        catch (JsonException error)
        {
            Add(new Fault(inFile, Reason(error), (int)(error.LineNumber ?? 0) + 1));
            return null;
        }
    }

    /// <summary>With the path to the culprit, without the place in the text that was read.</summary>
    public static string Reason(Exception inError) => inError.Message.Split(" | ")[0];
}
