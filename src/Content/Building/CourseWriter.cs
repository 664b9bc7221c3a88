using System.Security.Cryptography;
using System.Text.Json;
using Norvel.Content.Pictures;
using Norvel.Content.Voices;

namespace Norvel.Content.Building;

static class CourseWriter
{
    /// <summary>Writes the whole output, or nothing when the content has faults.</summary>
    public static bool Write(CourseBuilder inBuilder, string inContentFolder, string inOutFolder, long inEdition = 0)
    {
        var course = inBuilder.Build();
        course.edition = inEdition;
        var uiPictures = UiPictures.Read(inContentFolder, inBuilder.Library, inBuilder.Faults);
        foreach (var clip in inBuilder.Voices.Missing.Where(static clip => clip.Number > 0))
            inBuilder.Faults.Add(VoiceBook.ListFile, $"the sound clips/{clip.Number}.ogg (\"{clip.Text}\") is missing");
        if (inBuilder.Faults.Found.Count > 0)
            return false;

        // Files of removed pictures and clips must not remain.
        if (Directory.Exists(Path.Combine(inOutFolder, "resources")))
            Directory.Delete(Path.Combine(inOutFolder, "resources"), true);
        Directory.CreateDirectory(inOutFolder);
        var sheets = SheetPlan.Make(course, inBuilder.Icons, inBuilder.Library);
        new ResourceWriter(inContentFolder, inOutFolder).Write(sheets, inBuilder.Library, course.clips);
        UiPictures.Write(uiPictures, Path.Combine(inOutFolder, "ui-pictures.json"));
        var json = JsonSerializer.SerializeToUtf8Bytes(course, Json.Output);
        // The stamp is a hash of the course, so that a rebuild from the same files gives the same stamp. The hash leaves out the first value, the edition.
        File.WriteAllText(Path.Combine(inOutFolder, "course.stamp"), Convert.ToHexStringLower(SHA256.HashData(json.AsSpan(json.IndexOf((byte)',') + 1))));
        File.WriteAllBytes(Path.Combine(inOutFolder, "course.json"), json);
        return true;
    }
}
