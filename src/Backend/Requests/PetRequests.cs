using Norvel.Data;

namespace Norvel.Backend.Requests;

static class PetRequests
{
    const int FirstKind = 1, LastKind = 6;

    public static void Map(Api inApi)
    {
        inApi.Get("/v3/students/{s}/tumbo", Rights.OwnPupil, Visit);
        inApi.Post("/v2/students/{s}/tumbo", Rights.OwnPupil, Save);
        inApi.Post("/v2/students/{s}/tumbo/{pet}", Rights.OwnPupil, Choose);
        inApi.Get("/v2/students/{s}/item-categories", Rights.OwnPupil, call => Pets.Items(call, call.Pupil));
        // The number in this path is the pupil's, not the pet's.
        inApi.Get("/v2/tumbo-characters/{s}/icons", Rights.OwnPupil, ItemIcons);
        inApi.Post("/v2/students/{s}/tumbo-item/{item}/attach", Rights.OwnPupil, Buy);
        inApi.Post("/v2/students/{s}/tumbo/items/equip", Rights.OwnPupil, Dress);
    }

    static Pet Visit(Call inCall)
    {
        // Devices send "energy40", without the equals sign between key and value.
        var energy = inCall.Query.Pairs.Where(pair => pair.Key.StartsWith("energy", StringComparison.Ordinal))
            .Select(pair => pair.Key["energy".Length..] + pair.Value).LastOrDefault("-1");
        var pet = Pets.Read(inCall, inCall.Pupil);
        if (IsNewer(pet, inCall.Query))
            return pet;
        Pets.SetMood(inCall, inCall.Pupil.id, inCall.Query.Decimal("happiness", -1), Form.ToDecimal(energy));
        return Pets.Read(inCall, inCall.Pupil);
    }

    /// <summary>True when the pet's mood was changed on another device since the calling device received it.</summary>
    static bool IsNewer(Pet inPet, Form inSent) => inSent.Text("moodBefore", "") is { Length: > 0 } before && before != inPet.Mood;

    static Pet Save(Call inCall)
    {
        var (form, pet, pupil) = (inCall.Form, Pets.Read(inCall, inCall.Pupil), inCall.Pupil.id);
        var meals = Counters.Spend(inCall, pupil);
        // The sent mood is outdated: only the meals that the device reports are added to the stored mood.
        if (IsNewer(pet, form))
            Pets.SetMood(inCall, pupil, pet.happiness + meals.Cakes * pet.gainedHappiness, pet.energy + meals.Donuts * pet.gainedEnergy);
        else
            Pets.SetMood(inCall, pupil, form.Decimal("happiness", -1), form.Decimal("energy", -1));
        return Pets.Read(inCall, inCall.Pupil);
    }

    /// <summary>Gives the pupil another pet, which takes over the mood and the wardrobe but wears nothing yet.</summary>
    static PetChoice Choose(Call inCall)
    {
        var pet = inCall.Id("pet");
        if (pet is < FirstKind or > LastKind)
            throw Refused.Value();
        if (pet != inCall.Pupil.tumboId)
        {
            inCall.Db.Execute("UPDATE users SET tumboId = @pet WHERE id = @id", new { inCall.Pupil.id, pet });
            inCall.Db.Execute("UPDATE ownedItems SET place = 0, decidedAt = @Ticks, token = '' WHERE pupilId = @id", new { inCall.Pupil.id, inCall.Time.Ticks });
            inCall.Pupil.tumboId = pet;
        }
        return new() { tumbo = Pets.Read(inCall, inCall.Pupil) };
    }

    static IconData ItemIcons(Call inCall)
    {
        var used = Pets.AllItems(inCall, inCall.Pupil).SelectMany(item => item.equipments.Select(piece => piece.iconId).Append(item.iconId)).ToHashSet();
        return new(Icons.Query(inCall.Db, "id IN @used", new { used }));
    }

    static Purchase Buy(Call inCall)
    {
        var items = Pets.AllItems(inCall, inCall.Pupil).ToList();
        var item = items.Find(item => item.id == inCall.Id("item")) ?? throw Refused.NotFound();
        if (!item.isUnlocked)
        {
            var isPaid = inCall.Db.Execute("UPDATE counters SET coins = coins - @price WHERE pupilId = @id AND coins >= @price",
                new { inCall.Pupil.id, item.price }) > 0;
            if (!isPaid)
                throw Refused.Conflict();
            // A bought item is worn at once, even if the response gets lost.
            var inItsWay = items.Where(other => Wardrobe.AreInTheWay(other.categoryItem, item.categoryItem)).Select(other => other.id);
            inCall.Db.Execute("""
                UPDATE ownedItems SET place = 0, decidedAt = @Ticks, token = @token WHERE pupilId = @pupil AND itemId IN @inItsWay;
                INSERT INTO ownedItems (pupilId, itemId, place, decidedAt, token)
                    SELECT @pupil, @item, 1 + ifnull(max(place), 0), @Ticks, @token FROM ownedItems WHERE pupilId = @pupil
                """, new { pupil = inCall.Pupil.id, item = item.id, inItsWay, inCall.Time.Ticks, token = Tokens.HashOf(inCall) });
        }
        var achievement = Counters.ForDevice(inCall, inCall.Pupil.id);
        return new() { achievement = achievement, tumbo = Pets.Read(inCall, inCall.Pupil) };
    }

    /// <summary>
    /// Stores which items are worn, in this order: one of each category, or an outfit alone. For each category that was changed, the device
    /// sends how many seconds ago. Of two changes to a category the later one counts, whichever arrives first.
    /// </summary>
    static object? Dress(Call inCall)
    {
        var (form, wanted) = (inCall.Form, inCall.Form.Numbers("selectedItems").Distinct().ToList());
        var owned = Pets.AllItems(inCall, inCall.Pupil).Where(item => item.isUnlocked).ToList();
        var kinds = owned.Where(item => wanted.Contains(item.id)).Select(item => item.categoryItem).ToList();
        if (kinds.Count < wanted.Count || kinds.Index().Any(kind => kinds.Take(kind.Index).Any(other => Wardrobe.AreInTheWay(other, kind.Item))))
            throw Refused.Value();
        // The pupil may have chosen another pet since.
        if (form.Number("pet") != inCall.Pupil.tumboId)
            return null;
        foreach (var item in owned.Where(item => form.Has($"age[{item.categoryItem}]")))
            // The changes of one device arrive in order, however long they take. A stored time in the future was written while the clock was wrong.
            inCall.Db.Execute("""
                UPDATE ownedItems SET place = @place, decidedAt = @at, token = @token
                WHERE pupilId = @pupil AND itemId = @id AND (token = @token OR decidedAt <= @at OR decidedAt > @now)
                """, new
            {
                pupil = inCall.Pupil.id, item.id, place = wanted.IndexOf(item.id) + 1, token = Tokens.HashOf(inCall),
                at = inCall.TimeBefore(form.Decimal($"age[{item.categoryItem}]", 0)).Ticks, now = inCall.Time.Ticks,
            });
        return null;
    }
}
