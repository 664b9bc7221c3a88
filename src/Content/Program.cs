using System.Diagnostics;
using System.Text.Json;
using Norvel.Content;
using Norvel.Content.Building;
using Norvel.Content.Pictures;
using Norvel.Content.Sounds;
using Norvel.Content.Voices;

const string Usage = """
    Checks and builds the course from the folder "content".
      check                     name everything that is wrong, with its file
      build --out FOLDER        write course.json, ui-pictures.json and resources/
      clips                     record the texts that nobody speaks yet (needs espeak-ng and vorbis-tools)
      sounds                    make the effects and the music anew (needs vorbis-tools)
    --content FOLDER            another content folder
    """;

var command = args.FirstOrDefault() ?? "";
var folder = Option("--content") ?? FindContent();
if (folder is null || command is not ("check" or "build" or "clips" or "sounds"))
{
    Console.Error.WriteLine(folder is null ? "No content folder here or above: name one with --content." : Usage);
    return 2;
}

if (command == "sounds")
{
    SoundScore.Write(Path.Combine(folder, "sounds"));
    return 0;
}

var clock = Stopwatch.StartNew();
var builder = new CourseBuilder(folder);
var course = builder.Build();
if (command == "clips")
{
    Console.WriteLine($"{VoiceRecorder.Record(folder, builder.Voices)} clips recorded");
    return 0;
}

var uiPictures = UiPictures.Read(folder, builder.Library, builder.Faults);
if (!builder.Library.IsFetched)
    Console.WriteLine("The pictures were not fetched by npm: plain shapes take their place.");
foreach (var fault in builder.Faults.Found)
    Console.Error.WriteLine(fault);
if (command == "check")
{
    Console.WriteLine($"{course.chapters.Count} chapters, {course.chapters.Sum(chapter => chapter.exercises.Sum(exercise => exercise.questions.Count))} questions, {builder.Faults.Found.Count} faults");
    return builder.Faults.Found.Count == 0 ? 0 : 1;
}

if (Option("--out") is not { } outFolder)
{
    Console.Error.WriteLine("Where to? Name the folder with --out.");
    return 2;
}

if (builder.Faults.Found.Count > 0)
    return 1;
if (Directory.Exists(Path.Combine(outFolder, "resources")))
    Directory.Delete(Path.Combine(outFolder, "resources"), true);
Directory.CreateDirectory(outFolder);
var sheets = SheetPlan.Make(course, builder.Icons, builder.Library);
new ResourceWriter(folder, outFolder).Write(sheets, builder.Library, course.clips);
UiPictures.Write(uiPictures, Path.Combine(outFolder, "ui-pictures.json"));
File.WriteAllBytes(Path.Combine(outFolder, "course.json"), JsonSerializer.SerializeToUtf8Bytes(course, Json.Output));
Console.WriteLine($"Course built in {clock.Elapsed.TotalSeconds:0.0} s");
return 0;

string? Option(string inName) => Array.IndexOf(args, inName) is >= 0 and var at && at + 1 < args.Length ? args[at + 1] : null;

static string? FindContent()
{
    for (var folder = new DirectoryInfo(Environment.CurrentDirectory); folder is not null; folder = folder.Parent)
        if (File.Exists(Path.Combine(folder.FullName, "content", "templates.json")))
            return Path.Combine(folder.FullName, "content");
    return null;
}
