using Norvel.App;
using Norvel.Rewards;
using Norvel.Server;

namespace Norvel.Pet;

/// <summary>How pets are, as long as the back-end doesn't know it.</summary>
public sealed class PendingPets : RequestLine
{
    // What is left of pets that were played with elsewhere since. Only their pupils go on with it.
    readonly HashSet<string> waiting = [];

    public static PendingPets Current => GameHost.Current.Service<PendingPets>();

    /// <param name="inDone">Whether the back-end knows it now.</param>
    public void Upload(int inPupil, string inKey, Action<bool>? inDone = null, bool inSkipLock = true, bool inOnlyMeals = false)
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
            request.form = inOnlyMeals ? pet.ToSpendingForm() : pet.ToUpdateForm();
            return request;
        }, reply =>
        {
            if (!inOnlyMeals)
            {
                // What changed meanwhile still has to be sent.
                if (Host.Settings.Get(inKey) == sent) Host.Settings.Delete(inKey);
                Application.GetSystem<TumboManager>()?.Adopt(inPupil, Json.Read<TumboModel>(reply));
            }
            inDone?.Invoke(true);
        }, _ =>
        {
            Application.GetSystem<UserProgressTracker>()?.Owe();
            inDone?.Invoke(false);
        }, inSkipLock);
    }

    /// <summary>
    /// What is left here of a pet whose pupil isn't here. When it was played with on another device since, only its meals go up: how it
    /// feels and what it wears is newer there.
    /// </summary>
    public void UploadLeft(int inPupil, PlayerPrefKeys inKeys)
    {
        var left = Host.Settings.Get(inKeys.tumboKey) + Host.Settings.Get(inKeys.wornKey);
        if (left.Length == 0 || waiting.Contains(left)) return;
        var token = DataBaseManager.GetToken();
        var request = DataBaseManager.CreateGetRequest(ApiList.GetTumbo(inPupil, -1, -1));
        request.isSilent = true;
        DataBaseManager.SendRequestGeneric<TumboModel>(request, reply =>
        {
            if (reply.data?.Mood is not { } known || token != DataBaseManager.GetToken()) return;
            // An answer may have got lost.
            if (known == Host.Settings.Get(inKeys.moodKey) || known == TumboManager.Stored(inKeys.tumboKey)?.Mood)
            {
                PendingClothes.Current.Upload(inPupil, inKeys.wornKey);
                Upload(inPupil, inKeys.tumboKey);
            }
            else Upload(inPupil, inKeys.tumboKey, isKnown =>
            {
                if (isKnown) waiting.Add(left);
            }, inOnlyMeals: true);
        }, null, skipLock: true);
    }
}
