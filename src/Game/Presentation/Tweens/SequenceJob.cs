namespace Norvel.Presentation.Tweens;

sealed class SequenceJob : ITweenSequence
{
    Action? onPlay, onKill, onComplete, onPause;
    Action<SequenceTrackingData>? onUpdate;
    List<ITweenJob> jobs = [];
    SequenceType type;
    ITweenJob? currentJob;
    EaseType? selectedEase;
    int jobIndex, loopCounter;
    float duration, currentTime, maxJobDuration, totalJobDuration;
    uint? loops;
    bool isRewind, playBackward;

    public float normalizedTime { get; set; }
    public bool isPlaying { get; set; }
    internal long PlayedInFrame { get; private set; }

    float Total => duration > 0 ? duration : type == SequenceType.Iteration ? totalJobDuration : maxJobDuration;

    public void Initialize(SequenceType inType)
    {
        type = inType;
        // A new list: the callers of the last use may still hold the old one.
        jobs = [];
        onPlay = onKill = onComplete = onPause = null;
        onUpdate = null;
        currentJob = null;
        selectedEase = null;
        jobIndex = -1;
        loopCounter = 0;
        duration = currentTime = maxJobDuration = totalJobDuration = normalizedTime = 0;
        loops = null;
        isRewind = playBackward = isPlaying = false;
    }

    public IReadOnlyList<ITweenJob> GetJobs() => jobs;

    public ITweenSequence Append(ITweenJob inJob)
    {
        if (type == SequenceType.Iteration) inJob.OnComplete(PlayNextJob);
        inJob.isBelongsToSequence = true;
        totalJobDuration += inJob.jobDuration;
        maxJobDuration = MathF.Max(maxJobDuration, inJob.jobDuration);
        jobs.Add(inJob);
        if (selectedEase is { } ease) inJob.SetEase(ease);
        return this;
    }

    public void Play()
    {
        isPlaying = true;
        PlayedInFrame = GameHost.Current.Clock.Frame;
        if (type == SequenceType.Parallel)
            foreach (var job in jobs) job.Play();
        else if (currentJob != null) currentJob.Play();
        else PlayNextJob();
        TweenJobBase.Raise(onPlay);
    }

    void PlayNextJob()
    {
        jobIndex += playBackward ? -1 : 1;
        if (jobIndex < 0 || jobIndex >= jobs.Count)
        {
            EndRun();
            return;
        }
        currentJob = jobs[jobIndex];
        if (playBackward) currentJob.SetupRewind();
        currentJob.Play();
    }

    public void Tick(float inDeltaTime)
    {
        if (!isPlaying) return;
        // The last callbacks may give this sequence to someone else.
        var (listeners, running, all) = (onUpdate, currentJob, jobs);
        if (type == SequenceType.Parallel)
            foreach (var job in jobs) job.Tick(inDeltaTime);
        else if (currentJob is TweenJobBase { IsTargetGone: true })
        {
            // What followed would wait for ever.
            isPlaying = false;
            TJSystem.SequenceComplete(this);
            return;
        }
        else currentJob?.Tick(inDeltaTime);
        if (all != jobs) return;

        var total = Total;
        currentTime = MathF.Min(currentTime + inDeltaTime, total);
        var progress = normalizedTime = total > 0 ? currentTime / total : 1;
        var data = new SequenceTrackingData(progress, total - currentTime, running, all);
        if (progress >= 1 && type == SequenceType.Parallel && isPlaying) EndRun();
        if (listeners == null) return;
        foreach (var call in Delegate.EnumerateInvocationList(listeners)) GameHost.Current.Guard(call, data);
    }

    /// <summary>All jobs have run once in one direction: back, again, or done.</summary>
    void EndRun()
    {
        if (isRewind && !playBackward)
        {
            playBackward = true;
            currentTime = 0;
            jobIndex = jobs.Count;
            if (type == SequenceType.Iteration) PlayNextJob();
            else
                foreach (var job in jobs)
                {
                    job.SetupRewind();
                    job.Play();
                }
            return;
        }
        // Without jobs a repetition would end the moment it begins.
        if (loops is { } count && jobs.Count > 0 && (count == 0 || ++loopCounter < count))
        {
            currentTime = 0;
            currentJob = null;
            jobIndex = -1;
            playBackward = false;
            Play();
            return;
        }
        isPlaying = false;
        var callbacks = onComplete;
        TJSystem.SequenceComplete(this);
        TweenJobBase.Raise(callbacks);
    }

    public void Pause()
    {
        isPlaying = false;
        TweenJobBase.Raise(onPause);
    }

    public void Kill()
    {
        isPlaying = false;
        var callbacks = onKill;
        TJSystem.SequenceComplete(this);
        TweenJobBase.Raise(callbacks);
    }

    public ITweenSequence Rewind()
    {
        if (jobs.Count > 0) isRewind = true;
        else TJSystem.LogWarning("Sequence is empty! you have to append jobs before call Rewind method.");
        return this;
    }

    public ITweenSequence SetLoop(uint inCount) { loops = inCount; return this; }

    public ITweenSequence SetDuration(float inSeconds)
    {
        if (jobs.Count == 0)
        {
            TJSystem.LogWarning("you cannot set sequence duration before appending jobs");
            return this;
        }
        duration = inSeconds;
        foreach (var job in jobs) job.SetDuration(type == SequenceType.Iteration ? inSeconds / jobs.Count : inSeconds);
        return this;
    }

    public ITweenSequence SetEase(EaseType inEase)
    {
        selectedEase = inEase;
        foreach (var job in jobs) job.SetEase(inEase);
        return this;
    }

    public ITweenSequence OnKill(Action inCallback) { onKill += inCallback; return this; }
    public ITweenSequence OnPlay(Action inCallback) { onPlay += inCallback; return this; }
    public ITweenSequence OnPause(Action inCallback) { onPause += inCallback; return this; }
    public ITweenSequence OnUpdate(Action<SequenceTrackingData> inCallback) { onUpdate += inCallback; return this; }
    public ITweenSequence OnComplete(Action inCallback) { onComplete += inCallback; return this; }
}
