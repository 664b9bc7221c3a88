using Norvel.App;
using Norvel.Rewards;
using Norvel.Server;

namespace Norvel.Pet;

/// <summary>How pets are, as long as the back-end doesn't know it.</summary>
public sealed class PendingPets : RequestLine
{
    public static PendingPets Current => GameHost.Current.Service<PendingPets>();

    /// <param name="inDone">Whether the back-end knows it now.</param>
    public void Upload(int inPupil, string inKey, Action<bool>? inDone = null, bool inSkipLock = true)
    {
        var sent = "";
        Send(inPupil, () =>
        {
            sent = Host.Settings.Get(inKey);
            if (TumboManager.Stored(inKey) is not { } pet)
            {
                inDone?.Invoke(true);
                return null;
            }
            var request = DataBaseManager.CreatePostRequest(ApiList.UpdateTumbo(inPupil));
            request.form = pet.ToUpdateForm();
            return request;
        }, reply =>
        {
            // What changed meanwhile still has to be sent.
            if (Host.Settings.Get(inKey) == sent) Host.Settings.Delete(inKey);
            var told = Json.Read<TumboModel>(reply);
            Know(inPupil, told);
            Application.GetSystem<TumboManager>()?.Adopt(inPupil, told);
            inDone?.Invoke(true);
        }, _ =>
        {
            Application.GetSystem<UserProgressTracker>()?.Owe();
            inDone?.Invoke(false);
        }, inSkipLock);
    }

    /// <summary>The back-end's word about a pet. While it stays the same, no other device was there.</summary>
    public static void Know(int inPupil, TumboModel inTold)
    {
        var keys = PlayerPrefKeys.For(inPupil);
        Host.Settings.Set(keys.moodKey, inTold.Mood);
        Host.Settings.Set(keys.dressedKey, Clothes(inTold));
    }

    static string Clothes(TumboModel inPet) => PendingClothes.Write(inPet.equippedItems.Select(static item => item.id));

    /// <summary>
    /// What an earlier visit has left here of a pet. When it was played with on another device since, only its meals go up: how it
    /// feels and what it wears is newer there.
    /// </summary>
    /// <param name="inKnowsGains">The back-end has heard of what was won before: else it couldn't take off what was eaten.</param>
    /// <param name="inDone">Whatever became of it.</param>
    public void UploadLeft(int inPupil, bool inKnowsGains = true, Action? inDone = null)
    {
        var keys = PlayerPrefKeys.For(inPupil);
        if ((Host.Settings.Get(keys.tumboKey) + Host.Settings.Get(keys.wornKey)).Length == 0)
        {
            inDone?.Invoke();
            return;
        }
        var token = DataBaseManager.GetToken();
        var request = DataBaseManager.CreateGetRequest(ApiList.GetTumbo(inPupil, -1, -1));
        request.isSilent = true;
        DataBaseManager.SendRequestGeneric<TumboModel>(request, reply =>
        {
            if (reply.data is not { } known || token != DataBaseManager.GetToken())
            {
                inDone?.Invoke();
                return;
            }
            if (IsNewer(known, keys)) GiveWay(inPupil, known, keys);
            PendingClothes.Current.Upload(inPupil, () =>
            {
                // What is on its way already keeps nobody waiting: the counters that come next say what they don't know of.
                if (inKnowsGains && !IsSending(inPupil)) Upload(inPupil, keys.tumboKey, _ => inDone?.Invoke());
                else inDone?.Invoke();
            });
        }, (_, _) => inDone?.Invoke(), skipLock: true);
    }

    /// <summary>Neither what this device heard last nor what it sent since: an answer may have got lost.</summary>
    static bool IsNewer(TumboModel inKnown, PlayerPrefKeys inKeys) =>
        inKnown.Mood != Host.Settings.Get(inKeys.moodKey) && inKnown.Mood != TumboManager.Stored(inKeys.tumboKey)?.Mood
        || Clothes(inKnown) is var worn && worn != Host.Settings.Get(inKeys.dressedKey) && worn != Host.Settings.Get(inKeys.wornKey);

    static void GiveWay(int inPupil, TumboModel inKnown, PlayerPrefKeys inKeys)
    {
        Know(inPupil, inKnown);
        Host.Settings.Delete(inKeys.wornKey);
        if (TumboManager.Stored(inKeys.tumboKey) is not { } left) return;
        // To the back-end this means that there is nothing new.
        left.happiness = left.energy = -1;
        Host.Settings.Set(inKeys.tumboKey, left.ToJson());
    }
}
