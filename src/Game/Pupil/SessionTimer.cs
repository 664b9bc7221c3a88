using Norvel.App;

namespace Norvel.Pupil;

/// <summary>
/// Counts the time since a pupil was chosen. Listeners read <see cref="NonTreatedTime"/> and reset the counter; if none does, the time adds up.
/// Pausing the program's systems doesn't stop this one. It stops after 15 minutes without input, and while the computer is asleep.
/// </summary>
public sealed class SessionTimer : AppSystem, ITick
{
    const float LongestFrame = 5;
    /// <summary>Seconds without input after which a pupil no longer counts as learning: 15 minutes, because an exam paper is solved with a pencil.</summary>
    const float LongestPause = 15 * 60;

    float _currentTimer;

    public event Action? OnTimerEnd;

    /// <summary>Seconds between two calls of <see cref="OnTimerEnd"/>.</summary>
    public float threshold = 30;
    public float NonTreatedTime { get; private set; }

    /// <summary>Seconds since the last frame; 0 if they are more than 5, because the computer was asleep or the program hung.</summary>
    public static float Awake => GameHost.Current.Clock.Delta is <= LongestFrame and var passed ? passed : 0;

    /// <summary>Like <see cref="Awake"/>, but also 0 after 15 minutes without a key or a pointer event.</summary>
    public static float Attended => GameHost.Current.Input.SecondsSinceEvent <= LongestPause ? Awake : 0;

    public override void Initialize()
    {
        base.Initialize();
        Application.OnPlayerSceneChange += PlayerSceneChanged;
        PlayerSceneChanged(Application.CurrentScene);
    }

    void PlayerSceneChanged(PlayerSceneName inScene)
    {
        if (inScene != PlayerSceneName.MainLoading) return;
        ResetCounter();
        StartCounter();
    }

    public override void StartSystem() { }
    public override void PauseSystem() { }
    public override void ResumeSystem() { }
    public override void ResetSystem() { }

    public void StartCounter() => IsRun = true;
    public void StopCounter() => IsRun = false;
    public void ResetCounter() => _currentTimer = NonTreatedTime = 0;

    public void Tick()
    {
        if (!IsRun) return;
        _currentTimer += Attended;
        if (_currentTimer < threshold) return;
        NonTreatedTime += _currentTimer;
        _currentTimer = 0;
        OnTimerEnd?.Invoke();
        Log($"Invoke Timer At Threshold: {threshold}");
    }

    public override void ReleaseReferences()
    {
        OnTimerEnd = null;
        Application.OnPlayerSceneChange -= PlayerSceneChanged;
    }
}
