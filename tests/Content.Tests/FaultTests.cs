/*
 * Builds small courses with one deliberate fault or oddity and checks what the builder reports.
 * Build copies the top-level JSON files of the real content into a temporary folder, adds or
 * replaces one file and runs the builder; BuildQuestion wraps a single question in a chapter for
 * it. Tests then read Faults, Voices or Icons from the returned builder. Since exactly one fault
 * is usually expected, a mistake mustn't cause further reports.
 */
using Norvel.Content;
using Norvel.Content.Building;
using Norvel.Content.Pictures;

namespace Norvel.Tests;

/// <summary>Each fault is reported with its file, the position in it and the reason.</summary>
public sealed class FaultTests : IDisposable
{
    const string Chapter = "course/999-test.json";

    /// <summary>
    /// xUnit creates an instance for each case, so no case sees the files of another. Dispose
    /// deletes the folder with whatever a test has written into it.
    /// </summary>
    readonly string folder = Directory.CreateTempSubdirectory("content").FullName;

    /// <summary>
    /// A fault found while parsing has a line, here 2 because of the line break after the brace;
    /// one found in the meaning names only the file. An empty text counts as missing. Only the
    /// beginning is compared, so the rest of a message may change.
    /// </summary>
    [Theory]
    [InlineData(Chapter, "{\n\"title\": \"Test\" \"about\": \"?\" }", "content/course/999-test.json(2) : error LESSON: '\"' is invalid after a value.")]
    [InlineData(Chapter, "{\n\"titel\": \"Test\" }", "content/course/999-test.json(2) : error LESSON: The JSON property 'titel' could not be mapped")]
    [InlineData(Chapter, """{ "year": "Year 30", "subject": "English", "group": "Reading" }""", "content/course/999-test.json : error LESSON: the year \"Year 30\" doesn't exist")]
    [InlineData("texts/hub.json", """{ "HubLearn": { "ar": "", "fr": "a", "en": "a" } }""", "content/texts/hub.json : error LESSON: the text \"HubLearn\" is missing in \"ar\"")]
    public void AFaultyFileIsReported(string inFile, string inText, string inFault) => Assert.StartsWith(inFault, Assert.Single(Build(inFile, inText).Faults.Found).ToString());

    /// <summary>
    /// "* " marks a right answer. The expected position is question 2 because BuildQuestion puts a
    /// faultless question before this one.
    /// </summary>
    [Theory]
    [InlineData("""{ "kind": "SelectPhrase", "ask": "?", "fields": ["* a", "b"] }""", "there is no exercise kind \"SelectPhrase\"")]
    [InlineData("""{ "kind": "SelectPictures", "ask": "?", "fields": ["* cat", "dgo", "fish"] }""", "there is no picture \"dgo\"")]
    [InlineData("""{ "kind": "SelectPhrases", "ask": "?", "fields": ["* a"] }""", "Give at least two answers")]
    [InlineData("""{ "kind": "SelectPhrases", "ask": "?", "fields": ["a", "b"] }""", "No answer is right yet")]
    [InlineData("""{ "kind": "SelectPhrases", "ask": "?", "fields": ["* 1", "2", "3", "4", "5", "6", "7", "8", "9"] }""", "this kind takes 2 to 8 fields")]
    [InlineData("""{ "kind": "SelectPhrases", "ask": "?", "fields": ["* a", { "txt": "b" }] }""", "The JSON property 'txt' could not be mapped")]
    public void AFaultyQuestionIsReported(string inQuestion, string inFault) =>
        Assert.StartsWith($"content/{Chapter} : error LESSON: exercise 1, question 2: {inFault}", Assert.Single(BuildQuestion(inQuestion).Faults.Found).ToString());

    /// <summary>A voice that isn't recorded yet is no fault of the question. A word that pupils have to find gets no voice, because that would reveal it.</summary>
    [Theory]
    [InlineData("""{ "kind": "SelectAudioTemplate", "ask": "?", "fields": ["cat", { "text": "* 99", "says": "ninety-nine" }, "cat"] }""", "ninety-nine", "cat")]
    [InlineData("""{ "kind": "WriteWord", "ask": "?", "fields": ["xylophone", "abcd"] }""")]
    public void AMissingRecordingIsNoFault(string inQuestion, params string[] inTexts)
    {
        var builder = BuildQuestion(inQuestion);
        Assert.Empty(builder.Faults.Found);
        // "cat" stands in two fields but is expected once, and after "ninety-nine". The spoken
        // text replaces the written 99. The second case passes no texts, so nothing may be
        // missing.
        Assert.Equal(inTexts, builder.Voices.Missing.Select(static clip => clip.Text));
    }

