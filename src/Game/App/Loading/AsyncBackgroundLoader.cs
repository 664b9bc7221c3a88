namespace Norvel.App.Loading;

/// <summary>
/// Fills the records while people move on: the next scene opens when all commands of the main target are done, the others go on
/// behind it. There each target has a line of its own: a command that doesn't come holds up only what follows it for the same
/// target. It takes its steps as soon as something arrives.
/// </summary>
public sealed class AsyncBackgroundLoader : AppSystem
{
    List<ICommand> commands = [];
    readonly HashSet<ICommand> started = [];
    AddressableScenesList mainTarget;
    // Most others need what the main commands of their list bring.
    bool areOthersWaiting;
    bool isPaused;
    int mainCommands, totalCommands, totalMainCommands;

    public event Action? OnMainCommandsCompleted;
    public event Action? OnAllCommandsCompleted;
    public event Action<float>? OnProgress;

    public bool IsBusy() => commands.Count > 0;
    public bool IsBusy(AddressableScenesList inTarget) => commands.Exists(c => c.Target == inTarget);
    public bool IsMainCompleted => mainCommands == 0;
    /// <summary>Nobody waits for what is left.</summary>
    public bool IsInBackground => IsBusy() && IsMainCompleted;

    /// <summary>Whether the next scene waits for what is loaded for this target. What another queue loads is always waited for.</summary>
    public bool IsAwaited(AddressableScenesList inTarget) => !IsBusy() || !IsMainCompleted && inTarget == mainTarget;

    bool IsMain(ICommand inCommand) => inCommand.Target == mainTarget;

    public override void Initialize() => Host.OnDelivered += Step;

    /// <summary>Starts a list. One that is running must be cleared before.</summary>
    public void LoadCommands(List<ICommand> inCommands, AddressableScenesList inMainTarget, Action? onMainCompletedCallback, Action? onAllCompletedCallback)
    {
        if (inCommands.Count == 0)
        {
            Host.Log.Error("AsyncBgLoader. Need At Least 1 Command To Start Invoker");
            return;
        }
        if (IsBusy())
        {
            Host.Log.Warning("<color=#eb1426>AsyncBgLoader. Starting a New Invoker while another is running is Not Advised, break</color>");
            return;
        }
        commands = inCommands;
        Begin(inMainTarget, onMainCompletedCallback, onAllCompletedCallback);
        areOthersWaiting = mainCommands > 0;
        if (Next() is { } first) Start(first);
    }

    /// <summary>Starts a list at once, whatever is under way. It takes the place of an older one for the same target.</summary>
    public void LoadBeforeOthers(List<ICommand> inCommands, AddressableScenesList inMainTarget, Action? onMainCompletedCallback, Action? onAllCompletedCallback)
    {
        Drop(inMainTarget);
        commands.AddRange(inCommands);
        areOthersWaiting = false;
        OnProgress = null;
        Begin(inMainTarget, onMainCompletedCallback, onAllCompletedCallback);
    }

    void Begin(AddressableScenesList inMainTarget, Action? onMainCompletedCallback, Action? onAllCompletedCallback)
    {
        OnMainCommandsCompleted = onMainCompletedCallback;
        OnAllCommandsCompleted = onAllCompletedCallback;
        mainTarget = inMainTarget;
        mainCommands = totalMainCommands = commands.Count(IsMain);
        totalCommands = commands.Count;
    }

    public void AddCommand(ICommand extraCommand) => AddCommands([extraCommand]);

    public void AddCommands(IReadOnlyList<ICommand> extraCommands)
    {
        if (extraCommands.Count == 0)
        {
            Host.Log.Error("Need to Add at Least 1 Command");
            return;
        }
        commands.AddRange(extraCommands);
        var main = extraCommands.Count(IsMain);
        totalCommands += extraCommands.Count;
        mainCommands += main;
        totalMainCommands += main;
    }

    public void PauseLoading() => isPaused = true;
    public void ResumeLoading() => isPaused = false;

    /// <summary>Goes on until every line has a command under way.</summary>
    void Step()
    {
        while (!isPaused && commands.Count > 0 && Next() is { } next)
        {
            if (started.Contains(next)) End(next);
            else Start(next);
        }
    }

    /// <summary>The first one of a target that hasn't begun, or is done.</summary>
    ICommand? Next() => commands.DistinctBy(static command => command.Target)
        .FirstOrDefault(command => (!areOthersWaiting || IsMain(command) || command.StartsAtOnce) && (!started.Contains(command) || command.IsDone));

    void Start(ICommand inNext)
    {
        started.Add(inNext);
        try { inNext.Execute(); }
        catch (Exception error)
        {
            // A command that fails to begin would never report its end.
            Host.Log.Exception(error);
            End(inNext);
        }
    }

    void End(ICommand inDone)
    {
        Remove(inDone);
        // Whoever hears of the end may start the next list at once.
        var (list, all) = (commands, IsBusy() ? null : OnAllCommandsCompleted);
        if (IsMain(inDone) && --mainCommands == 0)
        {
            areOthersWaiting = false;
            var done = OnMainCommandsCompleted;
            OnMainCommandsCompleted = null;
            if (done != null) Host.Guard(done);
        }
        if (commands == list)
        {
            var others = totalCommands - totalMainCommands;
            OnProgress?.Invoke(mainCommands > 0 ? (totalMainCommands - mainCommands) / (float)totalMainCommands
                : others > 0 ? (others - commands.Count) / (float)others : 1);
            if (!IsBusy()) ResetEvents();
        }
        if (all != null) Host.Guard(all);
    }

    void Remove(ICommand inCommand)
    {
        commands.Remove(inCommand);
        started.Remove(inCommand);
    }

    /// <summary>Nobody wants any more what is loaded for this target. What is still out reaches nobody.</summary>
    public void Drop(AddressableScenesList inTarget)
    {
        foreach (var command in commands.FindAll(command => command.Target == inTarget))
        {
            command.Dispose();
            Remove(command);
        }
    }

    /// <summary>Stops what the next scene waits for. The rest goes on.</summary>
    public void StopMain()
    {
        Drop(mainTarget);
        mainCommands = totalMainCommands = 0;
        areOthersWaiting = false;
        ResetEvents();
    }

    /// <summary>Stops everything at once. What is still out reaches nobody.</summary>
    public void ClearLoader()
    {
        foreach (var command in started) command.Dispose();
        started.Clear();
        commands = [];
        mainCommands = totalCommands = totalMainCommands = 0;
        areOthersWaiting = false;
        ResetEvents();
    }

    public void ResetEvents()
    {
        OnMainCommandsCompleted = null;
        OnAllCommandsCompleted = null;
        OnProgress = null;
    }

    public override void ReleaseReferences()
    {
        Host.OnDelivered -= Step;
        ClearLoader();
    }
}
