namespace Norvel.App.Loading;

/// <summary>One piece of loading work. The queues never look at its result, only at whether it is over.</summary>
public interface ICommand
{
    /// <summary>The screen or group that needs the result.</summary>
    AddressableScenesList Target { get; }
    bool IsDone { get; }
    /// <summary>Needs nothing of what the main commands of its list bring.</summary>
    bool StartsAtOnce => false;
    void Execute();
    /// <summary>Drops the callbacks: a late result reaches nobody.</summary>
    void Dispose();
}

/// <summary>A step of glue code between other commands.</summary>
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

    /// <summary>For work that ends later than its start.</summary>
    public void MarkAsDone() => IsDone = true;
    public void Dispose() => executionCallback = null;
}
