using Norvel.App;
using Norvel.Pupil.Pet;
using Norvel.Server;

namespace Norvel.Pupil.Unsent;

/// <summary>Sends the state of a pet, if the back-end doesn't have it yet.</summary>
static class PendingPets
{
    public static Parcel? Pack(int inPupil)
    {
        var (host, key) = (GameHost.Current, PlayerPrefKeys.For(inPupil).tumboKey);
        var text = host.Settings.Get(key);
        // The pet may have eaten food that was earned on this device. The back-end can subtract it only after it got the gains.
        if (TumboManager.Stored(key) is not { } sent || PendingGains.Read(inPupil).gains.Exists(static gain => gain.donuts + gain.cakes > 0)) return null;
        var request = DataBaseManager.CreatePostRequest(ApiList.UpdateTumbo(inPupil));
        request.form = sent.ToUpdateForm();
        request.form.Add("moodBefore", sent.toldMood);
        return new(request, reply =>
        {
            var told = Json.Read<TumboModel>(reply);
            // What has changed during the request still has to be sent.
            if (host.Settings.Get(key) == text) host.Settings.Delete(key);
            else if (TumboManager.Stored(key) is { } now)
            {
                now.MergeChanges(sent, told);
                host.Settings.Set(key, now.ToJson());
            }
            Application.GetSystem<TumboManager>()?.Adopt(inPupil, told, sent);
            return true;
        });
    }

    /// <summary>
    /// Stores the mood that the back-end has sent with a pet. Later requests contain it: if the back-end's mood differs by then, another device has
    /// changed it, and the back-end keeps that change.
    /// </summary>
    public static void NoteMood(TumboModel inTold) => inTold.toldMood = inTold.Mood;
}
