using System.Text.Json;

namespace Norvel.Backend.Storage;

/// <summary>The course.json of the content folder. Missing lists count as empty, unknown keys are ignored.</summary>
sealed class Course
{
    public List<Level> levels = [];
    public List<CourseSubject> subjects = [];
    public List<ChapterType> chapterTypes = [];
    public List<CourseChapter> chapters = [];
    public List<CourseIcon> icons = [];
    public List<Category> iconCategories = [];
    public List<Clip> clips = [];
    public List<ClipCategory> clipCategories = [];
    public List<Country> countries = [];
    public List<Language> languages = [];
    public List<LanguageContent> languageContents = [];
    public List<Translation> translations = [];
    public JsonElement remoteConfig;
    public List<IgnoredError> ignoredErrors = [];
    public List<Label> labels = [];
    public List<PetItemCategory> petItemCategories = [];
    public List<RewardCategory> rewardCategories = [];
    public List<Competition> competitions = [];
    public List<Notification> notifications = [];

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

/// <summary>A subject is listed once, with all levels that teach it.</summary>
class CourseSubject : Subject
{
    public List<int> levels = [];
}

class CourseChapter : Chapter
{
    public int chapterTypeId;
}

sealed class CourseIcon
{
    public int id, index;
    public string name = "", atlasReference = "";
    /// <summary>What the icon is for: "levels", "chapters", "pictures", "avatars", "rewards", "prizes" or "pet_items".</summary>
    public string category = "";
    /// <summary>Where the icon picker shows it: the id of one of the icon categories.</summary>
    public int iconCategoryId;
    public int requirementType, requiredAmount;
}

sealed class Translation
{
    public string text = "", ar = "", fr = "", en = "";
}
