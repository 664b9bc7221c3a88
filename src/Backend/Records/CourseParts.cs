namespace Norvel.Backend.Records;

// What the course file says more about a record than devices get to hear. The build of the course writes these records, too.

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
