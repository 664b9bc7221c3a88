using Norvel.Accounts.Children;
using Norvel.App;
using Norvel.App.Loading;
using Norvel.App.Tools;
using Norvel.Pet;
using Norvel.Rewards;
using Norvel.Server;
using System.Globalization;

namespace Norvel.Accounts;

/// <summary>What this device forgets when somebody signs out, or is deleted.</summary>
static class Leaving
{
    /// <summary>Nobody is signed in on this device any more, whatever becomes of requests that are still out.</summary>
    public static void ForgetParent(this PlayerModels inModels)
    {
        Application.GetSystem<PushNotificationsSystem>()?.StopListening();
        var settings = GameHost.Current.Settings;
        settings.Delete(inModels.playerPrefKeys.accessToken);
        settings.Delete(inModels.playerPrefKeys.lastStudentKey);
        settings.Flush();
        DataBaseManager.RemoveToken();
        DataBaseManager.ResumeSession();
    }

    /// <summary>To the sign-in, with nobody's records in memory.</summary>
    /// <param name="inThen">Runs there.</param>
    public static void GoToSignIn(this PlayerModels inModels, Action? inThen = null)
    {
        var loader = Application.Need<AsyncBackgroundLoader>();
        loader.ClearLoader();
        loader.ResumeLoading();
        inModels.ForgetStudent();
        inModels.ClearUsers();
        inModels.avatarIconHolder.ClearAll();
        Application.LoadPlayerScene(PlayerSceneName.Authentication, inThen);
    }

    /// <summary>What the device has kept for deleted pupils and parents. The present one's systems stop first, or they would store it again.</summary>
    public static void Erase(this PlayerModels inModels, params IEnumerable<UserModel> inStudents)
    {
        var settings = GameHost.Current.Settings;
        foreach (var student in inStudents)
        {
            if (student.id == inModels.currentStudent?.id)
            {
                Application.Need<UserProgressTracker>().StopChecker();
                Application.Need<TumboManager>().StopSystem(false);
                inModels.playerPrefKeys.ClearKeys();
            }
            foreach (var key in PlayerPrefKeys.Of(student.id)) settings.Delete(key);
            if (settings.Get(inModels.playerPrefKeys.lastStudentKey) == student.id.ToString(CultureInfo.InvariantCulture)) settings.Delete(inModels.playerPrefKeys.lastStudentKey);
        }
        // What went wrong while they played.
        settings.Delete(inModels.playerPrefKeys.logsKey);
        settings.Flush();
    }
}
