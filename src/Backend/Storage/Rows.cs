namespace Norvel.Backend.Storage;

/// <summary>An icon as it is stored. Its <c>family</c> says what it is for, such as "avatars".</summary>
sealed class IconRow
{
    public int id, index;
    /// <summary>The picture's name in the course. Authors may have given the icon another name.</summary>
    public string picture = "";
    public string name = "", atlasReference = "", family = "";
    public int category, requirementType, requiredAmount;
    public string addedAt = "";
}

sealed class ClipRow
{
    public int id;
    public string text = "";
    public int index;
    public string name = "", reference = "";
    public int categoryId;
    public string categoryName = "";

    public ClipRow() { }

    public ClipRow(Clip inClip) => (id, text, index, name, reference, categoryId, categoryName) =
        (inClip.id, inClip.text, inClip.index, inClip.name, inClip.reference, inClip.category.id, inClip.category.name);

    public Clip ToClip() => new()
    {
        id = id, text = text, index = index, name = name, reference = reference, category = new() { id = categoryId, name = categoryName },
    };
}
