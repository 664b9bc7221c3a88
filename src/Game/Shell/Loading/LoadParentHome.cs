using Norvel.App;
using Norvel.App.Loading;
using Norvel.Pupil;

namespace Norvel.Shell.Loading;

/// <summary>Loads the family's children and their pictures. The sign-in has already loaded the parent's record.</summary>
public static class LoadParentHome
{
    /// <summary>The group of the children's pictures. If they can't be loaded, the home opens without them.</summary>
    internal const AddressableScenesList FaceGroup = AddressableScenesList.PlayerProfile;
    const AddressableScenesList Home = AddressableScenesList.ParentHome;

    public sealed class ServerResponseData
    {
        public string message = "";
    }

    static PlayerModels Models => Application.GetPlayerModel()!;

    /// <summary>True when the home can be shown without loading anything.</summary>
    public static bool IsLoaded => Models is { parentUser: not null, parentChildren: not null };

    public static bool HasFaces => Models.avatarIconHolder is var icons && icons.Icons.Exists(static icon => icon.sprite.IsAlive()) && !icons.MissingSheets.Any();

    /// <summary>The command that loads the pictures from which children choose.</summary>
    public static ICommand Faces => new LoadingCommand<IconData>(ApiList.StudentsAvatars(), AssignAvatarIcons, FaceGroup).AtOnce();

    public static List<ICommand> GetCommands()
    {
        // These run while the home is already open. Only the account form needs the country with its regions.
        List<ICommand> later = [IgnoredLogs(), new LoadingCommand<Country>(ApiList.Country(Models.parentUser?.countryId ?? 0), static (Country country) => Models.country = country)];
        // Reports an earlier outage of the back-end that this device has noticed.
        var key = Models.playerPrefKeys.serverUnavailableKey;
        var settings = GameHost.Current.Settings;
        if (Models.remoteConfig?.reportFailedServer == true && settings.Get(key, "0") != "0")
            later.Add(new LoadingCommand<ServerResponseData>(ApiList.ServerUnavailableReport(), (ServerResponseData _) => settings.Delete(key)).Optional());
        // Only the pictures need the catalogue, so the home can open before it arrives.
        return [Children(Home).Optional(), Faces, new CatalogueCommand(FaceGroup), new ParallelCommands(default, later)];
    }

    /// <summary>Loads the errors that aren't reported to the back-end. No screen needs them.</summary>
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
        // The home may be open by now and show some of these pictures.
        icons.Exchange(inData.atlases, inData.icons);
        GameHost.Current.Log.Info($"**/Icons count = {inData.icons.Count}");
        // The faces of the family's own children come first. The sheets can be loaded only after the catalogue, for which this command waits.
        SceneBehaviour.Need<AsyncBackgroundLoader>().AddCommand(new ActionCommand(() =>
            icons.LoadSheetsOf(Models.parentChildren?.Select(static pupil => pupil.avatarId) ?? [], FaceGroup, "face", () => icons.LoadMissingSheets(FaceGroup, "avatar")), FaceGroup));
    }
}
