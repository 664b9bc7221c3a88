/*
 * Keeps ended jobs and sequences for reuse, so that a new one is made only when no idle one fits.
 * Spawn and Despawn reset nothing, so a job comes out with the state in which it was put back.
 */
namespace Norvel.Presentation.Tweens;

/// <summary>Finished jobs by the kind of their target, the longest idle one first.</summary>
sealed class JobPool
{
    readonly Dictionary<Type, Queue<TweenJobBase>> jobs = [];
    readonly Queue<SequenceJob> sequences = new();

    public TweenJobBase Spawn(Type inTargetKind)
    {
        if (jobs.TryGetValue(inTargetKind, out var idle) && idle.TryDequeue(out var job)) return job;
        var made = Create(inTargetKind) ?? throw new NotSupportedException($"unsupported type {inTargetKind.FullName} !!");
        made.Initialize(inTargetKind);
        return made;
    }

    /// <summary>
    /// The kind must be exactly one of these types. A derived type gives null, and Spawn then
    /// throws.
    /// </summary>
    static TweenJobBase? Create(Type inTargetKind) =>
        inTargetKind == typeof(RectTransform) ? new RectTransformJob()
        : inTargetKind == typeof(Graphic) ? new GraphicsJob()
        : inTargetKind == typeof(SceneObject) ? new TransformJob()
        : inTargetKind == typeof(CanvasGroup) ? new CanvasGroupJob()
        : null;

    public void Despawn(TweenJobBase inJob)
    {
        // The key is the kind that Initialize stored, so the job lands in the queue that Spawn
        // searches for that kind.
        if (!jobs.TryGetValue(inJob.currentType, out var idle)) jobs[inJob.currentType] = idle = new();
        // A caller that kept its job may kill it long after it has ended.
        if (!idle.Contains(inJob)) idle.Enqueue(inJob);
    }

    public SequenceJob SpawnSequence() => sequences.TryDequeue(out var idle) ? idle : new SequenceJob();

    public void DespawnSequence(SequenceJob inSequence)
    {
        if (!sequences.Contains(inSequence)) sequences.Enqueue(inSequence);
    }
}
