namespace Norvel.Pupil.Pet;

/// <summary>The items that the pet wears: one of each category, or an outfit and nothing else.</summary>
public sealed class ItemsManager
{
    static List<TumboItemModel> Worn => Tumbo.Model?.equippedItems ?? [];

    /// <summary>Raised when the clothes have changed, with the item that was put on; null after any other change.</summary>
    public event Action<TumboItemModel?>? OnChanged;

    public static bool Wears(TumboItemModel inItem) => Worn.Exists(worn => worn.id == inItem.id);

    /// <summary>Returns all items that the pet would wear after putting on this one.</summary>
    public static List<TumboItemModel> With(TumboItemModel inItem) => [.. Worn.Where(worn => !Wardrobe.AreInTheWay(worn.categoryItem, inItem.categoryItem)), inItem];

    /// <summary>Must be called when the pet gets another record, and with it other clothes.</summary>
    public void Refresh() => OnChanged?.Invoke(null);

    public void EquipItem(TumboItemModel inItem)
    {
        if (Tumbo.Model is not { } pet) return;
        pet.equippedItems = With(inItem);
        OnChanged?.Invoke(inItem);
    }

    public void UnEquipCategory(ItemCategory inCategory)
    {
        if (Worn.RemoveAll(worn => worn.ItemCategory == inCategory) > 0) OnChanged?.Invoke(null);
    }
}
