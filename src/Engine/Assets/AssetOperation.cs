namespace Norvel.Engine;

public enum AssetStatus { Running, Succeeded, Failed }

/// <summary>An operation of the asset catalogue. Its completion handlers run on the main thread, never within the call that started it.</summary>
public abstract class AssetOperation
{
    internal Func<bool>? IsReady;
    internal Action? Finish;
    internal bool IsDelivered;

    public string Key { get; internal init; } = "";
    public AssetStatus Status { get; internal set; }
    public string Error { get; internal set; } = "";
    /// <summary>The progress, from 0 to 1.</summary>
    public float Fraction { get; set; }
    public bool IsDone => Status != AssetStatus.Running;

    internal abstract void RaiseCompleted(GameHost inHost);
}

public sealed class AssetOperation<T> : AssetOperation where T : class
{
    Action<AssetOperation<T>>? completed;

    public T? Result { get; internal set; }

    /// <summary>A handler that is added after the completion is called at once.</summary>
    public event Action<AssetOperation<T>> OnCompleted
    {
        add
        {
            if (IsDelivered) value(this);
            else completed += value;
        }
        remove => completed -= value;
    }

    internal void Succeed(T inResult)
    {
        Result = inResult;
        Fraction = 1;
        Status = AssetStatus.Succeeded;
    }

    internal void Fail(string inError)
    {
        Error = inError;
        Status = AssetStatus.Failed;
    }

    internal override void RaiseCompleted(GameHost inHost)
    {
        IsDelivered = true;
        if (completed == null) return;
        foreach (Action<AssetOperation<T>> listener in completed.GetInvocationList().Cast<Action<AssetOperation<T>>>())
            inHost.Guard(listener, this);
        completed = null;
    }
}

/// <summary>The loading of a scene. If its activation is held, the loaded scene waits until <see cref="Activate"/> is called.</summary>
public sealed class SceneLoad
{
    internal Action? Activation;
    internal SceneLoad(AssetOperation<Scene> inOperation) => Operation = inOperation;

    public AssetOperation<Scene> Operation { get; }
    /// <summary>True once everything is loaded and only the change of scenes is left.</summary>
    public bool IsReady { get; internal set; }
    public event Action<SceneLoad>? OnReady;

    public void Activate()
    {
        var activation = Activation;
        Activation = null;
        activation?.Invoke();
    }

    internal void RaiseReady() => OnReady?.Invoke(this);
}
