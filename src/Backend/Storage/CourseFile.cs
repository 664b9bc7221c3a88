using System.Security.Cryptography;
using System.Text.Json;

namespace Norvel.Backend.Storage;

/// <summary>The course.json of the content folder. Missing lists count as empty, unknown keys are ignored.</summary>
static class CourseFile
{
    /// <summary>Tells one course from another, whenever and wherever they were built: its first value, the edition, doesn't count.</summary>
    public static string Stamp(string inFolder)
    {
        var path = PathIn(inFolder);
        if (!File.Exists(path))
            return "";
        var course = File.ReadAllBytes(path).AsSpan();
        return Convert.ToHexStringLower(SHA256.HashData(course[(course.IndexOf((byte)',') + 1)..]));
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
