using System.Diagnostics;

namespace Norvel.Backend.Http;

/// <summary>
/// Shares something that can do only a few pieces of work at a time, such as the database. When a place is free, the next piece is that of the asker who has
/// used it for the shortest time. The pieces of one asker run in the order of their arrival. An asker is a text that says for whom the work is done.
/// </summary>
sealed class Turns(int places)
{
    readonly Dictionary<string, Line> lines = [];
    /// <summary>In the order of arrival.</summary>
    readonly List<Waiting> waiting = [];
    int free = places;
    /// <summary>What the asker of the last turn had used before.</summary>
    long least;

    /// <summary>Runs the work when it is this asker's turn. Work that is stopped while it waits never runs.</summary>
    public async Task<T> Do<T>(string inAsker, Func<T> inWork, CancellationToken inStop)
    {
        var line = await Begin(inAsker, inStop);
        var start = Stopwatch.GetTimestamp();
        try { return inWork(); }
        finally { End(line, Stopwatch.GetTimestamp() - start); }
    }

    async Task<Line> Begin(string inAsker, CancellationToken inStop)
    {
        Waiting self;
        lock (lines)
        {
            if (!lines.TryGetValue(inAsker, out var line))
                lines[inAsker] = line = new();
            // An asker can't save up time by not asking.
            line.Used = Math.Max(line.Used, least);
            if (free > 0)
            {
                free--;
                return line;
            }
            waiting.Add(self = new(line));
        }
        using var stopping = inStop.Register(() =>
        {
            lock (lines)
                if (waiting.Remove(self))
                    self.Turn.SetCanceled(inStop);
        });
        await self.Turn.Task;
        return self.Line;
    }

    void End(Line inLine, long inTime)
    {
        lock (lines)
        {
            inLine.Used += inTime;
            if (waiting.MinBy(static one => one.Line.Used) is { } next)
            {
                waiting.Remove(next);
                least = next.Line.Used;
                next.Turn.SetResult();
                return;
            }
            free++;
            lines.Clear();
            least = 0;
        }
    }

    sealed class Line
    {
        /// <summary>In ticks of the stopwatch.</summary>
        public long Used;
    }

    sealed record Waiting(Line Line)
    {
        // The next piece of work must not run inside the lock, or before the last one has returned.
        public TaskCompletionSource Turn { get; } = new(TaskCreationOptions.RunContinuationsAsynchronously);
    }
}
