using Norvel.Accounts;
using Norvel.App;
using Norvel.App.Loading;

namespace Norvel.Shell.Loading;

/// <summary>The pupils and their pictures. The sign-in has brought the parent's record.</summary>
public static class LoadParentHome
{
    /// <summary>The home opens without the pupils' pictures when they don't come.</summary>
    internal const AddressableScenesList FaceGroup = AddressableScenesList.PlayerProfile;
    const AddressableScenesList Home = AddressableScenesList.ParentHome;

    public sealed class ServerResponseData
    {
        public string message = "";
    }

    static PlayerModels Models => Application.GetPlayerModel()!;

    /// <summary>The home can be shown without loading anything.</summary>
    public static bool IsLoaded => Models is { parentUser: not null, parentChildren: not null };

    public static bool HasFaces => Models.avatarIconHolder is var icons && icons.Icons.Exists(static icon => icon.sprite.IsAlive()) && !icons.MissingSheets.Any();

    /// <summary>The pictures that children choose from.</summary>
    public static ICommand Faces => new LoadingCommand<IconData>(ApiList.StudentsAvatars(), AssignAvatarIcons, FaceGroup).AtOnce();

    /// <param name="inMore">What else is wanted before the home opens.</param>
    public static List<ICommand> GetCommands(params IEnumerable<ICommand> inMore)
    {
        var home = new ParallelCommands(Home,
        [
            Children(Home).Optional(),
            .. inMore
        ]);
        // Behind the open home. Only "My account" lists the regions of the country.
        List<ICommand> later = [IgnoredLogs(), new LoadingCommand<Country>(ApiList.Country(Models.parentUser?.countryId ?? 0), static (Country country) => Models.country = country)];
        // Reports an outage of the back-end that this device has seen.
        var key = Models.playerPrefKeys.serverUnavailableKey;
        var settings = GameHost.Current.Settings;
        if (Models.remoteConfig?.reportFailedServer == true && settings.Get(key, "0") != "0")
            later.Add(new LoadingCommand<ServerResponseData>(ApiList.ServerUnavailableReport(), (ServerResponseData _) => settings.Delete(key)).Optional());
        return [home, Faces, new ParallelCommands(default, later)];
    }

    /// <summary>Nothing is missing without them.</summary>
    internal static ICommand IgnoredLogs() => new LoadingCommand<IgnoredError>(ApiList.IgnoredLogs(), static (List<IgnoredError> list) => Models.ignoredLogs = list).Optional();

    internal static LoadingCommand<UserModel> Children(AddressableScenesList inTarget) => new(ApiList.Students(), static (List<UserModel> pupils) =>
    {
        Models.parentChildren = pupils;
        Models.EraseGone(pupils);
        GameHost.Current.Log.Info("//. Assign: Students");
    }, inTarget);

    static void AssignAvatarIcons(IconData inData)
    {
        var icons = Models.avatarIconHolder;
        // The home may be open by now, and show some of them.
        icons.Exchange(inData.atlases, inData.icons);
        GameHost.Current.Log.Info($"**/Icons count = {inData.icons.Count}");
        icons.LoadMissingSheets(FaceGroup, "avatar");
    }
}
