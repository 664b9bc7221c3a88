using System.Numerics;

namespace Norvel.Presentation.Tweens;

/// <summary>The property that a job changes.</summary>
public enum JObType { Config = 0, Scale = 1, Position = 2, Rotation = 3, Opacity = 4, Color = 5, FillAmount = 6, Offset = 7, Size = 8, LocalPosition = 9, LocalRotation = 10 }

/// <param name="normalizedTime">The finished part of the job. Above 1 when the last step went beyond the end.</param>
/// <param name="timeRemaining">Seconds.</param>
public readonly record struct JobTrackingData(float normalizedTime, float timeRemaining);

/// <summary>
/// An animation of one property. Entry points such as <c>TweenScale</c> return it configured but not running: add what it needs, then call
/// <see cref="Play"/>. Finished and killed jobs are reused for later animations, so a caller that stores a job must forget it when it ends.
/// </summary>
public interface ITweenJob
{
    float normalizedTime { get; set; }
    float jobDuration { get; set; }
    bool isPlaying { get; set; }
    bool isBelongsToSequence { get; set; }
    /// <summary>The type of target that the job was created for.</summary>
    Type currentType { get; set; }

    void Initialize(Type inTargetKind);
    /// <param name="inValue">As many numbers as the property has. Colours are red, green, blue and alpha, from 0 to 1.</param>
    ITweenJob TweenTo(object inTarget, JObType inJob, Vector4 inValue, float inDuration);
    void Tick(float inDeltaTime);
    /// <param name="inRewind">Whether the job runs back to its start at the end.</param>
    ITweenJob Play(bool inRewind = false);
    void Resume();
    void Pause();
    /// <summary>Stops the job. The property keeps its current value.</summary>
    void Kill();
    void Reset();
    void SetDuration(float inDuration);
    /// <summary>Makes the next run go back to the start value of the previous one.</summary>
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