    /// <summary>Lessons of authors use the numbers of clips, so a clip whose file is missing is recorded again under its number.</summary>
    [Fact]
    public void AClipWithoutItsFileKeepsItsNumber()
    {
        // Build copies only JSON files, so this text file has to be created here.
        File.WriteAllText(Path.Combine(folder, "ui-pictures.txt"), "");
        var builder = Build("clips/clips.txt", "201\t10\tcat\n");
        // No lesson uses the clip, yet it is listed, with the number 201 from its row.
        Assert.Equal((201, "cat"), Assert.Single(builder.Voices.Missing.Select(static clip => (clip.Number, clip.Text))));
        // Writing is what turns the missing file into a fault: the writer refuses with false and
        // adds the reason to the builder's list.
        Assert.False(CourseWriter.Write(builder, folder, Path.Combine(folder, "out")));
        Assert.Contains("clips/201.ogg (\"cat\") is missing", Assert.Single(builder.Faults.Found).ToString());
    }

    [Fact]
    public void EveryPictureHasANumberOfItsOwn()
    {
        static string Names(string inGroup, int inCount) => string.Join(',', Enumerable.Range(0, inCount).Select(place => $"\"{inGroup}{place}\""));
        var builder = Build("pictures.json", $$"""{ "Animals": [{{Names("a", 1002)}}], "People": [{{Names("b", 2)}}] }""");
        Assert.Empty(builder.Faults.Found);
        // Numbers run on from a999 with 10,999, but the next one, 11,000, belongs to b0 of the
        // second group. So a1000 and a1001 get numbers from a far higher range.
        Assert.Equal([10_999, 1_001_000, 1_001_001, 11_000, 11_001], ((string[])["a999", "a1000", "a1001", "b0", "b1"]).Select(name => builder.Icons.GetId(IconBook.Pictures, name, "")));
        // The numbers of avatars end where those of chapter pictures begin.
        var avatars = string.Join(',', Enumerable.Range(0, 1000).Select(static place => $$"""{ "picture": "a{{place}}" }"""));
        // A thousand avatars are enough to reach a number that is already taken.
        Assert.Contains("have the same number, 1000", Assert.Single(Build("treasures.json", $$"""{ "avatars": [{{avatars}}] }""").Faults.Found).ToString());
    }

    /// <summary>
    /// An empty file isn't valid JSON, so there is no fault only if the file is skipped.
    /// </summary>
    [Fact]
    public void AHiddenFileIsNoLesson() => Assert.Empty(Build("course/.DS_Store", "").Faults.Found);

    /// <summary>Builds a course in which this question follows one without faults.</summary>
    CourseBuilder BuildQuestion(string inQuestion) => Build(Chapter, $$"""
        { "year": "Year 3", "subject": "English", "group": "Reading", "title": "Test", "picture": "star", "exercises": [
          { "questions": [{ "kind": "WriteNumber", "ask": "?", "fields": ["12"] }, {{inQuestion}}] }] }
        """);

    /// <summary>Builds a course that contains this file, but no other lessons or texts.</summary>
    CourseBuilder Build(string inFile, string inText)
    {
        // Only the top level is copied, so lessons and texts in subfolders stay out. Overwriting
        // lets a test call Build twice: the second call restores the real files before it writes
        // its own.
        foreach (var file in Directory.GetFiles(TestContent.Folder, "*.json"))
            File.Copy(file, Path.Combine(folder, Path.GetFileName(file)), overwrite: true);
        // The file may lie in a subfolder such as "course", which doesn't exist in the temporary
        // folder yet.
        Directory.CreateDirectory(Path.GetDirectoryName(Path.Combine(folder, inFile))!);
        File.WriteAllText(Path.Combine(folder, inFile), inText);
        var builder = new CourseBuilder(folder);
        // The course itself isn't needed. Building fills the lists that the tests read from the
        // builder.
        builder.Build();
        return builder;
    }

    public void Dispose() => Directory.Delete(folder, true);
}
