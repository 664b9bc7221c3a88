using Norvel.Server;

namespace Norvel.Pet;

/// <summary>What pets wear, as long as the back-end doesn't know it.</summary>
public sealed class PendingClothes : RequestLine
{
    // Stands before the list, so that an empty one is still something to send.
    const int NothingWorn = 0;

    public static PendingClothes Current => GameHost.Current.Service<PendingClothes>();

    public static void Keep(string inKey, IEnumerable<int> inItems) => Host.Settings.Set(inKey, Write(inItems));

    public static string Write(IEnumerable<int> inItems) => string.Join(' ', inItems.Prepend(NothingWorn));

    /// <param name="inDone">The back-end knows it, won't have it, or gave no answer.</param>
    public void Upload(int inPupil, Action? inDone = null)
    {
        var (keys, sent) = (PlayerPrefKeys.For(inPupil), "");
        Send(inPupil, () =>
        {
            sent = Host.Settings.Get(keys.wornKey);
            // What can't be read counts as missing: it must not undress the pet.
            if (sent.Length == 0 || !sent.All(static sign => sign == ' ' || char.IsAsciiDigit(sign)))
            {
                inDone?.Invoke();
                return null;
            }
            var request = DataBaseManager.CreatePostRequest(ApiList.EquipItems(inPupil));
            request.form.AddList("selectedItems", sent.Split(' ').Skip(1));
            return request;
        }, _ =>
        {
            Host.Settings.Set(keys.dressedKey, sent);
            End(inIsSettled: true);
        }, error =>
        {
            Host.Log.Warning("Fail to Equip item " + error);
            // What it will never take, such as a thing that isn't the pupil's any more, mustn't be sent again and again.
            End(DataBaseManager.GetStatusCode(error) is "404" or "422");
        }, inSkipLock: true);

        void End(bool inIsSettled)
        {
            if (inIsSettled && Host.Settings.Get(keys.wornKey) == sent) Host.Settings.Delete(keys.wornKey);
            inDone?.Invoke();
        }
    }
}
