namespace Norvel.App.Loading;

/// <summary>One step of loading. The queues never read its result, only whether it is done.</summary>
public interface ICommand
{
    /// <summary>The screen or group of data that needs the result.</summary>
    AddressableScenesList Target { get; }
    bool IsDone { get; }
    /// <summary>True when the command needs no results of its list's main commands.</summary>
    bool StartsAtOnce => false;
    void Execute();
    /// <summary>Removes the callbacks, so that a late result is ignored.</summary>
    void Dispose();
}

/// <summary>Runs a callback between other commands.</summary>
public sealed class ActionCommand(Action? inCallback, AddressableScenesList inTarget, bool externalDone = false) : ICommand
{
    Action? executionCallback = inCallback;

    public AddressableScenesList Target => inTarget;
    public bool IsDone { get; private set; }

    public void Execute()
    {
        executionCallback?.Invoke();
        if (!externalDone) IsDone = true;
    }

    /// <summary>Ends the command, when its work takes longer than the callback itself.</summary>
    public void MarkAsDone() => IsDone = true;
    public void Dispose() => executionCallback = null;
}
