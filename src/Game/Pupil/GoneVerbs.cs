using Norvel.App;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Pupil;

/// <summary>What screens do after a refused request: the current child may have been deleted on another device.</summary>
public static class GoneVerbs
{
    public const string NotFound = "404";

    /// <summary>Reads a record from the back-end. Errors aren't shown to the user.</summary>
    /// <param name="inRefused">Called with the status when the record couldn't be read.</param>
    public static void ReadRecord<T>(this SceneBehaviour inAsker, string inAddress, Action<T> inFound, Action<string> inRefused)
    {
        var request = DataBaseManager.CreateGetRequest(inAddress);
        request.seesTo = static _ => true;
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
