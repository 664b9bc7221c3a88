/*
 * Adds an offset to the system clock, so time also runs on by itself between calls of Pass. Alarms
 * are due by the offset alone, which is why real time never sets them off. Pass moves the offset
 * from one due alarm to the next and runs the callbacks on the caller's thread.
 */
namespace Norvel.Tests;

/// <summary>
/// A clock that starts at noon of the next day, so that no midnight falls into a test, and that the test can put forward. Timers run only when
/// <see cref="Pass"/> reaches them.
/// </summary>
public sealed class ManualTime : TimeProvider
{
    readonly List<Alarm> alarms = [];
    /// <summary>
    /// At 15:00 this is 21 hours, which leads to 12:00 of the next day.
    /// </summary>
    TimeSpan passed = TimeSpan.FromHours(36) - System.GetUtcNow().TimeOfDay;

    public override DateTimeOffset GetUtcNow() => System.GetUtcNow() + passed;

    public override ITimer CreateTimer(TimerCallback inCallback, object? inState, TimeSpan inDue, TimeSpan inPeriod)
    {
        var alarm = new Alarm(this, () => inCallback(inState));
        alarm.Change(inDue, inPeriod);
        lock (alarms)
            alarms.Add(alarm);
        return alarm;
    }

    public void Pass(TimeSpan inTime)
    {
        var end = passed + inTime;
        // Searches again after each callback, since it may have added, changed or disposed timers.
        while (Next(end) is { } alarm)
        {
            passed = alarm.At;
            alarm.GoOff();
        }
        passed = end;
    }

    Alarm? Next(TimeSpan inEnd)
    {
        lock (alarms)
            return alarms.Where(alarm => alarm.At <= inEnd).MinBy(alarm => alarm.At);
    }

    sealed class Alarm(ManualTime time, Action callback) : ITimer
    {
        TimeSpan period;

        public TimeSpan At { get; private set; } = TimeSpan.MaxValue;

        public bool Change(TimeSpan inDue, TimeSpan inPeriod)
        {
            period = inPeriod;
            At = inDue == Timeout.InfiniteTimeSpan ? TimeSpan.MaxValue : time.passed + inDue;
            return true;
        }

        public void GoOff()
        {
            // Set before the callback, so that a Change made inside it isn't overwritten.
            At = period > TimeSpan.Zero ? At + period : TimeSpan.MaxValue;
            callback();
        }

        public void Dispose()
        {
            lock (time.alarms)
                time.alarms.Remove(this);
        }

        public ValueTask DisposeAsync()
        {
            Dispose();
            return ValueTask.CompletedTask;
        }
    }
}
