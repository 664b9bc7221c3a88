using Norvel.Content.Sources;

namespace Norvel.Content;

/// <summary>One mistake and the file, below the content folder, in which it has to be mended.</summary>
/// <param name="Line">0 where it belongs to no line.</param>
sealed record Fault(string File, string Sentence, int Line = 0)
{
    /// <summary>For people.</summary>
    public override string ToString() => $"content/{File}{(Line > 0 ? $", line {Line}" : "")}: {Sentence}";

    /// <summary>In the form of a compiler's error: every build shows such lines as its own and stops.</summary>
    public string AsBuildError() => $"content/{File}{(Line > 0 ? $"({Line})" : "")} : error LESSON: {Sentence}";
}

/// <summary>What is wrong with the content.</summary>
sealed class Faults
{
    readonly List<Fault> found = [];
    readonly Dictionary<(string File, string Place), int> lines = [];
    readonly HashSet<(string File, string Place)> unread = [];

    public IReadOnlyList<Fault> Found => found;

    /// <param name="inPlace">Where in the file, such as "exercise 1, question 2".</param>
    /// <param name="inAbout">What the sentence is about there, by its key or as "field 3". When the reader could make nothing of it, that was said already.</param>
    /// <param name="inLine">0: the line on which this begins.</param>
    public void Add(string inFile, string inSentence, string inPlace = "", string inAbout = "", int inLine = 0)
    {
        var about = (inFile, Join(inPlace, inAbout));
        if (unread.Contains(about) || unread.Contains((inFile, inPlace)))
            return;
        // A quoted text may have several lines, a sentence has one.
        var fault = new Fault(inFile, (inPlace == "" ? inSentence : $"{inPlace}: {inSentence}").Replace('\n', ' '), inLine > 0 ? inLine : LineOf(inFile, about.Item2));
        if (!found.Contains(fault))
            found.Add(fault);
    }

    /// <summary>Leaves only the first ones.</summary>
    public void Forget(int inFirst) => found.RemoveRange(inFirst, found.Count - inFirst);

    /// <summary>The line on which something stands, or that of what it belongs to; 0 where nothing is known.</summary>
    public int LineOf(string inFile, string inPlace)
    {
        int line;
        for (var place = inPlace; !lines.TryGetValue((inFile, place), out line) && place != "";)
            place = place[..Math.Max(0, place.LastIndexOf(", ", StringComparison.Ordinal))];
        return line;
    }

    public void KnowPlace(string inFile, string inPlace, int inLine) => lines[(inFile, inPlace)] = inLine;

    /// <summary>What stands there was written in a wrong form, and that is named: nothing that follows from it is.</summary>
    public void KnowUnread(string inFile, string inPlace) => unread.Add((inFile, inPlace));

    public int Unread => unread.Count;

    public static string Join(string inPlace, string inName) => inPlace == "" ? inName : inName == "" ? inPlace : $"{inPlace}, {inName}";

    /// <summary>Enough of a quoted text to find it by.</summary>
    public static string Short(string inText) => inText.Length > 40 ? inText[..40].TrimEnd() + "…" : inText;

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
