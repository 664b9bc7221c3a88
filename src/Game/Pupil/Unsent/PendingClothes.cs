using System.Globalization;
using Norvel.Server;

namespace Norvel.Pupil.Unsent;

/// <summary>
/// Stores changes of pets' clothes on this device until the back-end has them. If the same category was changed several times, the back-end
/// uses the latest change, whichever device made it and however often it is sent.
/// </summary>
static class PendingClothes
{
    sealed class Clothes
    {
        public int pet;
        public List<TumboItemModel> worn = [];
        /// <summary>
        /// For each category, the time of the last change on this device, in
        /// milliseconds of the device's clock. 0 means that the back-end's state counts.
        /// </summary>
        public long[] changedAt = new long[Enum.GetValues<ItemCategory>().Length];

        public bool HasChanged(int inKind) => changedAt.ElementAtOrDefault(inKind) > 0;
    }

    static GameHost Host => GameHost.Current;

    static long Now => DateTimeOffset.UtcNow.ToUnixTimeMilliseconds();

    static string KeyOf(int inPupil) => PlayerPrefKeys.For(inPupil).wornKey;

    public static bool Has(int inPupil) => Host.Settings.Has(KeyOf(inPupil));

    static Clothes? Read(int inPupil) => Host.Settings.Read<Clothes>(KeyOf(inPupil));

    /// <summary>Stores that the pet has just put on or taken off an item of this category.</summary>
    public static void Change(int inPupil, TumboModel inPet, ItemCategory inKind)
    {
        var clothes = Read(inPupil) is { } kept && kept.pet == inPet.id ? kept : new() { pet = inPet.id };
        clothes.worn = inPet.equippedItems;
        // A new item takes off all that is in its way, even items that only another device knows. So their categories count as changed, too.
        var isPutOn = clothes.worn.Exists(item => item.ItemCategory == inKind);
        foreach (var kind in Enum.GetValues<ItemCategory>())
            if (kind == inKind || isPutOn && Wardrobe.AreInTheWay((int)kind, (int)inKind)) clothes.changedAt[(int)kind] = Now;
        Host.Settings.Set(KeyOf(inPupil), Json.Write(clothes));
        Outbox.Send(inPupil);
    }

    /// <summary>Applies the changes on this device to a record from the back-end, which may not have them yet.</summary>
    public static void Dress(int inPupil, TumboModel inTold)
    {
        if (Read(inPupil) is not { } kept || kept.pet != inTold.id) return;
        inTold.equippedItems = [.. inTold.equippedItems.Where(item => !kept.HasChanged(item.categoryItem)), .. kept.worn.Where(item => kept.HasChanged(item.categoryItem))];
    }

    public static Parcel? Pack(int inPupil)
    {
        if (Read(inPupil) is not { } sent) return null;
        var request = DataBaseManager.CreatePostRequest(ApiList.EquipItems(inPupil));
        request.form.AddList("selectedItems", sent.worn.Select(static item => item.id));
        request.form.Add("pet", sent.pet);
        // The request may have to wait for the connection, so the age of each change is only calculated when it is sent.
        request.makeForm = () =>
        {
            for (var kind = 0; kind < sent.changedAt.Length; kind++)
                if (sent.HasChanged(kind)) request.form[$"age[{kind}]"] = ((Now - sent.changedAt[kind]) / 1000.0).ToString(CultureInfo.InvariantCulture);
            return request.form;
        };
        // If the back-end refuses an item because the pupil no longer owns it, the change must not be sent again and again.
        return new(request, _ => Forget(), error => DataBaseManager.GetStatusCode(error) != "422" || Forget());

        bool Forget()
        {
            if (Read(inPupil) is not { } now) return true;
            // What was changed during the request is sent next.
            now.changedAt = [.. now.changedAt.Zip(sent.changedAt, static (time, known) => time == known ? 0 : time)];
            if (now.changedAt.Any(static time => time > 0)) Host.Settings.Set(KeyOf(inPupil), Json.Write(now));
            else Host.Settings.Delete(KeyOf(inPupil));
            return true;
        }
    }
}
