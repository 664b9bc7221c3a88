using System.Globalization;
using Norvel.App;
using Norvel.Pupil.Counters;
using Norvel.Pupil.Pet;

namespace Norvel.Pupil;

/// <summary>Notes for which children this device stores data, and erases the data of deleted ones.</summary>
public static class KeptVerbs
{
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
