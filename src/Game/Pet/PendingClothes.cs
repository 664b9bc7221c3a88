using Norvel.Server;

namespace Norvel.Pet;

/// <summary>What pets wear, as long as the back-end doesn't know it.</summary>
public sealed class PendingClothes : RequestLine
{
    // Stands before the list, so that an empty one is still something to send.
    const int NothingWorn = 0;

    public static PendingClothes Current => GameHost.Current.Service<PendingClothes>();

    public static void Keep(string inKey, IEnumerable<int> inItems) => Host.Settings.Set(inKey, string.Join(' ', inItems.Prepend(NothingWorn)));

    /// <summary>What still has to go up began with what was known before.</summary>
    public static void Know(PlayerPrefKeys inKeys, TumboModel inTold)
    {
        if (Host.Settings.Has(inKeys.wornKey)) return;
        Keep(inKeys.dressedKey, inTold.equippedItems.Select(static item => item.id));
        Host.Settings.Delete(inKeys.triedOnKey);
    }

    static bool IsReadable(string inText) => inText.Length > 0 && inText.All(static sign => sign == ' ' || char.IsAsciiDigit(sign));

    /// <param name="inDone">The back-end knows it, won't have it, or gave no answer.</param>
    /// <param name="inIsNew">It was just put on, and takes the place of whatever another device has put on.</param>
    public void Upload(int inPupil, Action? inDone = null, bool inIsNew = false)
    {
        var (keys, sent) = (PlayerPrefKeys.For(inPupil), "");
        Send(inPupil, () =>
        {
            sent = Host.Settings.Get(keys.wornKey);
            // What can't be read counts as missing: it must not undress the pet.
            if (!IsReadable(sent))
            {
                inDone?.Invoke();
                return null;
            }
            var request = DataBaseManager.CreatePostRequest(ApiList.EquipItems(inPupil));
            request.form.AddList("selectedItems", sent.Split(' ').Skip(1));
            if (Host.Settings.Get(keys.dressedKey) is var before && IsReadable(before)) Compare(before.Split(' '), request.form);
            if (!inIsNew) request.form.Add("isOld", 1);
            return request;
        }, _ =>
        {
            Host.Settings.Set(keys.dressedKey, sent);
            Host.Settings.Delete(keys.triedOnKey);
            End(inIsSettled: true);
        }, error =>
        {
            Host.Log.Warning("Fail to Equip item " + error);
            // What it will never take, such as a thing that isn't the pupil's any more, mustn't be sent again and again.
            End(DataBaseManager.GetStatusCode(error) is "404" or "422");
        }, inSkipLock: true);

        // Until an answer comes, the pet may wear what was sent or what it wore before. Whichever it is was done here, and by no
        // other device: only what is in both is worn for sure, and what is in either may be taken off.
        void Compare(string[] inBefore, Form inForm)
        {
            var triedOn = Host.Settings.Get(keys.triedOnKey) is var tried && IsReadable(tried) ? tried.Split(' ') : [];
            inForm.AddList("wornBefore", inBefore);
            inForm.AddList("triedOn", triedOn);
            var now = sent.Split(' ');
            Host.Settings.Set(keys.dressedKey, string.Join(' ', inBefore.Intersect(now)));
            Host.Settings.Set(keys.triedOnKey, string.Join(' ', triedOn.Union(inBefore).Union(now)));
        }

        void End(bool inIsSettled)
        {
            if (inIsSettled && Host.Settings.Get(keys.wornKey) == sent) Host.Settings.Delete(keys.wornKey);
            inDone?.Invoke();
        }
    }
}
