using Norvel.App;
using Norvel.App.Loading;
using Norvel.Pet;
using Norvel.Server;

namespace Norvel.Shell.Loading;

/// <summary>Everything that the pupil's hub shows. What belongs to other screens comes behind the open hub.</summary>
public static partial class LoadMainApp
{
    const AddressableScenesList Main = AddressableScenesList.MainApp, Avatars = AddressableScenesList.PlayerProfile, Rewards = AddressableScenesList.Achievements,
        Contests = AddressableScenesList.Competition, Browser = AddressableScenesList.SubjectMenuSelection;

    public sealed class CompetitionsData
    {
        public List<StudentCompetitionData> previousCompetitions = [];
        public CompetitionModel? currentCompetition, nextCompetition;
        public StudentCompetitionData? currentCompetitionData;
    }

    static PlayerModels Models => Application.GetPlayerModel()!;

    public static List<ICommand> GetCommands()
    {
        Models.loadedModules.isAvatarSelectorDataLoaded = false;
        Models.loadedModules.isTumboShopLoaded = false;
        Models.tumboItemsIconsHolder.ClearAll();
        Models.notifications = [];
        Models.namesLanguage = DataBaseManager.Language;
        var pupil = Models.currentStudent!;
        var id = pupil.id;
        // By the time the subjects come, the pupil may be in another year.
        var year = Models.selectedLevel ??= new LevelModel(pupil.levelId);
        var student = new LoadingCommand<UserModel>(ApiList.Students(id), AssignStudent, Main);
        student.OnError += static error =>
        {
            // Deleted on another device: the home lists the children anew.
            if (DataBaseManager.GetStatusCode(error) == "404") Models.parentChildren = null;
        };
        return
        [
            new ParallelCommands(Main,
                student,
                new LoadingCommand<TumboModel>(() => PetAddress(id), AssignTumbo, Main),
                new LoadingCommand<AchievementsModel>(ApiList.GetAchievements(id), AssignAchievements, Main)),
            new ParallelCommands(Browser,
                new LoadingCommand<SubjectModel>(ApiList.UserSubjects(id), (List<SubjectModel> subjects) => (year.subjects, year.hasSubjects) = (subjects, true), Browser),
                new LoadingCommand<IconData>(ApiList.LevelIcons(pupil.levelId, true, false, -1, null, 0), Models.levelIconsHolder.Replace, Browser)),
            // Only once the subjects are there.
            new ActionCommand(LoadSubjectIcons, Browser),
            new LoadingCommand<NotificationModel>(ApiList.Notifications(id), AssignNotifications, AddressableScenesList.InAppNotification),
            new LoadingCommand<IconData>(ApiList.AvatarIcons(id), AssignAvatarIcons, Avatars),
            // The screens of trophies and contests say what is missing, and offer another try.
            new ParallelCommands(Rewards,
                new LoadingCommand<RewardCategoryModel>(ApiList.RewardsByCategories(id), AssignRewardCategories, Rewards).Optional(),
                new LoadingCommand<IconData>(ApiList.RewardIcons(), AssignRewardIcons, Rewards)),
            new ParallelCommands(Contests,
                new LoadingCommand<CompetitionsData>(ApiList.Competition(id), AssignCompetitions, Contests).Optional(),
                new LoadingCommand<IconData>(ApiList.PrizesIcons(), AssignPrizesIcons, Contests))
        ];
    }

    /// <summary>With how the pet was left on this device, as far as it is still news by then.</summary>
    static string PetAddress(int inPupil)
    {
        var key = PlayerPrefKeys.For(inPupil).tumboKey;
        LoadTumboCachedData(key, out var happiness, out var energy);
        return ApiList.GetTumbo(inPupil, happiness, energy) + "&moodBefore=" + Uri.EscapeDataString(TumboManager.Stored(key)?.toldMood ?? "");
    }

    /// <summary>-1 each when nothing is stored for the pupil.</summary>
    public static void LoadTumboCachedData(string inKey, out float happiness, out float energy)
    {
        happiness = energy = -1;
        if (TumboManager.Stored(inKey) is { } pet) (happiness, energy) = (pet.happiness, pet.energy);
    }
}
