/*
 * Runs one of three commands on a content folder, with one CourseBuilder that collects the faults.
 * The command has to be the first argument; options may follow in any order. The exit code is 0
 * for success, 1 for faults, missing recordings in a check or an IOException, and 2 for a wrong
 * call or no content folder.
 */
using Norvel.Content;
using Norvel.Content.Building;
using Norvel.Content.Pictures;
using Norvel.Content.Sources;
using Norvel.Content.Templates;

const string Usage = """
    Checks and builds the course from the folder "content".
      check                     name everything that is wrong, with its file
      build --out FOLDER        write course.json with its stamp, ui-pictures.json and resources/; --edition SECONDS says when the content was last changed
      kinds                     write kinds.md, the list of exercise kinds with their fields
    --content FOLDER            another content folder
    """;

if (Option("--content") is not { } folder)
{
    Console.Error.WriteLine("No content folder here or above: name one with --content.");
    return 2;
}

var builder = new CourseBuilder(folder);
try
{
    // "build" without a folder after --out doesn't match its case and ends in the help.
    return args.FirstOrDefault() switch
    {
        "check" => Check(),
        "build" when Option("--out") is { } outFolder => Build(outFolder),
        "kinds" => ListKinds(),
        _ => Help(),
    };
}
catch (IOException error)
{
    Console.Error.WriteLine(error.Message);
    return 1;
}

int Check()
{
    var course = builder.Build();
    // Called only for the faults that it adds, so it has to come before the report and the count.
    UiPictures.Read(folder, builder.Library, builder.Faults);
    if (!builder.Library.IsFetched)
        Console.WriteLine("The pictures were not fetched by npm: nobody knows yet whether those that are named exist.");
    foreach (var clip in builder.Voices.Missing)
        Console.Error.WriteLine($"content/{clip.File}: {clip.Place}: nobody speaks \"{clip.Text}\" yet");
    Report();
    Console.WriteLine($"{course.chapters.Count} chapters, {builder.Faults.Found.Count} faults, {builder.Voices.Missing.Count} texts to record");
    // A text that nobody has recorded fails the check just as a fault does.
    return builder.Faults.Found.Count + builder.Voices.Missing.Count == 0 ? 0 : 1;
}

int Build(string inOutFolder)
{
    if (!builder.Library.IsFetched)
        Console.WriteLine("The pictures were not fetched by npm: plain shapes take their place.");
    // Without the option, or if its value is no number, edition is 0.
    _ = long.TryParse(Option("--edition"), out var edition);
    if (CourseWriter.Write(builder, folder, inOutFolder, edition))
        return 0;
    Report();
    return 1;
}

int ListKinds()
{
    // The course itself isn't needed here: building it brings up the faults that keep the list
    // from being written.
    builder.Build();
    if (builder.Faults.Found.Count > 0)
    {
        Report();
        Console.Error.WriteLine("The list is not written until these are mended.");
        return 1;
    }

    File.WriteAllText(Path.Combine(folder, KindList.Name), KindList.Write(folder, builder.Faults));
    return 0;
}

int Help()
{
    Console.Error.WriteLine(Usage);
    return 2;
}

void Report()
{
    foreach (var fault in builder.Faults.Found)
        Console.Error.WriteLine(fault);
}

// Takes the argument after the name. If the name is absent or comes last, the result is null,
// except that --content then falls back on a search for the folder.
string? Option(string inName) => Array.IndexOf(args, inName) is >= 0 and var at && at + 1 < args.Length ? args[at + 1]
    : inName == "--content" ? SourceFiles.FindFolder() : null;
