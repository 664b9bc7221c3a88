namespace Norvel.Engine;

/// <summary>The host's time. It stands still within a frame; tests move it by hand.</summary>
public sealed class Clock
{
    readonly Func<DateTime>? wall;
    readonly DateTime started;

    /// <param name="inWall">Where the local wall time comes from; without it the wall clock starts at a fixed day and runs with the frames.</param>
    internal Clock(Func<DateTime>? inWall)
    {
        wall = inWall;
        started = inWall?.Invoke() ?? new DateTime(2026, 9, 1, 8, 0, 0);
    }

    /// <summary>Seconds since the start, unscaled.</summary>
    public double Seconds { get; private set; }
    /// <summary>Length of this frame, as scenes feel it.</summary>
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
