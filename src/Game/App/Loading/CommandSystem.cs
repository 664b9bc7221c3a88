namespace Norvel.App.Loading;

/// <summary>
/// The foreground queue of a scene: its commands run one after the other. When all are done, the handlers of <see cref="OnComplete"/>
/// run. After them the queue is cleared, so commands that they add are lost: start the next run a frame later.
/// </summary>
public sealed class CommandSystem : AppSystem
{
    List<ICommand> commandsBuffer = [];
    ICommand? currentCommand;
    bool isStart;
    int nbCommand;
    /// <summary>The number of commands that still have to start before <see cref="OnCompleteForced"/>; null when no target was put first.</summary>
    int? forcedLeft;
    string bufferName = "";

    public event Action? OnComplete;
    /// <summary>Raised when the commands that <see cref="ReorderCommands"/> has put first are done.</summary>
    public event Action? OnCompleteForced;
    /// <summary>Raised with the completed fraction and the name of the run.</summary>
    public event Action<float, string>? InProgress;

    public override void Initialize() => Host.OnDelivered += Step;

    public void AddCommand(ICommand command) => commandsBuffer.Add(command);

    /// <param name="considerAsCompleted">Whether a run without commands completes at once.</param>
    public void StartInvoker(string inName, bool considerAsCompleted)
    {
        Host.Log.Info("//. Start Invoker");
        StartSystem();
        bufferName = inName;
        nbCommand = commandsBuffer.Count;
        isStart = nbCommand > 0;
        if (!isStart && considerAsCompleted) OnComplete?.Invoke();
    }

    void Step()
    {
        if (!IsRun || !isStart) return;
        if (currentCommand is { IsDone: false })
        {
            InProgress?.Invoke((nbCommand - commandsBuffer.Count) / (float)nbCommand, bufferName);
            return;
        }
        currentCommand?.Dispose();
        if (forcedLeft == 0)
        {
            CompleteForced();
            return;
        }
        if (commandsBuffer.Count == 0)
        {
            Complete();
            return;
        }
        currentCommand = commandsBuffer[0];
        commandsBuffer.RemoveAt(0);
        forcedLeft--;
        try { currentCommand.Execute(); }
        catch (Exception error)
        {
            // A command that throws at its start would never be done, so it ends here.
            Host.Log.Exception(error);
            currentCommand.Dispose();
            currentCommand = null;
        }
    }

    void Complete()
    {
        PauseSystem();
        currentCommand = null;
        InProgress?.Invoke(1, bufferName);
        Host.Log.Info("//. Invoker Completed");
        try { OnComplete?.Invoke(); }
        finally { ResetInvoker(); }
    }

    /// <summary>
    /// Runs the commands of one target before all others. When they are done, <see cref="OnCompleteForced"/> is raised, also if the target has
    /// no commands. The others wait for <see cref="CompleteBackGroundTasks"/>.
    /// </summary>
    public void ReorderCommands(AddressableScenesList inCommand)
    {
        commandsBuffer = [.. commandsBuffer.OrderBy(command => command.Target != inCommand)];
        forcedLeft = commandsBuffer.Count(command => command.Target == inCommand);
        nbCommand = Math.Max(nbCommand, commandsBuffer.Count);
        isStart = true;
        StartSystem();
    }

    void CompleteForced()
    {
        // If no other command waits, the run ends in the next step.
        if (commandsBuffer.Count > 0) PauseSystem();
        currentCommand = null;
        forcedLeft = null;
        Host.Log.Info("//. Invoker Forced Completed");
        OnCompleteForced?.Invoke();
    }

    /// <summary>Runs the commands that wait since <see cref="ReorderCommands"/>.</summary>
    public void CompleteBackGroundTasks()
    {
        if (commandsBuffer.Count > 0) StartInvoker("Main BackGround Loading", considerAsCompleted: false);
    }

    /// <summary>When the queue continues, its progress is counted from the commands that are left.</summary>
    public override void PauseSystem()
    {
        base.PauseSystem();
        nbCommand = commandsBuffer.Count;
        isStart = nbCommand > 0;
    }

    public void ResetInvoker()
    {
        PauseSystem();
        currentCommand?.Dispose();
        currentCommand = null;
        ClearInvoker();
    }

    public void ClearInvoker()
    {
        OnComplete = null;
        OnCompleteForced = null;
        InProgress = null;
        forcedLeft = null;
        commandsBuffer.Clear();
        isStart = false;
    }

    public override void ReleaseReferences()
    {
        Host.OnDelivered -= Step;
        commandsBuffer.Clear();
        currentCommand = null;
    }
}
