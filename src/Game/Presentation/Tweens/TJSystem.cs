using System.Numerics;

namespace Norvel.Presentation.Tweens;

/// <summary>Provides jobs, which the engine's tweens run, and stores finished ones for the next animation.</summary>
public sealed class TJSystem
{
    readonly Queue<MotionJob> idle = new();

    /// <summary>Lets jobs write to the log. The program's debug setting must be on as well.</summary>
    public bool allowDebugging;

    public static TJSystem Instance => GameHost.Current.Service<TJSystem>();

    /// <summary>Returns a configured job that isn't running yet, for methods such as <c>TweenScale</c>. For T, see <see cref="JobProperty.Of"/>.</summary>
    public static ITweenJob Tween<T>(object inTarget, JObType inJob, Vector4 inValue, float inDuration)
    {
        var job = Instance.idle.TryDequeue(out var rested) ? rested : new MotionJob();
        job.Reset();
        job.Initialize(typeof(T));
        return job.TweenTo(inTarget, inJob, inValue, inDuration);
    }

    public static ITweenSequence Sequence(SequenceType inType)
    {
        var sequence = new SequenceJob();
        sequence.Initialize(inType);
        return sequence;
    }

    /// <summary>Returns a job to the idle ones, but only once: a caller that has stored it may end it again much later.</summary>
    internal void JobComplete(MotionJob inJob)
    {
        if (!inJob.isBelongsToSequence && !idle.Contains(inJob)) idle.Enqueue(inJob);
    }

    public static void Log(string inMessage) => Write("green", inMessage, GameHost.Current.Log.Info);
    public static void LogWarning(string inMessage) => Write("yellow", inMessage, GameHost.Current.Log.Warning);
    public static void LogError(string inMessage) => Write("red", inMessage, GameHost.Current.Log.Error);

    static void Write(string inColor, string inMessage, Action<string> inLog)
    {
        if (Instance.allowDebugging && DataLog.IsDebugging) inLog($"<color={inColor}>TJS></color> {inMessage}");
    }
}
