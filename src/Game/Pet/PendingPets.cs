using Norvel.App;
using Norvel.Rewards;
using Norvel.Server;

namespace Norvel.Pet;

/// <summary>How pets are, as long as the back-end doesn't know it.</summary>
static class PendingPets
{
    public static Parcel? Pack(int inPupil)
    {
        var (host, keys) = (GameHost.Current, PlayerPrefKeys.For(inPupil));
        var text = host.Settings.Get(keys.tumboKey);
        // What was eaten may have been won here: the back-end can't take off what it doesn't know of.
        if (TumboManager.Stored(keys.tumboKey) is not { } sent || PendingGains.Read(keys.achievementsKey).gains.Exists(static gain => gain.donuts + gain.cakes > 0)) return null;
        var request = DataBaseManager.CreatePostRequest(ApiList.UpdateTumbo(inPupil));
        request.form = sent.ToUpdateForm();
        request.form.Add("moodBefore", sent.toldMood);
        return new(request, reply =>
        {
            var told = Json.Read<TumboModel>(reply);
            // What changed meanwhile still has to be sent.
            if (host.Settings.Get(keys.tumboKey) == text) host.Settings.Delete(keys.tumboKey);
            else if (TumboManager.Stored(keys.tumboKey) is { } now)
            {
                now.Follow(sent, told);
                host.Settings.Set(keys.tumboKey, now.ToJson());
            }
            Application.GetSystem<TumboManager>()?.Adopt(inPupil, told, sent);
            return true;
        });
    }

    /// <summary>
    /// The back-end's word about a pet that is shown from now on. What goes up later says from where it set out: what other
    /// devices have done meanwhile stays.
    /// </summary>
    public static void Know(TumboModel inTold) => inTold.toldMood = inTold.Mood;
}
