using Norvel.Content.Pictures;
using Norvel.Content.Voices;

namespace Norvel.Content.Building;

/// <summary>What all questions of a chapter need: its language, its tags, the numbers of pictures and clips, and where faults go.</summary>
sealed class ChapterDesk(string inFile, Chapter inChapter, IReadOnlyList<Label> inTags, IconBook inIcons, VoiceBook inVoices, IReadOnlySet<string> inDocuments, Faults inFaults)
{
    public string File => inFile;

    public int ChapterId => inChapter.id;

    public int Language => inChapter.language;

    /// <summary>How many have been named so far.</summary>
    public int FaultCount => inFaults.Found.Count;

    /// <summary>How many texts nobody speaks yet.</summary>
    public int TextCount => inVoices.Missing.Count;

    /// <summary>The question being built, for the faults.</summary>
    public string Where { get; set; } = "";

    public int Picture(string inName) => inIcons.GetId(IconBook.Pictures, inName, inFile, Where);

    public bool IsPicture(string inName) => inIcons.IsPicture(inName);

    public (float Width, float Height) SizeOf(string inPicture) => inIcons.SizeOf(inPicture);

    /// <param name="inSeconds">Exact length of a clip that has yet to be recorded, 0 as long as the words take.</param>
    public int Voice(string inText, int inSeconds = 0) => inText == "" ? 0 : inVoices.GetId(Language, inText, inFile, Where, inSeconds);

    /// <summary>Whether a text and what its voice says differ by a slip. Two words that there are, such as "read" and "red", differ on purpose.</summary>
    public bool IsMisspelt(string inText, string inSpoken) => Guess.IsSlip(inText, inSpoken) && !(inVoices.Knows(Language, inText) && inVoices.Knows(Language, inSpoken));

    public string Show(string inText) => Typography.Write(inText, Language);

    public Label? Tag(string inName)
    {
        var tag = inTags.FirstOrDefault(tag => tag.label == inName);
        if (tag is null)
            Fault($"the tag \"{inName}\" doesn't exist for this year and subject{Guess.Ask(inName, inTags.Select(static tag => tag.label), inTags.Count == 0 ? ": add it to course.json" : $": there are {string.Join(", ", inTags.Select(static tag => tag.label))}")}", "tags");
        return tag;
    }

    /// <summary>"{res}/exam.pdf" is a document of the course, all else lies on the web.</summary>
    public void CheckAddress(string inAddress)
    {
        const string Documents = "{res}/";
        if (inAddress.StartsWith(Documents) && !inDocuments.Contains(inAddress[Documents.Length..].Split('?')[0]))
            Fault($"there is no document \"{inAddress}\"{Guess.Ask(inAddress, inDocuments.Select(static name => Documents + name), ": put it into content/documents")}");
        else if (!inAddress.StartsWith(Documents) && inAddress != "" && !(Uri.TryCreate(inAddress, UriKind.Absolute, out var address) && address.Scheme is "http" or "https"))
            Fault($"\"{inAddress}\" can't be opened: write \"{Documents}{inAddress}\" if it lies in content/documents, else its whole address from https:// on");
    }

    /// <summary>Takes back what was said since there were so many of each.</summary>
    public void Forget(int inFaultCount, int inTextCount)
    {
        inFaults.Forget(inFaultCount);
        inVoices.Forget(inTextCount);
    }

    /// <param name="inAbout">The key or the field of the question that has to be mended.</param>
    public void Fault(string inText, string inAbout = "") => inFaults.Add(inFile, inText, Where, inAbout);
}
