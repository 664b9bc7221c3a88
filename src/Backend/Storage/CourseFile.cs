using System.Text.Json;

namespace Norvel.Backend.Storage;

/// <summary>Reads the course.json of the content folder. Missing lists count as empty, unknown keys are ignored.</summary>
static class CourseFile
{
    /// <summary>
    /// Identifies a version of the course. The build writes it to a file of its own, so that a start needn't read the whole course. Without
    /// that file the stored course is never updated.
    /// </summary>
    public static string Stamp(string inFolder) => Path.Combine(inFolder, "course.stamp") is var path && File.Exists(path) ? File.ReadAllText(path) : "";

    public static Course Read(string inFolder)
    {
        var path = PathIn(inFolder);
        if (!File.Exists(path))
            throw new FileNotFoundException($"The course is missing: {path}");
        return JsonSerializer.Deserialize(File.ReadAllBytes(path), Json.Shared.Course) ?? new();
    }

    static string PathIn(string inFolder) => Path.Combine(inFolder, "course.json");
}
