namespace Norvel.App.Loading;

/// <summary>
/// Loads the data of a scene. The commands of the main target run first. When they are done, the scene opens, and the others run
/// in the background. Commands of one target run one after the other, but different targets don't wait for each other: a command
/// that doesn't end delays only its own target.
/// </summary>
public sealed class AsyncBackgroundLoader : AppSystem
{
    List<ICommand> commands = [];
    readonly HashSet<ICommand> started = [];
    AddressableScenesList mainTarget;
    // True while the other commands wait for the main ones: most of them need their results, and would slow them down on a slow connection.
    bool areOthersWaiting;
    AddressableScenesList? awaited;
    bool isPaused;
    int mainCommands, totalCommands, totalMainCommands;

    public event Action? OnMainCommandsCompleted;
    public event Action? OnAllCommandsCompleted;
    public event Action<float>? OnProgress;

    public bool IsBusy() => commands.Count > 0;
    public bool IsBusy(AddressableScenesList inTarget) => commands.Exists(c => c.Target == inTarget);
    public bool IsMainCompleted => mainCommands == 0;
    /// <summary>True while commands are left, but none that the next scene waits for.</summary>
    public bool IsInBackground => IsBusy() && IsMainCompleted;

    /// <summary>Whether the next scene waits for the data of this target. Always true while this loader is idle: another queue then loads them.</summary>
    public bool IsAwaited(AddressableScenesList inTarget) => !IsBusy() || !IsMainCompleted && inTarget == mainTarget;

    bool IsMain(ICommand inCommand) => inCommand.Target == mainTarget;

    public override void Initialize() => Host.OnDelivered += Step;

    /// <summary>Starts a list of commands. If another list is running, it must be cleared first.</summary>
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
        if (Next() is { } first) Start(first);
    }

    /// <summary>
    /// Starts a list of commands at once, and cancels earlier commands of the same target. Others wait until the new main commands are done, unless
    /// they are running already. The callbacks of their list are dropped.
    /// </summary>
    public void LoadBeforeOthers(List<ICommand> inCommands, AddressableScenesList inMainTarget, Action? onMainCompletedCallback, Action? onAllCompletedCallback)
    {
        Drop(inMainTarget);
        commands.AddRange(inCommands);
        OnProgress = null;
        Begin(inMainTarget, onMainCompletedCallback, onAllCompletedCallback);
    }

    void Begin(AddressableScenesList inMainTarget, Action? onMainCompletedCallback, Action? onAllCompletedCallback)
    {
        OnMainCommandsCompleted = onMainCompletedCallback;
        OnAllCommandsCompleted = onAllCompletedCallback;
        // The question for which loading was paused may have disappeared with its screen.
        isPaused = false;
        mainTarget = inMainTarget;
        awaited = null;
        mainCommands = totalMainCommands = commands.Count(IsMain);
        totalCommands = commands.Count;
        areOthersWaiting = mainCommands > 0;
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

    /// <summary>Removes the commands that are done, and starts the next ones.</summary>
    void Step()
    {
        while (!isPaused && commands.Count > 0 && Next() is { } next)
        {
            if (started.Contains(next)) End(next);
            else Start(next);
        }
    }

    /// <summary>Returns the first command that can be started or is done. Of each target, only the first command in the list counts.</summary>
    ICommand? Next() => commands.DistinctBy(static command => command.Target).FirstOrDefault(command => started.Contains(command) ? command.IsDone : CanStart(command));

    bool CanStart(ICommand inCommand) => inCommand.StartsAtOnce || inCommand.Target == awaited
        || (areOthersWaiting ? IsMain(inCommand) : awaited is not { } group || !IsBusy(group));

    /// <summary>Lets the commands of this target start before all others, because the pupil now waits for their screen. Null ends this.</summary>
    public void LoadFirst(AddressableScenesList? inTarget) => awaited = inTarget;

    void Start(ICommand inNext)
    {
        started.Add(inNext);
        try { inNext.Execute(); }
        catch (Exception error)
        {
            // A command that throws at its start would never be done, so it ends here.
            Host.Log.Exception(error);
            End(inNext);
        }
    }

    void End(ICommand inDone)
    {
        Remove(inDone);
        // A completion callback may start the next list at once, so the current one is remembered here.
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

    /// <summary>Cancels all commands of this target: their callbacks no longer run.</summary>
    public void Drop(AddressableScenesList inTarget)
    {
        foreach (var command in commands.FindAll(command => command.Target == inTarget))
        {
            command.Dispose();
            Remove(command);
        }
    }

    /// <summary>Cancels the commands that the next scene waits for. The others continue.</summary>
    public void StopMain()
    {
        Drop(mainTarget);
        mainCommands = totalMainCommands = 0;
        areOthersWaiting = false;
        ResetEvents();
    }

    /// <summary>Cancels all commands: their callbacks no longer run.</summary>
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
