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
        var (text, sent) = ("", (TumboModel?)null);
        Send(inPupil, () =>
        {
            (text, sent) = (Host.Settings.Get(inKey), TumboManager.Stored(inKey));
            if (sent == null)
            {
                inDone?.Invoke(true);
                return null;
            }
            var request = DataBaseManager.CreatePostRequest(ApiList.UpdateTumbo(inPupil));
            request.form = sent.ToUpdateForm();
            request.form.Add("moodBefore", sent.toldMood);
            return request;
        }, reply =>
        {
            var told = Json.Read<TumboModel>(reply);
            // What changed meanwhile still has to be sent.
            if (Host.Settings.Get(inKey) == text) Host.Settings.Delete(inKey);
            else if (TumboManager.Stored(inKey) is { } now)
            {
                now.Follow(sent!, told);
                Host.Settings.Set(inKey, now.ToJson());
            }
            Application.GetSystem<TumboManager>()?.Adopt(inPupil, told, sent);
            inDone?.Invoke(true);
        }, _ =>
        {
            Application.GetSystem<UserProgressTracker>()?.Owe();
            inDone?.Invoke(false);
        }, inSkipLock);
    }

    /// <summary>
    /// The back-end's word about a pet that is shown from now on. What goes up later says from where it set out: what other
    /// devices have done meanwhile stays.
    /// </summary>
    public static void Know(TumboModel inTold) => inTold.toldMood = inTold.Mood;

    /// <summary>What an earlier visit has left here of a pet.</summary>
    /// <param name="inKnowsGains">The back-end has heard of what was won before: else it couldn't take off what was eaten.</param>
    /// <param name="inDone">Whatever became of it.</param>
    public void UploadLeft(int inPupil, bool inKnowsGains, Action inDone) => PendingClothes.Current.Upload(inPupil, () =>
    {
        // What is on its way already keeps nobody waiting: the counters that come next say what they don't know of.
        if (inKnowsGains && !IsSending(inPupil)) Upload(inPupil, PlayerPrefKeys.For(inPupil).tumboKey, _ => inDone());
        else inDone();
    });
}
