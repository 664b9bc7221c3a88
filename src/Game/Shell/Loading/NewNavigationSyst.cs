using Norvel.App.Loading;

namespace Norvel.Shell.Loading;

/// <summary>
/// The commands for a message that leads directly to one of a pupil's screens. They include what the parent's home loads in other cases.
/// </summary>
public static class NewNavigationSyst
{
    public static List<ICommand> GetCommands() => [.. LoadMainApp.GetCommands(), LoadParentHome.IgnoredLogs()];
}
