using Norvel.App;
using Norvel.App.Loading;

namespace Norvel.Shell.Loading;

/// <summary>Everything that a message needs which leads straight to one of a pupil's screens: also what the intro and the parent's home load.</summary>
public static class NewNavigationSyst
{
    const AddressableScenesList Main = AddressableScenesList.MainApp;

    static PlayerModels Models => Application.GetPlayerModel()!;

    public static List<ICommand> GetCommands() => LoadMainApp.GetCommands(
        // Optional: the start has brought these already.
        new LoadingCommand<RemoteConfigModel>(ApiList.RemoteConfig(), static (RemoteConfigModel settings) => Models.remoteConfig = settings, Main).Optional(),
        new LoadingCommand<LevelModel>(ApiList.Level(), static (List<LevelModel> levels) => Models.levels = levels, Main).Optional(),
        new LoadingCommand<IgnoredError>(ApiList.IgnoredLogs(), static (List<IgnoredError> list) => Models.ignoredLogs = list, Main).Optional());
}
