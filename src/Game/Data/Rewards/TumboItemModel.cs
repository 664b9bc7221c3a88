namespace Norvel.Data;

/// <summary>The categories of things to wear. An outfit replaces everything else that the pet wears.</summary>
public enum ItemCategory { Hats = 0, Glasses = 1, SpecialOutfit = Wardrobe.Outfit }

/// <summary>The part of the pet's body on which a piece is placed.</summary>
public enum EquipmentSection { LeftHand = 0, RightHand = 1, Head = 2, Eyes = 3, Legs = 4 }

/// <summary>Something for the pet to wear, which pupils buy with coins.</summary>
public sealed class TumboItemModel : AppModel, IRecyclableItemExtraData
{
    public int id;
    public string name = "";
    public int index;
    public int categoryItem;
    public int iconId;
    public int price;
    public bool isUnlocked;
    public bool isEquipped;
    /// <summary>The position and size of the pet while it wears the item.</summary>
    public float tumboCharactersPositionY, tumboScale;
    public string atlasReference = "";
    public List<TumboEquipmentModel> equipments = [];

    public ItemCategory ItemCategory { get => (ItemCategory)categoryItem; set => categoryItem = (int)value; }
    public bool IsSelected { get; set; }
    public bool IsDisabled { get; set; }

    public override string ToJson() => Json.WriteIndented(this);
    public override Form ToForm() => new()
    {
        { "id", id }, { "category", categoryItem }, { "name", name }, { "index", index }, { "iconId", iconId }, { "price", price },
        { "isUnlocked", isUnlocked }, { "tumboScale", tumboScale }, { "equipment", Json.Write(equipments) },
    };
    public override int GetId() => id;
    public override string GetUri(bool includeBase) => "";
}

/// <summary>A category in the pet shop.</summary>
public sealed class TumboItemCategoryModel : AppModel
{
    public int id;
    public int categoryType;
    public string title = "";
    public int index;
    public int iconId;
    public List<TumboItemModel> items = [];

    public override string ToJson() => "";
    public override Form ToForm() => [];
    public override int GetId() => id;
    public override string GetUri(bool includeBase) => "";
}

/// <summary>One piece of an item, placed on a part of the pet's body.</summary>
public sealed class TumboEquipmentModel : AppModel
{
    public int id;
    public int iconId;
    public string name = "";
    public int section;
    public int orderLayer;
    public float axisX, axisY;
    public float scaleX, scaleY;
    public float rotation;
    public int iconIndex;
    public IconModel? icon;

    public EquipmentSection EquipmentSection { get => (EquipmentSection)section; set => section = (int)value; }

    public override string ToJson() => Json.WriteIndented(this);
    public override Form ToForm() => new()
    {
        { "id", id }, { "iconId", iconId }, { "name", name }, { "section", section }, { "orderLayer", orderLayer },
        { "axisX", axisX }, { "axisY", axisY }, { "scaleX", scaleX }, { "scaleY", scaleY }, { "rotation", rotation },
    };
    public override int GetId() => id;
    public override string GetUri(bool includeBase) => ApiList.TumboItems(includeBase);
}
