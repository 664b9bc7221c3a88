using System.Text.Json;

namespace Norvel.Backend.Records;

/// <summary>All that the back-end starts with: the names of the fields are the keys of course.json.</summary>
sealed class Course
{
    /// <summary>When it was written, in seconds since 1970: the later of two courses is the newer one. 0 when nobody knows.</summary>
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
    /// <summary>Names that a child reads outside the lessons (years, trophies, messages), in the three languages of the program.</summary>
    public List<Translation> translations = [];
    public JsonElement remoteConfig;
    public List<IgnoredError> ignoredErrors = [];
    public List<Label> labels = [];
    public List<PetItemCategory> petItemCategories = [];
    public List<RewardCategory> rewardCategories = [];
    public List<Competition> competitions = [];
    public List<Notification> notifications = [];
}
