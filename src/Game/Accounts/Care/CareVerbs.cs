using Norvel.App;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Accounts.Care;

static class CareVerbs
{
    public const string NotFound = "404", Unknown = "401";

    /// <summary>What a form says about a save that failed. Without a status nobody knows what has become of it, unless it never left.</summary>
    /// <returns>A text id.</returns>
    public static string WordFor(string inError, string inNotSavedId) => DataBaseManager.GetStatusCode(inError) switch
    {
        "" when inError != Web.NoConnection => "FormUnheard",
        Unknown => "PupilSignedOut",
        _ => inNotSavedId
    };

    /// <summary>Looks how a record stands, and says nothing of it.</summary>
    /// <param name="inRefused">Gets the status.</param>
    public static void LookAt<T>(this SceneBehaviour inAsker, string inAddress, Action<T> inFound, Action<string> inRefused)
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

    /// <summary>The account has changed, here or elsewhere: the home asks for what is missing now.</summary>
    public static void Take(this PlayerModels inModels, UserModel inParent)
    {
        inModels.parentUser = inParent;
        Application.GetPanel<ParentHomePanel>()?.UpdateDataNotification(inParent);
    }

    /// <summary>The account as it is stored now, for another device may have changed it, and its country with the regions.</summary>
    /// <param name="inThen">Also when there was no answer.</param>
    /// <param name="inLocks">Nothing can be pressed before that.</param>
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

    /// <summary>After a refusal: leads on when the present child was deleted on another device.</summary>
    /// <param name="inIsThere">Runs when the child still exists: the refusal had another reason.</param>
    public static void LeaveWhenGone(this SceneBehaviour inAsker, Action? inIsThere = null) =>
        inAsker.LookAt<UserModel>(ApiList.Students(Application.GetPlayerModel()!.currentStudent!.id), _ => inIsThere?.Invoke(), status =>
        {
            LeaveWhenMissing(status);
            if (status != NotFound) inIsThere?.Invoke();
        });

    /// <summary>The present child may have been deleted on another device: then the list is fetched anew.</summary>
    public static void LeaveWhenMissing(string inStatus)
    {
        if (inStatus == NotFound) Application.Need<PlayerPopUpsSystem>().QuickError(UiTexts.Get("ProfileDeleteNotFound"), static () =>
        {
            Application.GetPlayerModel()!.parentChildren = null;
            Application.LoadPlayerSceneAnyway(PlayerSceneName.ParentHomeLoading);
        });
    }

    /// <summary>What was chosen for a child didn't arrive: says so, unless that is known. The child may be gone, too.</summary>
    public static void SayRefused(string inError)
    {
        if (DataBaseManager.IsGone(inError)) LeaveWhenMissing(NotFound);
        else if (!DataBaseManager.IsKnown(inError)) Application.Need<PlayerPopUpsSystem>().QuickError(UiTexts.Get("TapOnceMore"));
    }
}
