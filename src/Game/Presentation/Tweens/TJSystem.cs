using System.Numerics;

namespace Norvel.Presentation.Tweens;

/// <summary>When the jobs move on.</summary>
public enum UpdateMethod { EachFrame = 0, FixedStep = 1, AfterFrame = 2 }

/// <summary>Moves all jobs and sequences on, once a frame, and keeps finished ones for the next animation. It comes with the first job and stays.</summary>
public sealed class TJSystem : TJBehaviour
{
    const float FixedStepSeconds = 0.02f;

    sealed class Slot { public TJSystem? Driver; }

    readonly JobPool pool = new();
    // In the order of making: where two jobs change the same property, the later one wins.
    readonly List<TweenJobBase> jobsInProgress = [], ticking = [];
    readonly List<SequenceJob> sequencesInProgress = [];
    float untilFixedStep;

    /// <summary>The library's own lines; they also need the program's debug switch.</summary>
    public bool allowDebugging;
    public UpdateMethod method = UpdateMethod.EachFrame;

    public static TJSystem Instance
    {
        get
        {
            var host = GameHost.Current;
            var slot = host.Service<Slot>();
            return slot.Driver.OrNull() ?? (slot.Driver = host.Build(null, static b => b.Add<TJSystem>("[ TJS ]")));
        }
    }

    protected override void OnCreated()
    {
        if (Host.Service<Slot>().Driver.IsAlive())
        {
            Object.Destroy();
            return;
        }
        Object.SurviveSceneChanges();
        Host.OnAnimate += Animate;
    }

    protected override void OnDestroyed()
    {
        Host.OnAnimate -= Animate;
        base.OnDestroyed();
    }

    public override void ReleaseReferences() { }

    void Animate(float inSeconds)
    {
        if (method == UpdateMethod.EachFrame) Advance(inSeconds, Host.Clock.Frame);
        if (method != UpdateMethod.FixedStep) return;
        for (untilFixedStep += inSeconds; untilFixedStep >= FixedStepSeconds; untilFixedStep -= FixedStepSeconds) Advance(FixedStepSeconds, Host.Clock.Frame);
    }

    protected override void OnLateUpdate()
    {
        if (method == UpdateMethod.AfterFrame) Advance(Host.Clock.Delta, Host.Clock.Frame);
    }

    public static void Tick(float inDeltaTime) => Instance.Advance(inDeltaTime, -1);

    /// <param name="inFrame">What was played in this frame waits for the next one: the time that is told now had passed before.</param>
    void Advance(float inSeconds, long inFrame)
    {
        ticking.Clear();
        ticking.AddRange(jobsInProgress);
        foreach (var job in ticking)
            if (!job.isBelongsToSequence && job.PlayedInFrame != inFrame) job.Tick(inSeconds);
        if (sequencesInProgress.Count == 0) return;
        foreach (var sequence in sequencesInProgress.ToArray())
            if (sequence.PlayedInFrame != inFrame) sequence.Tick(inSeconds);
    }

    /// <summary>A configured job that stands still. The entry points call this; T names the kind of target.</summary>
    public static ITweenJob Tween<T>(object? inTarget, JObType inJob, Vector4 inValue, float inDuration)
    {
        var driver = Instance;
        var job = driver.pool.Spawn(typeof(T));
        driver.jobsInProgress.Add(job);
        job.Reset();
        return job.TweenTo(inTarget, inJob, inValue, inDuration);
    }

    public static ITweenSequence Sequence(SequenceType inType)
    {
        var driver = Instance;
        var sequence = driver.pool.SpawnSequence();
        sequence.Initialize(inType);
        driver.sequencesInProgress.Add(sequence);
        return sequence;
    }

    internal static void JobComplete(TweenJobBase inJob)
    {
        if (inJob.isBelongsToSequence) return;
        Instance.jobsInProgress.Remove(inJob);
        Instance.pool.Despawn(inJob);
    }

    internal static void SequenceComplete(SequenceJob inSequence)
    {
        foreach (var job in inSequence.GetJobs())
        {
            job.isBelongsToSequence = false;
            JobComplete((TweenJobBase)job);
        }
        Instance.sequencesInProgress.Remove(inSequence);
        Instance.pool.DespawnSequence(inSequence);
    }

    /// <summary>Ends every animation of this object and of those below it, where they are and without callbacks: for pieces that go back to their pool.</summary>
    public static void KillTree(SceneObject inTop)
    {
        foreach (var job in Instance.jobsInProgress.ToArray())
            if (job.TargetObject?.IsWithin(inTop) == true) job.Drop();
    }

    public static bool IsRunning(object inTarget, JObType inJob) =>
        Instance.jobsInProgress.Exists(job => job.isPlaying && job.CurrentJobType == inJob && ReferenceEquals(job.Target, inTarget));

    /// <summary>Takes the running animations of one property to their end, callbacks included, so that another can start from there.</summary>
    public static void Finish(object inTarget, JObType inJob)
    {
        foreach (var job in Instance.jobsInProgress.ToArray())
            if (job.isPlaying && job.CurrentJobType == inJob && ReferenceEquals(job.Target, inTarget)) job.Finish();
    }

    public static void Log(string inMessage) => Write("green", inMessage, GameHost.Current.Log.Info);
    public static void LogWarning(string inMessage) => Write("yellow", inMessage, GameHost.Current.Log.Warning);
    public static void LogError(string inMessage) => Write("red", inMessage, GameHost.Current.Log.Error);

    static void Write(string inColor, string inMessage, Action<string> inLog)
    {
        if (Instance.allowDebugging && DebugLines.IsOn) inLog($"<color={inColor}>TJS></color> {inMessage}");
    }
}
