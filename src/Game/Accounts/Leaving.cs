using System.Globalization;
using Norvel.Accounts.Children;
using Norvel.App;
using Norvel.App.Loading;
using Norvel.Pet;
using Norvel.Rewards;
using Norvel.Server;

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
        Application.LoadPlayerSceneAnyway(PlayerSceneName.Authentication, inThen);
    }

    /// <summary>Children that are no longer among those of their parent were deleted on another device: nothing of them stays on this one.</summary>
    /// <param name="inChildren">All that the parent has.</param>
    public static void EraseGone(this PlayerModels inModels, List<UserModel> inChildren)
    {
        var gone = inModels.KeptPupils().Except(inChildren.Select(static child => child.id)).Select(static id => new UserModel(id)).ToList();
        if (gone.Count > 0) inModels.Erase(gone);
        if (gone.Exists(child => child.id == inModels.currentStudent?.id)) inModels.ForgetStudent();
        inModels.Keep(inChildren.Select(static child => child.id));
    }

    /// <summary>From now on this device holds data of the child.</summary>
    public static void Keep(this PlayerModels inModels, UserModel inChild) => inModels.Keep(inModels.KeptPupils().Union([inChild.id]));

    static void Keep(this PlayerModels inModels, IEnumerable<int> inPupils) =>
        GameHost.Current.Settings.Set(PlayerPrefKeys.Pupils + inModels.parentUser?.id, string.Join(',', inPupils));

    /// <summary>The parent's children of whom this device holds data.</summary>
    public static IEnumerable<int> KeptPupils(this PlayerModels inModels) => GameHost.Current.Settings.ReadNumbers(PlayerPrefKeys.Pupils + inModels.parentUser?.id);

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
