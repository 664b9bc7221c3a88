using System.Globalization;
using Norvel.App;
using Norvel.App.Loading;
using Norvel.Pet;
using Norvel.Pet.Choice;
using Norvel.Rewards;

namespace Norvel.Accounts.Children;

/// <summary>Who plays. Nothing of one child is left when another one comes, however late the answers are.</summary>
public static class StudentChange
{
    /// <summary>Opens the world of a child. One without a pet chooses it first.</summary>
    public static void Play(this PlayerModels inModels, UserModel inStudent)
    {
        if (inStudent.tumboId == 0)
        {
            Application.Need<TumboSelectorSystem>().LoadRenderer(inStudent);
            return;
        }
        inModels.Enter(inStudent);
        Application.LoadPlayerScene(PlayerSceneName.MainLoading);
    }

    public static void Enter(this PlayerModels inModels, UserModel inStudent)
    {
        // First of all the old pet: what it sends and stores belongs to the old child.
        Application.Need<TumboManager>().StopSystem(true);
        if (inModels.currentStudent?.id != inStudent.id)
        {
            Application.Need<AsyncBackgroundLoader>().ClearLoader();
            inModels.ForgetStudent();
        }
        // The keys first: what is stored from now on belongs to the new child.
        inModels.playerPrefKeys.SetKeys(inStudent.id);
        inModels.spending = Spending.Of(TumboManager.Stored(inModels.playerPrefKeys.tumboKey));
        inModels.currentStudent = inStudent;
        inModels.Keep(inStudent);
        GameHost.Current.Settings.Set(inModels.playerPrefKeys.lastStudentKey, inStudent.id.ToString(CultureInfo.InvariantCulture));
        inModels.selectedLevel = inModels.levels.Find(level => level.id == inStudent.levelId);
    }

    public static void ForgetStudent(this PlayerModels inModels)
    {
        // Whoever comes next must not be taken for its owner. How it is lies on the device.
        Application.Need<TumboManager>().StopSystem(false);
        Application.Need<UserProgressTracker>().SaveLocalData();
        inModels.playerPrefKeys.ClearKeys();
        inModels.currentStudent = null;
        inModels.selectedLevel = null;
        inModels.selectedSubject = null;
        inModels.selectedChapterGroup = null;
        inModels.selectedChapter = null;
        // Subjects carry the stars of whoever loaded them, and brothers and sisters may share a year.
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
