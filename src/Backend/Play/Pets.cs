/*
 * Puts together a pupil's pet and the shop that dresses it. Read joins the stored mood with the
 * pupil's counters and takes what the pet wears from AllItems, which flattens the categories that
 * Items has marked as owned or worn. The order of worn items comes from the place column of
 * ownedItems, where 0 means owned but not worn. SetMood writes the mood alone.
 */
namespace Norvel.Backend.Play;

static class Pets
{
    const int StarsPerLevel = 60, HighestLevel = 10;

    /// <summary>
    /// Levels start at 1 and grow with each full 60 stars: 59 stars give level 1, 60 give level 2,
    /// and from 540 on it stays at 10.
    /// </summary>
    public static int LevelOf(int inStars) => Math.Min(HighestLevel, 1 + inStars / StarsPerLevel);

    public static Pet Read(Call inCall, User inPupil)
    {
        // Pupils.Add inserts this row together with the pupil, so a missing one is an error and
        // not a new pet.
        var pet = inCall.Db.First<Pet>("SELECT happiness, energy FROM pets WHERE pupilId = @id", new { inPupil.id })
            ?? throw new InvalidOperationException($"Pupil {inPupil.id} has no pet record");
        var counters = Counters.Read(inCall.Db, inPupil.id);
        (pet.donuts, pet.cakes, pet.coins, pet.level) = (counters.donuts, counters.cakes, counters.coins, counters.tumboLevel);
        pet.id = inPupil.tumboId;
        pet.userId = inPupil.id;
        pet.equippedItems = [.. AllItems(inCall, inPupil).Where(item => item.isEquipped)];
        // The shop's documents decide the order of AllItems, so worn items are sorted by their
        // position in this list. If item 7 has place 1 and item 3 has place 2, item 7 comes first.
        var order = inCall.Db.Query<int>("SELECT itemId FROM ownedItems WHERE pupilId = @id AND place > 0 ORDER BY place", new { inPupil.id });
        pet.equippedItems.Sort((one, other) => order.IndexOf(one.id).CompareTo(order.IndexOf(other.id)));
        return pet;
    }

    /// <summary>Stores the pet's mood. A value above 100 is stored as 100, a negative one changes nothing.</summary>
    public static void SetMood(Call inCall, int inPupil, double inHappiness, double inEnergy) => inCall.Db.Execute("""
        UPDATE pets SET happiness = iif(@inHappiness >= 0, min(100, @inHappiness), happiness), energy = iif(@inEnergy >= 0, min(100, @inEnergy), energy)
        WHERE pupilId = @inPupil
        """, new { inPupil, inHappiness, inEnergy });

    /// <summary>The items of the shop as this pupil sees them, with the pieces that fit the current pet.</summary>
    public static List<PetItemCategory> Items(Call inCall, User inPupil)
    {
        var owned = inCall.Db.Query<OwnedItem>("SELECT itemId, place FROM ownedItems WHERE pupilId = @id", new { inPupil.id })
            .ToDictionary(item => item.itemId);
        var icons = Icons.ById(inCall.Db, "pet_items");
        var categories = Documents.All(inCall, Documents.PetItems, Json.Shared.PetItemCategory);
        foreach (var item in categories.SelectMany(category => category.items))
        {
            item.isUnlocked = owned.ContainsKey(item.id);
            // The check of isUnlocked comes first because the dictionary throws for an item that
            // the pupil doesn't own.
            item.isEquipped = item.isUnlocked && owned[item.id].place > 0;
            // A piece with tumboId 0 fits all pets. This must run before the loop below, which
            // sets the remaining ids to 0.
            item.equipments.RemoveAll(piece => piece.tumboId != 0 && piece.tumboId != inPupil.tumboId);
            foreach (var piece in item.equipments)
                (piece.icon, piece.tumboId) = (icons.GetValueOrDefault(piece.iconId) ?? new Icon(), 0);
        }
        return categories;
    }

    public static IEnumerable<PetItem> AllItems(Call inCall, User inPupil) => Items(inCall, inPupil).SelectMany(category => category.items);

    sealed class OwnedItem
    {
        public int itemId = 0, place = 0;
    }
}
