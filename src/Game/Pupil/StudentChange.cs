using System.Globalization;
using Norvel.App;
using Norvel.App.Loading;
using Norvel.Pupil.Counters;
using Norvel.Pupil.Pet;

namespace Norvel.Pupil;

/// <summary>Changes the child that plays. The next child must not see any data of the previous one, even if some responses arrive late.</summary>
public static class StudentChange
{
    public static void Enter(this PlayerModels inModels, UserModel inStudent)
    {
        // The previous child's pet is stopped first: what it still sends and stores belongs to that child.
        Application.Need<TumboManager>().StopSystem(true);
        if (inModels.currentStudent?.id != inStudent.id)
        {
            Application.Need<AsyncBackgroundLoader>().ClearLoader();
            inModels.ForgetStudent();
        }
        // The settings keys change before the data: everything that is stored from now on belongs to the new child.
        inModels.playerPrefKeys.SetKeys(inStudent.id);
        inModels.spending = Spending.Of(TumboManager.Stored(inModels.playerPrefKeys.tumboKey));
        inModels.currentStudent = inStudent;
        inModels.MarkStored(inStudent);
        GameHost.Current.Settings.Set(inModels.playerPrefKeys.lastStudentKey, inStudent.id.ToString(CultureInfo.InvariantCulture));
        inModels.selectedLevel = inModels.levels.Find(level => level.id == inStudent.levelId);
    }

    public static void ForgetStudent(this PlayerModels inModels)
    {
        // The pet is removed, so that it isn't taken for that of the next child. Its state is already stored on this device.
        Application.Need<TumboManager>().StopSystem(false);
        Application.Need<UserProgressTracker>().SaveLocalData();
        inModels.playerPrefKeys.ClearKeys();
        inModels.currentStudent = null;
        inModels.selectedLevel = null;
        inModels.selectedSubject = null;
        inModels.selectedChapterGroup = null;
        inModels.selectedChapter = null;
        // Subjects contain the stars of the child they were loaded for, and siblings may be in the same school year.
        inModels.ClearLevels();
        inModels.tumbo = null;
        inModels.achievements = null;
        inModels.currentCompetition = inModels.nextCompetition = null;
        inModels.selectedRewardCategory = null;
        inModels.rewardCategories = [];
        inModels.lockedRewards = [];
        inModels.unclaimedRewards = [];
        inModels.notifications = [];
    }
}
