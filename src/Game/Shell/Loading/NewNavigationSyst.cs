using Norvel.App.Loading;

namespace Norvel.Shell.Loading;

/// <summary>Everything that a message needs which leads straight to one of a pupil's screens: also what the parent's home loads behind it.</summary>
public static class NewNavigationSyst
{
    public static List<ICommand> GetCommands() => [.. LoadMainApp.GetCommands(), LoadParentHome.IgnoredLogs()];
}
