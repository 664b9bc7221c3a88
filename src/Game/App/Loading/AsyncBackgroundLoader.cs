namespace Norvel.App.Loading;

/// <summary>
/// Fills the records while people move on: the next scene opens when all commands of the main target are done,
/// the others go on behind it. It takes its steps as soon as something arrives.
/// </summary>
public sealed class AsyncBackgroundLoader : AppSystem
{
    List<ICommand> commands = [];
    // Each begins once, also when others were put before it since.
    readonly HashSet<ICommand> started = [];
    ICommand? currentCommand;
    AddressableScenesList mainTarget;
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
        StartNext();
    }

    /// <summary>Starts a list at once, whatever is under way: what nobody waits for, or what doesn't come, holds up no one.</summary>
    public void LoadBeforeOthers(List<ICommand> inCommands, AddressableScenesList inMainTarget, Action? onMainCompletedCallback, Action? onAllCompletedCallback)
    {
        if (!IsBusy())
        {
            LoadCommands(inCommands, inMainTarget, onMainCompletedCallback, onAllCompletedCallback);
            return;
        }
        currentCommand = null;
        commands.InsertRange(0, inCommands);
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

    /// <summary>Goes on until a command is under way.</summary>
    void Step()
    {
        while (!isPaused && commands.Count > 0 && currentCommand is not { IsDone: false })
        {
            if (currentCommand != null) EndCurrent(currentCommand);
            else StartNext();
        }
    }

    /// <summary>The others keep their order behind the main ones.</summary>
    void StartNext()
    {
        var next = currentCommand = mainCommands > 0 ? commands.Find(IsMain)! : commands[0];
        if (!started.Add(next)) return;
        try { next.Execute(); }
        catch (Exception error)
        {
            // A command that fails to begin would never report its end.
            Host.Log.Exception(error);
            EndCurrent(next);
        }
    }

    void EndCurrent(ICommand inDone)
    {
        currentCommand = null;
        commands.Remove(inDone);
        started.Remove(inDone);
        // Whoever hears of the end may start the next list at once.
        var (list, all) = (commands, IsBusy() ? null : OnAllCommandsCompleted);
        if (IsMain(inDone) && --mainCommands == 0)
        {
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

    /// <summary>Stops the list at once. What is still out reaches nobody.</summary>
    public void ClearLoader()
    {
        foreach (var command in started) command.Dispose();
        started.Clear();
        currentCommand = null;
        commands = [];
        mainCommands = totalCommands = totalMainCommands = 0;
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
