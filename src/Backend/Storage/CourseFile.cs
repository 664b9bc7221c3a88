using System.Text.Json;

namespace Norvel.Backend.Storage;

/// <summary>The course.json of the content folder. Missing lists count as empty, unknown keys are ignored.</summary>
static class CourseFile
{
    /// <summary>Tells one course from another. The build has written it down, so that no start has to read the whole course; without one the course never changes.</summary>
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
