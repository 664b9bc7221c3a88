namespace Norvel.App.Loading;

/// <summary>
/// The foreground queue of a scene: its commands run one after the other. When all are done, the handlers of <see cref="OnComplete"/>
/// run. After them the queue is cleared, so commands that they add are lost: start the next run a frame later.
/// </summary>
public sealed class CommandSystem : AppSystem
{
    readonly List<ICommand> commandsBuffer = [];
    ICommand? currentCommand;
    bool isStart;
    int nbCommand;
    string bufferName = "";

    public event Action? OnComplete;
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
        if (commandsBuffer.Count == 0)
        {
            Complete();
            return;
        }
        currentCommand = commandsBuffer[0];
        commandsBuffer.RemoveAt(0);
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
        InProgress = null;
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
