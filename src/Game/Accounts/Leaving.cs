using Norvel.App;
using Norvel.App.Loading;
using Norvel.Messages.Chat;
using Norvel.Pupil;
using Norvel.Server;

namespace Norvel.Accounts;

/// <summary>Removes the data of a parent who signs out.</summary>
static class Leaving
{
    /// <summary>Signs the parent out on this device at once, whatever happens to requests that have no response yet.</summary>
    public static void ForgetParent(this PlayerModels inModels)
    {
        Application.GetSystem<PushNotificationsSystem>()?.StopListening();
        var settings = GameHost.Current.Settings;
        settings.Delete(inModels.playerPrefKeys.accessToken);
        settings.Delete(inModels.playerPrefKeys.lastStudentKey);
        ChatTalker.ForgetDevice();
        settings.Flush();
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
        inModels.ForgetStudent();
        inModels.ClearUsers();
        inModels.avatarIconHolder.ClearAll();
        Application.LoadPlayerSceneAnyway(PlayerSceneName.Authentication, inThen);
    }
}
