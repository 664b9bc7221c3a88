using Norvel.Content.Pictures;
using Norvel.Content.Voices;

namespace Norvel.Content.Building;

/// <summary>What all questions of a chapter share: its language, its tags, the ids of pictures and clips, and the list of faults.</summary>
sealed class ChapterDesk(string inFile, Chapter inChapter, IReadOnlyList<Label> inTags, IconBook inIcons, VoiceBook inVoices, IReadOnlySet<string> inDocuments, Faults inFaults)
{
    public int ChapterId => inChapter.id;

    public int Language => inChapter.language;

    /// <summary>The question being built, which the messages about faults name.</summary>
    public string Where { get; set; } = "";

    public int Picture(string inName) => inIcons.GetId(IconBook.Pictures, inName, inFile, Where);

    /// <param name="inSeconds">Exact length in seconds of a clip that isn't recorded yet; 0 for as long as the words take.</param>
    public int Voice(string inText, int inSeconds = 0) => inText == "" ? 0 : inVoices.GetId(Language, inText, inFile, Where, inSeconds);

    public Label? Tag(string inName)
    {
        var tag = inTags.FirstOrDefault(tag => tag.label == inName);
        if (tag is null)
            Fault($"the tag \"{inName}\" doesn't exist for this year and subject");
        return tag;
    }

    /// <summary>Adds a fault unless the address is a document of the course, such as "{res}/exam.pdf", or a web address.</summary>
    public void CheckAddress(string inAddress)
    {
        const string Documents = "{res}/";
        if (inAddress.StartsWith(Documents) ? !inDocuments.Contains(inAddress[Documents.Length..].Split('?')[0]) : inAddress != "" && !inAddress.StartsWith("https://"))
            Fault($"there is no document \"{inAddress}\"");
    }

    public void Fault(string inText) => inFaults.Add(inFile, inText, Where);
}
