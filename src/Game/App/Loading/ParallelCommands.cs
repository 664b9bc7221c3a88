namespace Norvel.App.Loading;

/// <summary>Commands that don't need each other's results. They start together, and this command is done when all of them are.</summary>
public sealed class ParallelCommands(AddressableScenesList inTarget, params IEnumerable<ICommand> inCommands) : ICommand
{
    readonly List<ICommand> commands = [.. inCommands];

    public AddressableScenesList Target => inTarget;
    public bool IsDone => commands.TrueForAll(static command => command.IsDone);

    public void Execute()
    {
        foreach (var command in commands.ToArray())
        {
            try { command.Execute(); }
            catch (Exception error)
            {
                // A command that throws at its start would never be done, so it is removed.
                GameHost.Current.Log.Exception(error);
                commands.Remove(command);
            }
        }
    }

    public void Dispose()
    {
        foreach (var command in commands) command.Dispose();
    }
}
