using Norvel.App;
using Norvel.App.Loading;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Server;

namespace Norvel.Shell.Loading;

/// <summary>Everything that the pupil's hub shows. What belongs to other screens comes behind the open hub.</summary>
public static partial class LoadMainApp
{
    const AddressableScenesList Main = AddressableScenesList.MainApp, Avatars = AddressableScenesList.PlayerProfile, Rewards = AddressableScenesList.Achievements;

    public sealed class CompetitionsData
    {
        public List<StudentCompetitionData> previousCompetitions = [];
        public CompetitionModel? currentCompetition, nextCompetition;
        public StudentCompetitionData? currentCompetitionData;
    }

    static PlayerModels Models => Application.GetPlayerModel()!;

    public static List<ICommand> GetCommands()
    {
        Prepare();
        var pupil = Models.currentStudent!;
        var id = pupil.id;
        List<ICommand> commands =
        [
            new LoadingCommand<UserModel>(ApiList.Students(id), AssignStudent, Main),
            new LoadingCommand<SubjectModel>(ApiList.UserSubjects(id), AssignSubjects, Main),
            Pet(id, AssignTumbo),
            new LoadingCommand<AchievementsModel>(ApiList.GetAchievements(id), AssignAchievements, Main),
            new LoadingCommand<CompetitionsData>(ApiList.Competition(id), AssignCompetitions, Main, inGeneric: false),
            LevelIcons(pupil.levelId)
        ];
        AddRest(commands, id);
        return commands;
    }

    internal static void Prepare()
    {
        Models.loadedModules.isAvatarSelectorDataLoaded = false;
        Models.loadedModules.isTumboShopLoaded = false;
        Models.tumboItemsIconsHolder.ClearAll();
    }

    /// <summary>Reports how the pet was left on this device.</summary>
    internal static ICommand Pet(int inPupilId, Action<TumboModel?> inCallback)
    {
        LoadTumboCachedData(Models.playerPrefKeys.tumboKey, out var happiness, out var energy);
        return new LoadingCommand<TumboModel>(ApiList.GetTumbo(inPupilId, happiness, energy), inCallback, Main, inSkipLock: false);
    }

    internal static ICommand LevelIcons(int inLevelId) =>
        new LoadingCommand<IconData>(ApiList.LevelIcons(inLevelId, true, false, -1, null, 0), AssignLevelIcons, Main, inGeneric: false);

    internal static void AddRest(List<ICommand> inCommands, int inPupilId)
    {
        if (Models.avatarIconHolder.Icons.Count == 0)
            inCommands.Add(new LoadingCommand<IconData>(ApiList.StudentsAvatars(), AssignDefaultAvatarIcons, Main, inGeneric: false));
        inCommands.AddRange(
        [
            new LoadingCommand<IconData>(ApiList.AvatarIcons(inPupilId), AssignAvatarIcons, Avatars, inGeneric: false),
            new LoadingCommand<RewardCategoryModel>(ApiList.RewardsByCategories(inPupilId), AssignRewardCategories, Rewards, inGeneric: false),
            new LoadingCommand<NotificationModel>(ApiList.Notifications(inPupilId), AssignNotifications, Main, inGeneric: false),
            new LoadingCommand<IconData>(ApiList.RewardIcons(), AssignRewardIcons, Rewards, inGeneric: false),
            new LoadingCommand<IconData>(ApiList.PrizesIcons(), AssignPrizesIcons, AddressableScenesList.Competition, inGeneric: false)
        ]);
    }

    /// <summary>-1 each when nothing is stored for the pupil.</summary>
    public static void LoadTumboCachedData(string inKey, out float happiness, out float energy)
    {
        happiness = energy = -1;
        if (inKey.Length == 0 || GameHost.Current.Settings.Get(inKey) is not { Length: > 0 } stored) return;
        var pet = Json.Read<TumboModel>(stored);
        (happiness, energy) = (pet.happiness, pet.energy);
    }
}
