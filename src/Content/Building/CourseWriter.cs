using System.Security.Cryptography;
using System.Text.Json;
using Norvel.Content.Pictures;

namespace Norvel.Content.Building;

static class CourseWriter
{
    /// <summary>Writes the whole output, or nothing when the content has faults.</summary>
    public static bool Write(CourseBuilder inBuilder, string inContentFolder, string inOutFolder, long inEdition = 0)
    {
        var course = inBuilder.Build();
        course.edition = inEdition;
        var uiPictures = UiPictures.Read(inContentFolder, inBuilder.Library, inBuilder.Faults);
        if (inBuilder.Faults.Found.Count > 0)
            return false;

        // Files of removed pictures and clips must not stay behind.
        if (Directory.Exists(Path.Combine(inOutFolder, "resources")))
            Directory.Delete(Path.Combine(inOutFolder, "resources"), true);
        Directory.CreateDirectory(inOutFolder);
        var sheets = SheetPlan.Make(course, inBuilder.Icons, inBuilder.Library);
        new ResourceWriter(inContentFolder, inOutFolder).Write(sheets, inBuilder.Library, course.clips);
        UiPictures.Write(uiPictures, Path.Combine(inOutFolder, "ui-pictures.json"));
        var json = JsonSerializer.SerializeToUtf8Bytes(course, Json.Output);
        // Built again from the same files it is the same course: its first value, the edition, doesn't count.
        File.WriteAllText(Path.Combine(inOutFolder, "course.stamp"), Convert.ToHexStringLower(SHA256.HashData(json.AsSpan(json.IndexOf((byte)',') + 1))));
        File.WriteAllBytes(Path.Combine(inOutFolder, "course.json"), json);
        return true;
    }
}
