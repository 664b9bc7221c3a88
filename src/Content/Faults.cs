using System.Text.Json;

namespace Norvel.Content;

/// <summary>One fault in the content, and the file below the content folder in which it has to be corrected.</summary>
/// <param name="Line">0 if the sentence itself names the position.</param>
sealed record Fault(string File, string Sentence, int Line = 0)
{
    /// <summary>Formats the fault like a compiler's error, so that every build shows it as its own error and stops.</summary>
    public override string ToString() => $"content/{File}{(Line > 0 ? $"({Line})" : "")} : error LESSON: {Sentence}";
}

/// <summary>The faults found in the content.</summary>
sealed class Faults
{
    readonly List<Fault> found = [];

    public IReadOnlyList<Fault> Found => found;

    /// <param name="inPlace">The position in the file, such as "exercise 1, question 2".</param>
    public void Add(string inFile, string inSentence, string inPlace = "") => Add(new Fault(inFile, inPlace == "" ? inSentence : $"{inPlace}: {inSentence}"));

    void Add(Fault inFault)
    {
        // Some files are read more than once.
        if (!found.Contains(inFault))
            found.Add(inFault);
    }

    /// <returns>Null if the file doesn't fit its record, which is a fault.</returns>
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

    /// <summary>The error's message without its line number, which is wrong for a question's fields, because they are read one by one.</summary>
    public static string Reason(Exception inError) => inError.Message.Split(" | ")[0];
}
