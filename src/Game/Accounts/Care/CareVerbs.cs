using Norvel.App;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Accounts.Care;

static class CareVerbs
{
    public const string NotFound = "404", Unknown = "401";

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

    /// <summary>Reads a record from the back-end. Errors aren't shown to the user.</summary>
    /// <param name="inRefused">Called with the status when the record couldn't be read.</param>
    public static void ReadRecord<T>(this SceneBehaviour inAsker, string inAddress, Action<T> inFound, Action<string> inRefused)
    {
        var request = DataBaseManager.CreateGetRequest(inAddress);
        request.sort = RequestSort.Silent;
        request.isHarmlessTwice = true;
        DataBaseManager.SendRequestGeneric<T>(request, reply =>
        {
            if (!inAsker.IsAlive()) return;
            if (reply.data is { } record) inFound(record);
            else inRefused("");
        }, (_, status) =>
        {
            if (inAsker.IsAlive()) inRefused(status);
        });
    }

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
            request.sort = RequestSort.Silent;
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

    /// <summary>
    /// Checks after a refused request whether the current child was deleted on another device. If so, the parent returns to the list of children.
    /// </summary>
    /// <param name="inIsThere">Called unless the back-end says that the child was deleted.</param>
    public static void LeaveWhenGone(this SceneBehaviour inAsker, Action? inIsThere = null) =>
        inAsker.ReadRecord<UserModel>(ApiList.Students(Application.GetPlayerModel()!.currentStudent!.id), _ => inIsThere?.Invoke(), status =>
        {
            LeaveWhenMissing(status);
            if (status != NotFound) inIsThere?.Invoke();
        });

    /// <summary>
    /// If the status says that the current child was deleted on another device, tells the parent and loads the list of children again.
    /// </summary>
    public static void LeaveWhenMissing(string inStatus)
    {
        if (inStatus == NotFound) Application.Need<PlayerPopUpsSystem>().QuickError(UiTexts.Get("ProfileDeleteNotFound"), static () =>
        {
            Application.GetPlayerModel()!.parentChildren = null;
            Application.LoadPlayerSceneAnyway(PlayerSceneName.ParentHomeLoading);
        });
    }

    /// <summary>
    /// Reports that a choice for the child wasn't saved, unless the user has stopped waiting or already knows that the server is overloaded.
    /// If the child was deleted, opens the list of children.
    /// </summary>
    public static void ShowRefusal(string inError)
    {
        if (DataBaseManager.IsGone(inError)) LeaveWhenMissing(NotFound);
        else if (!DataBaseManager.IsKnown(inError)) Application.Need<PlayerPopUpsSystem>().QuickError(UiTexts.Get("TapOnceMore"));
    }
}
