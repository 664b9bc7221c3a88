/*
 * Runs a list of jobs as one animation, in a row or side by side, with an optional way back and
 * repeats. Initialize must set the type before Append, which hooks PlayNextJob into a job only for
 * Iteration. The jobs change the targets, while the tween in run measures the progress of the
 * whole for the listeners. A run that isn't killed ends in EndRun, which turns round, repeats or
 * finishes through End.
 */
namespace Norvel.Presentation.Tweens;

sealed class SequenceJob : ITweenSequence
{
    readonly List<ITweenJob> jobs = [];
    Action? onPlay, onKill, onComplete, onPause;
    Action<SequenceTrackingData>? onUpdate;
    SequenceType type;
    Tween? run;
    ITweenJob? currentJob;
    EaseType? selectedEase;
    int jobIndex, loopCounter;
    float duration;
    uint? loops;
    bool isRewind, isBackwards;

    public float normalizedTime { get; set; }

    public bool isPlaying
    {
        get => run is { IsPaused: false };
        set
        {
            if (run == null) return;
            run.IsPaused = !value;
            foreach (var job in jobs) job.isPlaying = value;
        }
    }

    /// <summary>
    /// Without a set duration, jobs of 1 and 2 seconds give 3 in a row and 2 side by side. Max
    /// throws on an empty list, so Play calls StartRun only when there are jobs.
    /// </summary>
    float Total => duration > 0 ? duration : type == SequenceType.Iteration ? jobs.Sum(static job => job.jobDuration) : jobs.Max(static job => job.jobDuration);

    public void Initialize(SequenceType inType) => type = inType;
    public IReadOnlyList<ITweenJob> GetJobs() => jobs;

    public ITweenSequence Append(ITweenJob inJob)
    {
        if (type == SequenceType.Iteration) inJob.OnComplete(PlayNextJob);
        // While this is set, JobComplete ignores the job, so it can't be handed out again before
        // the sequence ends.
        inJob.isBelongsToSequence = true;
        jobs.Add(inJob);
        if (selectedEase is { } ease) inJob.SetEase(ease);
        return this;
    }

    public void Play()
    {
        if (run != null) isPlaying = true;
        else if (jobs.Count > 0) StartRun();
        else End(onComplete);
        GameHost.Current.Raise(onPlay);
    }

    /// <summary>Runs all jobs once, in one direction.</summary>
    void StartRun()
    {
        // One step before the first job, because PlayNextJob moves the index before it uses it.
        // Backwards, three jobs give 3, then 2, 1, 0, and -1 ends the run.
        jobIndex = isBackwards ? jobs.Count : -1;
        if (type == SequenceType.Iteration) PlayNextJob();
        else foreach (var job in jobs) Start(job);
        // This tween is created after those of the jobs, so that jobs that run at the same time have ended before it does.
        run = GameHost.Current.Tweens.To(null, static () => 0, Tell, 1, Total).Ease(EaseType.Linear);
        if (type == SequenceType.Parallel) run.OnComplete(EndRun);
    }

    void PlayNextJob()
    {
        jobIndex += isBackwards ? -1 : 1;
        if (jobIndex < 0 || jobIndex == jobs.Count) EndRun();
        else Start(currentJob = jobs[jobIndex]);
    }

    void Start(ITweenJob inJob)
    {
        // A job that went from 0 to 10 now gets 0 as its goal, and Play reads 10 as its start.
        if (isBackwards) inJob.SetupRewind();
        inJob.Play();
    }

    void Tell(float inPart)
    {
        normalizedTime = inPart;
        GameHost.Current.Raise(onUpdate, new SequenceTrackingData(inPart, (1 - inPart) * Total, currentJob, jobs));
    }

    void EndRun()
    {
        run?.Kill(inComplete: true);
        // Only a forward run turns, so forward and back count as one loop. With SetLoop(3) the
        // counter repeats at 1 and 2 and ends at 3. Without SetLoop, loops is null, both
        // comparisons are false and the sequence ends.
        var isTurning = isRewind && !isBackwards;
        isBackwards = isTurning;
        if (isTurning) StartRun();
        else if (loops == 0 || ++loopCounter < loops)
        {
            // Play would only resume a run that is still set.
            run = null;
            Play();
        }
        else End(onComplete);
    }

    void End(Action? inCallbacks)
    {
        run?.Kill();
        run = null;
        foreach (var job in jobs.Cast<MotionJob>())
        {
            job.Stop();
            // Must come before JobComplete, which skips jobs that belong to a sequence.
            job.isBelongsToSequence = false;
            TJSystem.Instance.JobComplete(job);
        }
        GameHost.Current.Raise(inCallbacks);
    }

    public void Tick(float inDeltaTime)
    {
        if (!isPlaying) return;
        foreach (var job in type == SequenceType.Parallel ? jobs : [currentJob!]) job.Tick(inDeltaTime);
        // The ticks above may have ended the sequence and cleared run.
        run?.Advance(inDeltaTime);
    }

    public void Pause()
    {
        isPlaying = false;
        GameHost.Current.Raise(onPause);
    }

    public void Kill() => End(onKill);

    public ITweenSequence Rewind()
    {
        if (jobs.Count > 0) isRewind = true;
        else TJSystem.LogWarning("Sequence is empty! you have to append jobs before call Rewind method.");
        return this;
    }

    public ITweenSequence SetLoop(uint inCount) { loops = inCount; return this; }

    public ITweenSequence SetDuration(float inSeconds)
    {
        if (jobs.Count == 0) TJSystem.LogWarning("you cannot set sequence duration before appending jobs");
        else duration = inSeconds;
        // In a row, 3 seconds over four jobs give 0.75 each. Jobs appended later keep their own
        // duration.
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
