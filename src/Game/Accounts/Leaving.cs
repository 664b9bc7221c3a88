using Norvel.App;
using Norvel.App.Loading;
using Norvel.Messages.Chat;
using Norvel.Pupil;
using Norvel.Server;

namespace Norvel.Accounts;

/// <summary>Removes the data of a parent who signs out.</summary>
static class Leaving
{
    /// <summary>Signs out on this device at once. The back-end is notified as soon as it can be reached.</summary>
    public static void SignOut(this AppSystem inWhere)
    {
        inWhere.LeaveTrace("ParentSignOut");
        var models = Application.GetPlayerModel()!;
        var request = DataBaseManager.CreatePostRequest(ApiList.SignOut());
        if (Application.GetSystem<PushNotificationsSystem>() is { } messages) request.form.Add("token", messages.DeviceToken());
        // The user isn't offered a retry of a silent request. A retry would sign out the next user of this device.
        request.sort = RequestSort.Silent;
        models.ForgetParent();
        DataBaseManager.SendRequestGeneric<object>(request, null, static (error, _) => GameHost.Current.Log.Error("Error Occurred while signing out: " + error));
        // The intro opens the sign-in by itself, after it has loaded what the sign-in needs.
        if (Application.CurrentScene == PlayerSceneName.Intro) models.ClearUsers();
        else models.GoToSignIn();
    }

    /// <summary>Signs the parent out on this device at once, whatever happens to requests that have no response yet.</summary>
    public static void ForgetParent(this PlayerModels inModels)
    {
        // This stores what the child has just done, so it comes before the family's data are encrypted.
        inModels.ForgetStudent();
        Application.GetSystem<PushNotificationsSystem>()?.StopListening();
        var settings = GameHost.Current.Settings;
        settings.WriteAtomically(() =>
        {
            settings.LockFamily();
            settings.Delete(inModels.playerPrefKeys.accessToken);
            settings.Delete(inModels.playerPrefKeys.lastStudentKey);
            ChatTalker.ForgetDevice();
        });
        DataBaseManager.RemoveToken();
        DataBaseManager.ResumeSession();
    }

    /// <summary>Opens the sign-in and removes the data of all users from memory.</summary>
    /// <param name="inThen">Called once the sign-in is open.</param>
    public static void GoToSignIn(this PlayerModels inModels, Action? inThen = null)
    {
        var loader = Application.Need<AsyncBackgroundLoader>();
        loader.ClearLoader();
        loader.ResumeLoading();
        inModels.ClearUsers();
        inModels.avatarIconHolder.ClearAll();
        Application.LoadPlayerSceneAnyway(PlayerSceneName.Authentication, inThen);
    }
}
