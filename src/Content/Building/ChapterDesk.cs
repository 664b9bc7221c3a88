using Norvel.Content.Pictures;
using Norvel.Content.Voices;

namespace Norvel.Content.Building;

/// <summary>What all questions of a chapter need: its language, its tags, the numbers of pictures and clips, and where faults go.</summary>
sealed class ChapterDesk(string inFile, Chapter inChapter, IReadOnlyList<Label> inTags, IconBook inIcons, VoiceBook inVoices, IReadOnlySet<string> inDocuments, Faults inFaults)
{
    public int ChapterId => inChapter.id;

    public int Language => inChapter.language;

    /// <summary>The question being built, for the faults.</summary>
    public string Where { get; set; } = "";

    public int Picture(string inName) => inIcons.GetId(IconBook.Pictures, inName, inFile, Where);

    /// <param name="inSeconds">Exact length of a clip that has yet to be recorded, 0 as long as the words take.</param>
    public int Voice(string inText, int inSeconds = 0) => inText == "" ? 0 : inVoices.GetId(Language, inText, inFile, Where, inSeconds);

    public Label? Tag(string inName)
    {
        var tag = inTags.FirstOrDefault(tag => tag.label == inName);
        if (tag is null)
            Fault($"the tag \"{inName}\" doesn't exist for this year and subject");
        return tag;
    }

    /// <summary>"{res}/exam.pdf" is a document of the course, all else lies on the web.</summary>
    public void CheckAddress(string inAddress)
    {
        const string Documents = "{res}/";
        if (inAddress.StartsWith(Documents) ? !inDocuments.Contains(inAddress[Documents.Length..].Split('?')[0]) : inAddress != "" && !inAddress.StartsWith("https://"))
            Fault($"there is no document \"{inAddress}\"");
    }

    public void Fault(string inText) => inFaults.Add(inFile, inText, Where);
}
