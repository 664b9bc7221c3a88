using Norvel.Accounts;
using Norvel.App;
using Norvel.App.Loading;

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

    /// <summary>The home can be shown without loading anything.</summary>
    public static bool IsLoaded => Models is { parentUser: not null, parentChildren: not null } && Models.avatarIconHolder.Icons.Count > 0;

    /// <param name="inMore">What else is wanted before the home opens.</param>
    public static List<ICommand> GetCommands(params IEnumerable<ICommand> inMore)
    {
        var home = new ParallelCommands(Home,
        [
            // Optional: the sign-in has brought the record already.
            new LoadingCommand<UserModel>(ApiList.GetUser(), static (UserModel parent) => Models.parentUser = parent, Home).Optional(),
            new LoadingCommand<IgnoredError>(ApiList.IgnoredLogs(), static (List<IgnoredError> list) => Models.ignoredLogs = list, Home).Optional(),
            // Only "My account" lists its regions.
            new LoadingCommand<Country>(ApiList.Country(Models.parentUser?.countryId ?? 0), static (Country country) => Models.country = country, Home).OrLater(),
            Children(Home).Optional(),
            new LoadingCommand<IconData>(ApiList.StudentsAvatars(), AssignAvatarIcons, Home),
            .. inMore
        ]);
        // Reports an outage of the back-end that this device has seen. Nobody waits for that.
        var key = Models.playerPrefKeys.serverUnavailableKey;
        var settings = GameHost.Current.Settings;
        return Models.remoteConfig?.reportFailedServer == true && settings.Get(key, "0") != "0"
            ? [home, new LoadingCommand<ServerResponseData>(ApiList.ServerUnavailableReport(), (ServerResponseData _) => settings.Delete(key)).Optional()]
            : [home];
    }

    internal static LoadingCommand<UserModel> Children(AddressableScenesList inTarget) => new(ApiList.Students(), static (List<UserModel> pupils) =>
    {
        Models.parentChildren = pupils;
        Models.EraseGone(pupils);
        GameHost.Current.Log.Info("//. Assign: Students");
    }, inTarget);

    static void AssignAvatarIcons(IconData inData)
    {
        var icons = Models.avatarIconHolder;
        icons.ClearAll();
        icons.Replace(inData);
        GameHost.Current.Log.Info($"**/Icons count = {inData.icons.Count}");
        icons.LoadMissingSheets(Home, "avatar");
    }
}
