using System.Text.Json;

namespace Norvel.Backend.Records;

/// <summary>All lessons and settings that a new database starts with. The names of the fields are the keys of course.json.</summary>
sealed class Course
{
    /// <summary>When the content was last changed, in seconds since 1970. It tells which of two courses is newer. 0 when unknown.</summary>
    public long edition;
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
    /// <summary>Names that families read outside the lessons (school years, trophies, messages), in the three languages of the program.</summary>
    public List<Translation> translations = [];
    public JsonElement remoteConfig;
    public List<IgnoredError> ignoredErrors = [];
    public List<Label> labels = [];
    public List<PetItemCategory> petItemCategories = [];
    public List<RewardCategory> rewardCategories = [];
    public List<Competition> competitions = [];
    public List<Notification> notifications = [];
}
