using System.Numerics;

namespace Norvel.Presentation.Tweens;

/// <summary>What a job changes.</summary>
public enum JObType { Config = 0, Scale = 1, Position = 2, Rotation = 3, Opacity = 4, Color = 5, FillAmount = 6, Offset = 7, Size = 8, LocalPosition = 9, LocalRotation = 10 }

/// <param name="normalizedTime">Above 1 when the last step went past the end.</param>
/// <param name="timeRemaining">Seconds.</param>
public readonly record struct JobTrackingData(float normalizedTime, float timeRemaining);

/// <summary>
/// One animation of one property. It comes configured but standing still from an entry point such as <c>TweenScale</c>;
/// chain what it needs and call <see cref="Play"/>. A finished or killed job is used again for the next animation:
/// whoever keeps one, to kill it later, must drop it when it ends.
/// </summary>
public interface ITweenJob
{
    float normalizedTime { get; set; }
    float jobDuration { get; set; }
    bool isPlaying { get; set; }
    bool isBelongsToSequence { get; set; }
    /// <summary>The kind of target that the job was made for.</summary>
    Type currentType { get; set; }

    void Initialize(Type inTargetKind);
    /// <param name="inValue">As many components as the property has; colours as red, green, blue, alpha from 0 to 1.</param>
    ITweenJob TweenTo(object inTarget, JObType inJob, Vector4 inValue, float inDuration);
    void Tick(float inDeltaTime);
    /// <param name="inRewind">At the end it runs back to where it started.</param>
    ITweenJob Play(bool inRewind = false);
    void Resume();
    void Pause();
    /// <summary>The property stays as it is.</summary>
    void Kill();
    void Reset();
    void SetDuration(float inDuration);
    /// <summary>The next pass leads back to where the last one started.</summary>
    void SetupRewind();
    ITweenJob SetEase(EaseType inEase);
    ITweenJob OnKill(Action inCallback);
    ITweenJob OnRewind(Action inCallback);
    ITweenJob OnPlay(Action inCallback);
    ITweenJob OnPause(Action inCallback);
    ITweenJob OnResume(Action inCallback);
    ITweenJob OnUpdate(Action<JobTrackingData> inCallback);
    ITweenJob OnComplete(Action inCallback);
    ITweenJob OnComplete(ITweenJob? inNextJob, bool inRewind);
}
