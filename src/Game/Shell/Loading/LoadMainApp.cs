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
            Messages(id),
            new LoadingCommand<IconData>(ApiList.AvatarIcons(id), AssignAvatarIcons, Avatars),
            new ParallelCommands(Rewards,
                Trophies(id),
                new LoadingCommand<IconData>(ApiList.RewardIcons(), AssignRewardIcons, Rewards)),
            new ParallelCommands(Contests,
                Competitions(id),
                new LoadingCommand<IconData>(ApiList.PrizesIcons(), AssignPrizesIcons, Contests))
        ];
    }

    /// <summary>
    /// What the back-end has put into words for this pupil, anew in the language of the moment. The doors wait for it as for the
    /// first time. Where it doesn't come, the old words stay.
    /// </summary>
    public static List<ICommand> GetNames(int inPupil)
    {
        List<ICommand> names =
        [
            new LoadingCommand<SubjectModel>(ApiList.UserSubjects(inPupil), Rename, Browser).Optional(),
            Messages(inPupil), Trophies(inPupil), Competitions(inPupil)
        ];
        var open = Models.selectedSubject;
        // The groups of the others get their names when they are entered again.
        foreach (var subject in Models.selectedLevel!.subjects) subject.isLoaded &= subject == open;
        if (open is { isLoaded: true }) names.Add(new LoadingCommand<ChapterTypeModel>(ApiList.GetSubjectGroupedChapters(inPupil, open.id), (List<ChapterTypeModel> groups) =>
        {
            foreach (var group in open.ChapterTypes) group.name = groups.Find(named => named.id == group.id)?.name ?? group.name;
        }, AddressableScenesList.SubjectChapterSelection).Optional());
        return names;
    }

    static LoadingCommand<NotificationModel> Messages(int inPupil) => new(ApiList.Notifications(inPupil), AssignNotifications, AddressableScenesList.InAppNotification);
    static LoadingCommand<RewardCategoryModel> Trophies(int inPupil) => new LoadingCommand<RewardCategoryModel>(ApiList.RewardsByCategories(inPupil), AssignRewardCategories, Rewards).Optional();
    static LoadingCommand<CompetitionsData> Competitions(int inPupil) => new LoadingCommand<CompetitionsData>(ApiList.Competition(inPupil), AssignCompetitions, Contests).Optional();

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
