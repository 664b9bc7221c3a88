namespace Norvel.Pet;

/// <summary>What the pet wears: one thing of each kind, or an outfit and nothing else.</summary>
public sealed class ItemsManager
{
    static List<TumboItemModel> Worn => Tumbo.Model?.equippedItems ?? [];

    /// <summary>Told what was put on; null when something was taken off.</summary>
    public event Action<TumboItemModel?>? OnChanged;

    public static bool Wears(TumboItemModel inItem) => Worn.Exists(worn => worn.id == inItem.id);

    /// <summary>All that the pet would wear with this, too.</summary>
    public static List<TumboItemModel> With(TumboItemModel inItem) => [.. Worn.Where(worn => !Wardrobe.AreInTheWay(worn.categoryItem, inItem.categoryItem)), inItem];

    /// <summary>To be called when the pet has another record, and with it other clothes.</summary>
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
