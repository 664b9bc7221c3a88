/*
 * Turns texts and exceptions into entries that all pass through Write, which raises the event at
 * once or by way of the main queue.
 */
namespace Norvel.Engine;

public enum LogKind { Error, Assert, Warning, Log, Exception }

public readonly record struct LogEntry(string Text, string StackTrace, LogKind Kind);

/// <summary>Receives all messages of the program. Its listeners get every message on the main thread.</summary>
public sealed class Log
{
    readonly MainQueue queue;

    public Log(MainQueue inQueue) => queue = inQueue;

    public event Action<LogEntry>? OnEntry;

    public void Info(string inText) => Write(new LogEntry(inText, "", LogKind.Log));
    public void Warning(string inText) => Write(new LogEntry(inText, "", LogKind.Warning));
    public void Error(string inText) => Write(new LogEntry(inText, "", LogKind.Error));

    /// <summary>
    /// An exception that was never thrown has a null StackTrace, which becomes an empty string
    /// here.
    /// </summary>
    public void Exception(Exception inException) =>
        Write(new LogEntry($"{inException.GetType().Name}: {inException.Message}", inException.StackTrace ?? "", LogKind.Exception));

    public void Write(LogEntry inEntry)
    {
        // An entry from another thread waits until the queue is drained, so a later one from the
        // main thread can overtake it.
        if (queue.IsMainThread) OnEntry?.Invoke(inEntry);
        else queue.Post(() => OnEntry?.Invoke(inEntry));
    }
}
