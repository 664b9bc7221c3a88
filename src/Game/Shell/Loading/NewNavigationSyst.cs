using Norvel.App.Loading;

namespace Norvel.Shell.Loading;

/// <summary>
/// The commands for a push message that leads directly to one of a pupil's screens. They also load the list of ignored errors, which is usually
/// loaded with the parent's home.
/// </summary>
public static class NewNavigationSyst
{
    public static List<ICommand> GetCommands() => [.. LoadMainApp.GetCommands(), LoadParentHome.IgnoredLogs()];
}
