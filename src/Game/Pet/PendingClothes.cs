using Norvel.Server;

namespace Norvel.Pet;

/// <summary>What pets wear, as long as the back-end doesn't know it.</summary>
public sealed class PendingClothes : RequestLine
{
    // Stands before the list, so that an empty one is still something to send.
    const int NothingWorn = 0;
    static readonly TimeSpan newFor = TimeSpan.FromSeconds(30);

    public static PendingClothes Current => GameHost.Current.Service<PendingClothes>();

    public static void Keep(string inKey, IEnumerable<int> inItems) => Host.Settings.Set(inKey, string.Join(' ', inItems.Prepend(NothingWorn)));

    /// <summary>What still has to go up began with what was known before.</summary>
    public static void Know(PlayerPrefKeys inKeys, TumboModel inTold)
    {
        if (Host.Settings.Has(inKeys.wornKey)) return;
        Keep(inKeys.dressedKey, inTold.equippedItems.Select(static item => item.id));
        Host.Settings.Delete(inKeys.sentClothesKey);
    }

    static bool IsReadable(string inClothes) => inClothes.Length > 0 && inClothes.All(static sign => sign == ' ' || char.IsAsciiDigit(sign));

    /// <summary>What is worn after a change, which is kept behind its number.</summary>
    static string ClothesOf(string inChange) => inChange[(inChange.IndexOf(' ') + 1)..];

    /// <param name="inDone">The back-end knows it, won't have it, or gave no answer.</param>
    /// <param name="inPutOn">When it was put on, if just now. What is new takes the place of whatever another device has put on, what had to wait gives way.</param>
    public void Upload(int inPupil, Action? inDone = null, DateTime inPutOn = default)
    {
        var (keys, sent) = (PlayerPrefKeys.For(inPupil), "");
        Send(inPupil, () =>
        {
            // A change without an answer may have arrived. It goes before anything newer, as it was: under its number it is made once.
            sent = Host.Settings.Get(keys.sentClothesKey);
            var isAgain = IsReadable(ClothesOf(sent));
            if (!isAgain) sent = $"{Guid.NewGuid():N} {Host.Settings.Get(keys.wornKey)}";
            // What can't be read counts as missing: it must not undress the pet.
            if (!IsReadable(ClothesOf(sent)))
            {
                inDone?.Invoke();
                return null;
            }
            Host.Settings.Set(keys.sentClothesKey, sent);
            var request = DataBaseManager.CreatePostRequest(ApiList.EquipItems(inPupil));
            request.form.Add("number", sent.Split(' ')[0]);
            request.form.AddList("selectedItems", ClothesOf(sent).Split(' ').Skip(1));
            if (Host.Settings.Get(keys.dressedKey) is var before && IsReadable(before)) request.form.AddList("wornBefore", before.Split(' '));
            // It may have to wait for the connection.
            request.makeForm = () =>
            {
                if (isAgain || Host.Clock.Now - inPutOn > newFor) request.form["isOld"] = "1";
                return request.form;
            };
            return request;
        }, _ => Settle(inIsRefused: false), error =>
        {
            Host.Log.Warning("Fail to Equip item " + error);
            // What it will never take, such as a thing that isn't the pupil's any more, mustn't be sent again and again.
            if (DataBaseManager.GetStatusCode(error) is "404" or "422") Settle(inIsRefused: true);
            else inDone?.Invoke();
        }, inSkipLock: true);

        void Settle(bool inIsRefused)
        {
            // Another pet may have come meanwhile.
            if (Host.Settings.Get(keys.sentClothesKey) == sent)
            {
                if (!inIsRefused) Host.Settings.Set(keys.dressedKey, ClothesOf(sent));
                Host.Settings.Delete(keys.sentClothesKey);
                if (Host.Settings.Get(keys.wornKey) == ClothesOf(sent)) Host.Settings.Delete(keys.wornKey);
            }
            // What was put on since comes next.
            Upload(inPupil, inDone, inPutOn);
        }
    }
}
