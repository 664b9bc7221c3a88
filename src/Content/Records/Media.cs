namespace Norvel.Content.Records;

sealed class Icon
{
    public int id, index;
    public string name = "", atlasReference = "";
    /// <summary>The family: "levels", "pictures", "avatars", "rewards", "prizes" or "pet_items".</summary>
    public string category = "";
    /// <summary>The category under which staff find the picture.</summary>
    public int iconCategoryId;
    public int requirementType, requiredAmount;
    public bool isUnlocked = true;
}

sealed class Category
{
    public int id;
    public string name = "", description = "";
}

sealed class Clip
{
    public int id;
    public string text = "";
    public int index;
    public string name = "", reference = "";
    public ClipCategory category = new();
}

sealed class ClipCategory
{
    public int id;
    public string name = "";
}
