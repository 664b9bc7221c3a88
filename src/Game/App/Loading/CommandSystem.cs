namespace Norvel.App.Loading;

/// <summary>
/// The foreground queue of a scene: one command after the other, the next as soon as the answer to the last is here.
/// Its completion handlers run before it is reset, so what they add and start is gone: start the next run a frame later.
/// </summary>
public sealed class CommandSystem : AppSystem
{
    readonly List<ICommand> commandsBuffer = [];
    ICommand? currentCommand;
    bool isStart;
    int nbCommand;
    string bufferName = "";

    public event Action? OnComplete;
    /// <summary>The fraction done and the name of the run.</summary>
    public event Action<float, string>? InProgress;

    public override void Initialize() => Host.OnDelivered += Step;

    public void AddCommand(ICommand command) => commandsBuffer.Add(command);

    /// <param name="considerAsCompleted">Whether a run without commands counts as completed at once.</param>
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
            // A command that fails to begin would never report its end.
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

    /// <summary>The progress counts from what is left when the queue goes on.</summary>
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
