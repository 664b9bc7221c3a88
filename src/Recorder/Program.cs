/*
 * Records the missing clips from the command line. After the argument and the content folder, it
 * checks the model files and both programs, then builds the course; ClipRecorder starts only if no
 * fault was found. The exit code is 2 for a wrong start, 1 for faults or an IOException, and 0
 * otherwise.
 */
using Norvel.Content;
using Norvel.Content.Building;
using Norvel.Content.Sources;
using Norvel.Content.Voices;
using Norvel.Recorder;

const string Usage = """
    Records the texts of the course that have no clip yet, and the clips whose file is missing.
      dotnet run --project src/Recorder -- FOLDER
    FOLDER contains the speech model and its voices. content/README.md says where they come from.
    """;

if (args is not [var folder] || folder.StartsWith('-'))
{
    Console.Error.WriteLine(Usage);
    return 2;
}

if (SourceFiles.FindFolder() is not { } content)
{
    Console.Error.WriteLine("No content folder here or above: start the recorder in the folder of the project.");
    return 2;
}

try
{
    using var model = new SpeechModel(folder);
    SoundTool.Check("espeak-ng", "espeak-ng");
    SoundTool.Check("oggenc", "vorbis-tools");
    var builder = new CourseBuilder(content);
    builder.Build();
    // The list gets the builder's own collection of faults, so it must be created before that is
    // counted.
    var pronunciation = new PronunciationList(content, builder.Faults);
    if (builder.Faults.Found.Count > 0)
    {
        foreach (var fault in builder.Faults.Found)
            Console.Error.WriteLine(fault);
        Console.Error.WriteLine("Nothing is recorded until these are mended.");
        return 1;
    }

    var faults = await new ClipRecorder(content, builder.Voices, new SignWriter(pronunciation, Pronouncer.Ask), model).Record();
    // The line break ends the progress line, which ClipRecorder rewrites in place.
    Console.WriteLine($"\n{builder.Voices.Missing.Count - faults.Count} clips recorded");
    foreach (var fault in faults)
        Console.Error.WriteLine(fault);
    return faults.Count == 0 ? 0 : 1;
}
catch (IOException error)
{
    Console.Error.WriteLine(error.Message);
    return 1;
}
