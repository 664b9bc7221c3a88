using System.Globalization;
using Norvel.Rewards;
using Norvel.Server;

namespace Norvel.Pet;

/// <summary>
/// What pets wear, as long as the back-end doesn't know it. Of two changes to the same kind of clothing it takes the later one,
/// whichever device made it and however often it is sent.
/// </summary>
static class PendingClothes
{
    sealed class Clothes
    {
        public int pet;
        public List<TumboItemModel> worn = [];
        /// <summary>For each kind when it was changed here, by the device's clock in milliseconds; 0 when the back-end knows better.</summary>
        public long[] changedAt = new long[Enum.GetValues<ItemCategory>().Length];

        public bool HasChanged(int inKind) => changedAt.ElementAtOrDefault(inKind) > 0;
    }

    static GameHost Host => GameHost.Current;

    static long Now => DateTimeOffset.UtcNow.ToUnixTimeMilliseconds();

    static Clothes? Read(string inKey) => Host.Settings.Read<Clothes>(inKey);

    /// <summary>The pet has just put on or taken off something of this kind.</summary>
    public static void Change(int inPupil, TumboModel inPet, ItemCategory inKind)
    {
        var key = PlayerPrefKeys.For(inPupil).wornKey;
        var clothes = Read(key) is { } kept && kept.pet == inPet.id ? kept : new() { pet = inPet.id };
        clothes.worn = inPet.equippedItems;
        // Whatever is put on takes off what is in its way, also what only another device knows of.
        var isPutOn = clothes.worn.Exists(item => item.ItemCategory == inKind);
        foreach (var kind in Enum.GetValues<ItemCategory>())
            if (kind == inKind || isPutOn && Wardrobe.AreInTheWay((int)kind, (int)inKind)) clothes.changedAt[(int)kind] = Now;
        Host.Settings.Set(key, Json.Write(clothes));
        Outbox.Send(inPupil);
    }

    /// <summary>The back-end has told how the pet is, and may not know yet what was changed here.</summary>
    public static void Dress(int inPupil, TumboModel inTold)
    {
        if (Read(PlayerPrefKeys.For(inPupil).wornKey) is not { } kept || kept.pet != inTold.id) return;
        inTold.equippedItems = [.. inTold.equippedItems.Where(item => !kept.HasChanged(item.categoryItem)), .. kept.worn.Where(item => kept.HasChanged(item.categoryItem))];
    }

    public static Parcel? Pack(int inPupil)
    {
        var key = PlayerPrefKeys.For(inPupil).wornKey;
        if (Read(key) is not { } sent) return null;
        var request = DataBaseManager.CreatePostRequest(ApiList.EquipItems(inPupil));
        request.form.AddList("selectedItems", sent.worn.Select(static item => item.id));
        request.form.Add("pet", sent.pet);
        // It may have to wait for the connection.
        request.makeForm = () =>
        {
            for (var kind = 0; kind < sent.changedAt.Length; kind++)
                if (sent.HasChanged(kind)) request.form[$"age[{kind}]"] = ((Now - sent.changedAt[kind]) / 1000.0).ToString(CultureInfo.InvariantCulture);
            return request.form;
        };
        // A thing that isn't the pupil's any more mustn't be sent again and again.
        return new(request, _ => Forget(), error => DataBaseManager.GetStatusCode(error) != "422" || Forget());

        bool Forget()
        {
            if (Read(key) is not { } now) return true;
            // What was changed meanwhile goes up next.
            now.changedAt = [.. now.changedAt.Zip(sent.changedAt, static (time, known) => time == known ? 0 : time)];
            if (now.changedAt.Any(static time => time > 0)) Host.Settings.Set(key, Json.Write(now));
            else Host.Settings.Delete(key);
            return true;
        }
    }
}
