namespace Norvel.Presentation.Tweens;

public enum SequenceType
{
    /// <summary>Runs one job after the other.</summary>
    Iteration = 0,
    /// <summary>Runs all jobs at the same time.</summary>
    Parallel = 1,
}

/// <param name="currentJob">The running job, if the jobs run one after the other.</param>
public readonly record struct SequenceTrackingData(float normalizedTime, float timeRemaining, ITweenJob? currentJob, IReadOnlyList<ITweenJob> allJobs);

/// <summary>Runs several jobs as one. Append jobs that are configured but not running, then call <see cref="Play"/>.</summary>
public interface ITweenSequence
{
    float normalizedTime { get; set; }
    bool isPlaying { get; set; }
    void Tick(float inDeltaTime);
    void Play();
    void Pause();
    void Kill();
    void Initialize(SequenceType inType);
    IReadOnlyList<ITweenJob> GetJobs();
    ITweenSequence Append(ITweenJob inJob);
    /// <summary>Makes all jobs run backwards after each forward run. Jobs that run one after the other then begin with the last one.</summary>
    ITweenSequence Rewind();
    /// <param name="inCount">The number of runs; 0 repeats them for ever.</param>
    ITweenSequence SetLoop(uint inCount);
    ITweenSequence SetDuration(float inSeconds);
    ITweenSequence SetEase(EaseType inEase);
    ITweenSequence OnKill(Action inCallback);
    ITweenSequence OnPlay(Action inCallback);
    ITweenSequence OnPause(Action inCallback);
    ITweenSequence OnUpdate(Action<SequenceTrackingData> inCallback);
    ITweenSequence OnComplete(Action inCallback);
}
