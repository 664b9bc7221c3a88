using Norvel.App;
using Norvel.App.Loading;
using Norvel.Pupil.Pet;
using Norvel.Server;

namespace Norvel.Shell.Loading;

/// <summary>Loads everything that the pupil's hub shows. The data of other screens follow while the hub is already open.</summary>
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
        // When the subjects arrive, the pupil may be in another school year. They must be stored in the one for which they were requested.
        var year = Models.selectedLevel ??= new LevelModel(pupil.levelId);
        var student = new LoadingCommand<UserModel>(ApiList.Students(id), AssignStudent, Main);
        student.OnError += static error =>
        {
            // The child was deleted on another device, so the parent's home has to load the list of children again.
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
            // The icons depend on the subjects, so they are loaded after them.
            new ActionCommand(LoadSubjectIcons, Browser),
            new LoadingCommand<NotificationModel>(ApiList.Notifications(id), AssignNotifications, AddressableScenesList.InAppNotification),
            new LoadingCommand<IconData>(ApiList.AvatarIcons(id), AssignAvatarIcons, Avatars),
            // If data of the trophies or contests are missing, their screens say so and offer a retry.
            new ParallelCommands(Rewards,
                new LoadingCommand<RewardCategoryModel>(ApiList.RewardsByCategories(id), AssignRewardCategories, Rewards).Optional(),
                new LoadingCommand<IconData>(ApiList.RewardIcons(), AssignRewardIcons, Rewards)),
            new ParallelCommands(Contests,
                new LoadingCommand<CompetitionsData>(ApiList.Competition(id), AssignCompetitions, Contests).Optional(),
                new LoadingCommand<IconData>(ApiList.PrizesIcons(), AssignPrizesIcons, Contests))
        ];
    }

    /// <summary>Returns the address that loads the pet. It contains the pet's state on this device, if the back-end doesn't have that yet.</summary>
    static string PetAddress(int inPupil)
    {
        var key = PlayerPrefKeys.For(inPupil).tumboKey;
        LoadTumboCachedData(key, out var happiness, out var energy);
        return ApiList.GetTumbo(inPupil, happiness, energy) + "&moodBefore=" + Uri.EscapeDataString(TumboManager.Stored(key)?.toldMood ?? "");
    }

    /// <summary>Reads the pet's state that is stored on this device. Both values are -1 if there is none.</summary>
    public static void LoadTumboCachedData(string inKey, out float happiness, out float energy)
    {
        happiness = energy = -1;
        if (TumboManager.Stored(inKey) is { } pet) (happiness, energy) = (pet.happiness, pet.energy);
    }
}
