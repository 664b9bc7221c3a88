using Norvel.Content.Sources;

namespace Norvel.Content;

/// <summary>One mistake and the file, below the content folder, in which it has to be mended.</summary>
/// <param name="Line">0 where it belongs to no line.</param>
sealed record Fault(string File, string Sentence, int Line = 0)
{
    /// <summary>In the form of a compiler's error: every build shows such lines as its own, and editors lead to the place.</summary>
    public override string ToString() => $"content/{File}{(Line > 0 ? $"({Line})" : "")} : error LESSON: {Sentence}";
}

/// <summary>What is wrong with the content.</summary>
sealed class Faults
{
    readonly List<Fault> found = [];
    readonly Dictionary<(string File, string Place), int> lines = [];

    public IReadOnlyList<Fault> Found => found;

    /// <param name="inPlace">Where in the file, such as "exercise 1, question 2".</param>
    /// <param name="inLine">0: the line on which this place begins.</param>
    public void Add(string inFile, string inSentence, string inPlace = "", int inLine = 0)
    {
        var line = inLine > 0 ? inLine : lines.GetValueOrDefault((inFile, inPlace));
        // A new line in a quoted text is shown as files write it.
        var fault = new Fault(inFile, (inPlace == "" ? inSentence : $"{inPlace}: {inSentence}").Replace("\n", "\\n"), line);
        if (!found.Contains(fault))
            found.Add(fault);
    }

    public void KnowPlace(string inFile, string inPlace, int inLine) => lines[(inFile, inPlace)] = inLine;

    /// <summary>Reads a source file. What doesn't fit into the record becomes a fault and is left out; a file without any sense gives nothing.</summary>
    public T? Read<T>(string inFolder, string inFile) where T : class
    {
        var path = Path.Combine(inFolder, inFile);
        if (File.Exists(path))
            return new SourceReader(inFile, File.ReadAllText(path), this).Read<T>();
        Add(inFile, "the file is missing");
        return null;
    }
}
