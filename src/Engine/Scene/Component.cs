namespace Norvel.Engine;

/// <summary>A part of a scene object. Override the methods for the events that you need; all of them run on the main thread.</summary>
public abstract class Component : IMortal
{
    bool enabled = true;
    internal bool IsCreated, IsRunning, IsStarted;

    public SceneObject Object { get; internal set; } = null!;
    public GameHost Host => Object.Host;
    public RectTransform Rect => Object.Rect;
    public string Name => Object.Name;
    public bool IsDestroyed { get; internal set; }

    /// <summary>Whether the component itself is enabled. It runs only while its object is active in the tree, too.</summary>
    public bool Enabled
    {
        get => enabled;
        set
        {
            if (enabled == value) return;
            enabled = value;
            if (Object != null) Refresh(Object.ActiveInTree);
        }
    }

    public bool IsActiveAndEnabled => enabled && Object.ActiveInTree && !IsDestroyed;

    protected internal virtual void OnCreated() { }
    protected internal virtual void OnEnabled() { }
    /// <summary>Called once, before the component's first update.</summary>
    protected internal virtual void OnStart() { }
    protected internal virtual void OnUpdate() { }
    /// <summary>Called after all updates, tweens and routines of the frame.</summary>
    protected internal virtual void OnLateUpdate() { }
    protected internal virtual void OnDisabled() { }
    protected internal virtual void OnDestroyed() { }

    public T? Get<T>() where T : class => Object.Get<T>();

    internal void Create()
    {
        if (IsCreated || IsDestroyed) return;
        IsCreated = true;
        Host.Guard(static c => c.OnCreated(), this);
    }

    internal void Refresh(bool inActive)
    {
        var run = enabled && inActive && !IsDestroyed;
        if (!IsCreated || run == IsRunning) return;
        IsRunning = run;
        if (run)
        {
            Host.Life.Enabled(this);
            Host.Guard(static c => c.OnEnabled(), this);
        }
        else
        {
            Host.Life.Disabled(this);
            Host.Guard(static c => c.OnDisabled(), this);
        }
    }

    /// <summary>
    /// Starts a routine, which is stopped when this object becomes inactive. Its first step
    /// runs before this call returns. On a destroyed component no step runs.
    /// </summary>
    public Routine StartRoutine(System.Collections.IEnumerator inSteps) => Host.Routines.Start(this, inSteps);
    public void StopRoutine(Routine? inRoutine) => inRoutine?.Stop();
    public void StopAllRoutines() => Host.Routines.StopAll(this);

    /// <summary>Calls a function after a delay, and again every <paramref name="inRepeat"/> seconds when that is above 0, without drift.</summary>
    public Routine CallLater(string inName, Action inAction, float inDelay, float inRepeat = 0) =>
        Host.Routines.CallLater(this, inName, inAction, inDelay, inRepeat);
    public void CancelCall(string inName) => Host.Routines.Cancel(this, inName);

    public override string ToString() => $"{GetType().Name} ({Object?.Name})";
}
