namespace Norvel.Engine;

/// <summary>The host's time. Except for the wall time, it doesn't change within a frame; tests advance it by hand.</summary>
public sealed class Clock
{
    readonly Func<DateTime>? wall;
    readonly DateTime started;

    /// <param name="inWall">Returns the local wall time. Without it the wall clock starts on a fixed day and advances with the frames.</param>
    internal Clock(Func<DateTime>? inWall)
    {
        wall = inWall;
        started = inWall?.Invoke() ?? new DateTime(2026, 9, 1, 8, 0, 0);
    }

    /// <summary>Seconds since the start, unscaled.</summary>
    public double Seconds { get; private set; }
    /// <summary>The length of this frame in seconds, multiplied by <see cref="Scale"/>.</summary>
    public float Delta { get; private set; }
    public float UnscaledDelta { get; private set; }
    public float Scale { get; set; } = 1;
    public long Frame { get; private set; }
    public DateTime Now => wall?.Invoke() ?? started.AddSeconds(Seconds);

    internal void Advance(float inSeconds)
    {
        Frame++;
        UnscaledDelta = inSeconds;
        Delta = inSeconds * Scale;
        Seconds += inSeconds;
    }
}
