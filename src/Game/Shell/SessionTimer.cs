using Norvel.App;

namespace Norvel.Shell;

/// <summary>
/// Counts a pupil's time from the choice of the pupil on. Whoever listens reads <see cref="NonTreatedTime"/> and resets the
/// counter; time that nobody took adds up. Only those who count decide when it rests, not the pauses of the program.
/// </summary>
public sealed class SessionTimer : AppSystem, ITick
{
    float _currentTimer;

    public event Action? OnTimerEnd;

    /// <summary>Seconds.</summary>
    public float threshold = 30;
    public float NonTreatedTime { get; private set; }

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
        _currentTimer += Host.Clock.Delta;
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
