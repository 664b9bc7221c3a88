using Norvel.App;
using Norvel.App.Loading;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Server;

namespace Norvel.Shell.Loading;

/// <summary>Everything that a message needs which leads straight to one of a pupil's screens.</summary>
public static class NewNavigationSyst
{
    const AddressableScenesList Main = AddressableScenesList.MainApp;

    static PlayerModels Models => Application.GetPlayerModel()!;

    public static List<ICommand> GetCommands(int inPupilId)
    {
        LoadMainApp.Prepare();
        List<ICommand> commands =
        [
            new LoadingCommand<UserModel>(ApiList.Students(), (List<UserModel>? pupils) =>
            {
                Models.parentChildren = pupils;
                GameHost.Current.Log.Info("//. Assign: Students");
            }, Main),
            new LoadingCommand<RemoteConfigModel>(ApiList.RemoteConfig(), (RemoteConfigModel? config) => Models.remoteConfig = config, inGeneric: false),
            // After a cold start nobody is chosen yet: the level is known once the pupil's record is here.
            new LoadingCommand<UserModel>(ApiList.Students(inPupilId), (UserModel? pupil) =>
            {
                LoadMainApp.AssignStudent(pupil);
                if (pupil == null) return;
                Models.playerPrefKeys.SetKeys(pupil.id);
                Application.GetSystem<AsyncBackgroundLoader>()?.AddCommand(LoadMainApp.LevelIcons(pupil.levelId));
            }, Main),
            new LoadingCommand<LevelModel>(ApiList.Level(), (List<LevelModel>? levels) => Models.levels = levels ?? [], Main),
            new LoadingCommand<IgnoredError>(ApiList.IgnoredLogs(), (List<IgnoredError>? list) => Models.ignoredLogs = list ?? [], Main),
            new LoadingCommand<SubjectModel>(ApiList.UserSubjects(inPupilId), LoadMainApp.AssignSubjects, Main),
            LoadMainApp.Pet(inPupilId, LoadMainApp.AssignTumbo),
            new LoadingCommand<AchievementsModel>(ApiList.GetAchievements(inPupilId), LoadMainApp.AssignAchievements, Main),
            new LoadingCommand<LoadMainApp.CompetitionsData>(ApiList.Competition(inPupilId), LoadMainApp.AssignCompetitions, Main, inGeneric: false)
        ];
        LoadMainApp.AddRest(commands, inPupilId);
        return commands;
    }
}
