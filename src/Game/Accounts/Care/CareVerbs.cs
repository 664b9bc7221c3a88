using Norvel.App;
using Norvel.Server;

namespace Norvel.Accounts.Care;

static class CareVerbs
{
    public const string Unknown = "401";

    /// <summary>
    /// Returns what a form says after a failed save. Without a status, the change may have been saved all the same, unless there was no connection.
    /// </summary>
    /// <returns>A text id.</returns>
    public static string WordFor(string inError, string inNotSavedId) => DataBaseManager.GetStatusCode(inError) switch
    {
        "" when inError != Web.NoConnection => "FormUnheard",
        Unknown => "PupilSignedOut",
        _ => inNotSavedId
    };

    /// <summary>Replaces the parent's account in memory. The parent's home then marks its account button if details are missing.</summary>
    public static void Take(this PlayerModels inModels, UserModel inParent)
    {
        inModels.parentUser = inParent;
        Application.GetPanel<ParentHomePanel>()?.UpdateDataNotification(inParent);
    }

    /// <summary>Loads the parent's account again, because another device may have changed it. If its country has changed, loads that, too.</summary>
    /// <param name="inThen">Called at the end, even if there was no response.</param>
    /// <param name="inLocks">Whether the screen is locked until then.</param>
    public static void RefreshParent(this SceneBehaviour inAsker, Action inThen, bool inLocks = false)
    {
        var models = Application.GetPlayerModel()!;
        Ask<UserModel>(ApiList.GetUser(), parent =>
        {
            models.Take(parent);
            if (models.country.id == parent.countryId) inThen();
            else Ask<Country>(ApiList.Country(parent.countryId), country =>
            {
                models.country = country;
                inThen();
            });
        });

        void Ask<T>(string inAddress, Action<T> inFound)
        {
            var request = DataBaseManager.CreateGetRequest(inAddress);
            request.seesTo = static _ => true;
            DataBaseManager.SendRequestGeneric<T>(request, reply =>
            {
                if (!inAsker.IsAlive()) return;
                if (reply.data is { } record) inFound(record);
                else inThen();
            }, (_, _) =>
            {
                if (inAsker.IsAlive()) inThen();
            }, skipLock: !inLocks);
        }
    }
}
