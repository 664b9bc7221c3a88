namespace Norvel.Backend.Records;

// Records of the course file with fields that aren't sent to devices. The build of the course writes these records, too.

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
    /// <summary>What authors call the picture; empty if they use its name.</summary>
    public string word = "";
    /// <summary>What the icon is for: "levels" (subjects and chapters), "pictures", "avatars", "rewards", "prizes" or "pet_items".</summary>
    public string category = "";
    /// <summary>The id of the icon category in which the icon picker shows the icon.</summary>
    public int iconCategoryId;
    public int requirementType, requiredAmount;
}

sealed class Translation
{
    public string text = "", ar = "", fr = "", en = "";
}
