using System.Text.Json.Serialization;

namespace Norvel.Data;

/// <summary>The record of one picture in a sheet. The sheet itself is loaded separately.</summary>
public sealed class IconModel : AppModel, IRecyclableItemExtraData
{
    public int id;
    /// <summary>The picture's position in its sheet.</summary>
    public int index;
    public string name = "";
    public string atlasReference = "";
    public int category;
    /// <summary>The requirement that unlocks an avatar, as <see cref="RequirementTypes"/>, and its amount.</summary>
    public int requirementType, requiredAmount;
    public bool isUnlocked;
    /// <summary>Set by the <see cref="IconModelHolder"/> that contains this record, once the sheet is loaded.</summary>
    [JsonIgnore] public Picture? sprite;

    public IconModel() { }
    public IconModel(int inId) => id = inId;

    public IconModel(int inIndex, string inName, string inAtlasReference, int inCategory)
    {
        index = inIndex;
        name = inName;
        atlasReference = inAtlasReference;
        category = inCategory;
    }

    public bool IsSelected { get; set; }
    public bool IsDisabled { get; set; }

    public void Reset() => IsSelected = IsDisabled = false;

    /// <summary>Unlocks an avatar that requires nothing. For all others the server decides.</summary>
    public void SetAvatarUnlockState() => isUnlocked |= requirementType == 0;

    public override string ToJson() => Json.WriteIndented(this);
    public override Form ToForm() => new()
    {
        { "id", id }, { "index", index }, { "name", name }, { "iconReference", atlasReference }, { "iconCategory", category },
    };
    public override int GetId() => id;
    public override int GetIndex() => index;
    public override string GetUri(bool includeBase) => ApiList.Icon(includeBase);
}

/// <summary>Pictures as the server lists them: the sheets to load, and the icons in them.</summary>
public struct IconData
{
    public List<string> atlases = [];
    public List<IconModel> icons = [];

    public IconData() { }
}

/// <summary>The groups of the icon picker.</summary>
public enum IconsCategories { Animals = 0, VegetablesAndGrains = 1, Plants = 2, Others = 3, Chapters = 4, None = 5 }

public sealed class CategoryModel : AppModel
{
    public int id;
    public string name = "";
    public string description = "";

    public override string ToJson() => Json.WriteIndented(this);
    public override Form ToForm() => new() { { "id", id }, { "name", name }, { "description", description } };
    public override int GetId() => id;
    public override string GetUri(bool includeBase) => ApiList.IconCategoriesType(includeBase);
}
