namespace Norvel.Presentation.Tweens;

public enum SequenceType
{
    /// <summary>One job after the other.</summary>
    Iteration = 0,
    /// <summary>All together.</summary>
    Parallel = 1,
}

/// <param name="currentJob">The running job of an iteration.</param>
public readonly record struct SequenceTrackingData(float normalizedTime, float timeRemaining, ITweenJob? currentJob, IReadOnlyList<ITweenJob> allJobs);

/// <summary>Several jobs as one. Append jobs that were configured but not played, then call <see cref="Play"/>.</summary>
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
    /// <summary>At the end all runs backwards, the last job first.</summary>
    ITweenSequence Rewind();
    /// <param name="inCount">0 for ever.</param>
    ITweenSequence SetLoop(uint inCount);
    ITweenSequence SetDuration(float inSeconds);
    ITweenSequence SetEase(EaseType inEase);
    ITweenSequence OnKill(Action inCallback);
    ITweenSequence OnPlay(Action inCallback);
    ITweenSequence OnPause(Action inCallback);
    ITweenSequence OnUpdate(Action<SequenceTrackingData> inCallback);
    ITweenSequence OnComplete(Action inCallback);
}
