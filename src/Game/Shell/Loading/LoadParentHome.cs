using Norvel.App;
using Norvel.App.Loading;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Server;

namespace Norvel.Shell.Loading;

/// <summary>The parent, the pupils and their pictures.</summary>
public static class LoadParentHome
{
    const AddressableScenesList Home = AddressableScenesList.ParentHome;

    public sealed class ServerResponseData
    {
        public string message = "";
    }

    static PlayerModels Models => Application.GetPlayerModel()!;

    public static List<ICommand> GetCommands()
    {
        List<ICommand> commands =
        [
            new LoadingCommand<UserModel>(ApiList.GetUser(), (UserModel? parent) => Models.parentUser = parent ?? Models.parentUser, Home),
            new LoadingCommand<IgnoredError>(ApiList.IgnoredLogs(), (List<IgnoredError>? list) => Models.ignoredLogs = list ?? [], Home),
            new LoadingCommand<Country>(ApiList.Country(Models.parentUser?.countryId ?? 0), (Country country) => Models.country = country, Home),
            new LoadingCommand<UserModel>(ApiList.Students(), (List<UserModel>? pupils) =>
            {
                Models.parentChildren = pupils;
                GameHost.Current.Log.Info("//. Assign: Students");
            }, Home),
            new LoadingCommand<IconData>(ApiList.StudentsAvatars(), AssignAvatarIcons, Home, inGeneric: false)
        ];
        // An outage that this device has seen. Nobody waits for the report.
        var key = Models.playerPrefKeys.serverUnavailableKey;
        var settings = GameHost.Current.Settings;
        if (Models.remoteConfig?.reportFailedServer == true && settings.Get(key, "0") != "0")
            commands.Insert(0, new LoadingCommand<ServerResponseData>(ApiList.ServerUnavailableReport(), (ServerResponseData? _) => settings.Delete(key)));
        return commands;
    }

    static void AssignAvatarIcons(IconData inData)
    {
        var icons = Models.avatarIconHolder;
        icons.ClearAll();
        icons.Replace(inData);
        GameHost.Current.Log.Info($"**/Icons count = {inData.icons.Count}");
        icons.LoadMissingSheets(Home, "avatar");
    }
}
