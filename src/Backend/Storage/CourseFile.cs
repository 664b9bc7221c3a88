using System.Text.Json;

namespace Norvel.Backend.Storage;

/// <summary>The course.json of the content folder. Missing lists count as empty, unknown keys are ignored.</summary>
static class CourseFile
{
    /// <summary>Tells one build of the course from another without reading it.</summary>
    public static string Stamp(string inFolder)
    {
        var file = new FileInfo(PathIn(inFolder));
        return file.Exists ? string.Create(CultureInfo.InvariantCulture, $"{file.Length} {file.LastWriteTimeUtc.Ticks}") : "";
    }

    public static Course Read(string inFolder)
    {
        var path = PathIn(inFolder);
        if (!File.Exists(path))
            throw new FileNotFoundException($"The course is missing: {path}");
        return JsonSerializer.Deserialize(File.ReadAllBytes(path), Json.Shared.Course) ?? new();
    }

    static string PathIn(string inFolder) => Path.Combine(inFolder, "course.json");
}
