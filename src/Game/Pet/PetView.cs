using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Pet.Figure;

namespace Norvel.Pet;

/// <summary>The pupil's pet on a screen: it looks like the one that the manager keeps, wears the same and does the same.</summary>
public sealed class PetView : Component
{
    Tumbo? pet;
    TumboManager? manager;

    public TumboFigure Figure { get; private set; } = null!;

    internal static PetView Build(Builder inInside, string inName)
    {
        var figure = inInside.Tumbo(inName, Tumbo.Model?.id ?? 1);
        var view = figure.Object.Add<PetView>();
        view.Figure = figure;
        figure.OnTapped += () => view.pet.OrNull()?.Interact();
        return view;
    }

    protected override void OnStart()
    {
        Dress();
        manager = Application.GetSystem<TumboManager>();
        if (manager == null) return;
        manager.OnPetChanged += Follow;
        Follow();
    }

    void Follow()
    {
        Leave();
        pet = manager!.Pet;
        if (pet == null) return;
        Figure.Variant = pet.Variant;
        Dress();
        pet.OnAnimationStarted += Show;
        Show();
    }

    void Show() => Figure.Play(pet!.State, pet.Food);

    /// <summary>Puts on what the pet's record says.</summary>
    public void Dress()
    {
        foreach (var slot in Enum.GetValues<ClothesSlot>()) Figure.Wear(slot, (Picture?)null);
        foreach (var item in Tumbo.Model?.equippedItems ?? [])
            if (item.equipments.FirstOrDefault() is { } piece && Application.GetPlayerModel()!.tumboItemsIconsHolder.HasIcon(piece.iconId)) Figure.Wear(SlotOf(item.ItemCategory), Application.GetTumboItemIcon(piece.iconId));
    }

    static ClothesSlot SlotOf(ItemCategory inCategory) => inCategory switch
    {
        ItemCategory.Hats => ClothesSlot.Hat,
        ItemCategory.Glasses => ClothesSlot.Mask,
        _ => ClothesSlot.Outfit
    };

    void Leave()
    {
        if (pet.IsAlive()) pet.OnAnimationStarted -= Show;
        pet = null;
    }

    protected override void OnDestroyed()
    {
        Leave();
        if (manager.IsAlive()) manager.OnPetChanged -= Follow;
    }
}

public static class PetVerbs
{
    /// <summary>The pupil's own pet, alive. A Tumbo without a will of his own is <see cref="FigureVerbs.Tumbo"/>.</summary>
    public static PetView Pet(this Builder inInside, string inName) => PetView.Build(inInside, inName);
}
