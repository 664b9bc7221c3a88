using System.Globalization;
using Norvel.Accounts.Children;
using Norvel.App;
using Norvel.App.Loading;
using Norvel.Messages.Chat;
using Norvel.Pet;
using Norvel.Rewards;
using Norvel.Server;

namespace Norvel.Accounts;

/// <summary>Removes data from this device when a user signs out or is deleted.</summary>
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

    /// <summary>Erases what this device has stored for children who were deleted on another device.</summary>
    /// <param name="inChildren">All children that the parent has.</param>
    public static void EraseGone(this PlayerModels inModels, List<UserModel> inChildren)
    {
        var gone = inModels.KeptPupils().Except(inChildren.Select(static child => child.id)).Select(static id => new UserModel(id)).ToList();
        if (gone.Count > 0) inModels.Erase(gone);
        if (gone.Exists(child => child.id == inModels.currentStudent?.id)) inModels.ForgetStudent();
        inModels.MarkStored(inChildren.Select(static child => child.id));
    }

    /// <summary>Notes that this device now stores data of the child.</summary>
    public static void MarkStored(this PlayerModels inModels, UserModel inChild) => inModels.MarkStored(inModels.KeptPupils().Union([inChild.id]));

    static void MarkStored(this PlayerModels inModels, IEnumerable<int> inPupils) =>
        GameHost.Current.Settings.Set(PlayerPrefKeys.Pupils + inModels.parentUser?.id, string.Join(',', inPupils));

    /// <summary>The ids of the parent's children whose data may be stored on this device.</summary>
    public static IEnumerable<int> KeptPupils(this PlayerModels inModels) => GameHost.Current.Settings.ReadNumbers(PlayerPrefKeys.Pupils + inModels.parentUser?.id);

    /// <summary>
    /// Erases what this device has stored for deleted pupils and parents. The
    /// current pupil's systems are stopped first, or they would store it again.
    /// </summary>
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
        // The log contains errors that occurred while the deleted users were playing.
        settings.Delete(inModels.playerPrefKeys.logsKey);
        settings.Flush();
    }
}
