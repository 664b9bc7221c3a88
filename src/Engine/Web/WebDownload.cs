using System.Net;

namespace Norvel.Engine;

/// <summary>A running or finished download. All its properties can be read in every frame; <see cref="IsDone"/> changes on the main thread.</summary>
public sealed class WebDownload
{
    // The time without any data after which a download fails. The whole may take longer, as a large file on a slow connection does.
    static readonly TimeSpan LongestSilence = TimeSpan.FromSeconds(30);

    readonly string? file;
    readonly Action<int>? onReceived;
    readonly CancellationTokenSource stopping;
    long received, total;
    volatile bool hasHeaders;
    string? text;

    /// <param name="inReceived">Gets the length of each received part, on another thread.</param>
    internal WebDownload(string? inFile, CancellationToken inClosing, Action<int>? inReceived = null)
    {
        (file, onReceived) = (inFile, inReceived);
        stopping = CancellationTokenSource.CreateLinkedTokenSource(inClosing);
    }

    /// <summary>The maximum number of bytes that are stored in memory.</summary>
    internal int Largest { get; init; } = 64 << 20;

    /// <summary>The bytes with which the file begins, if they are known. They are written first when the server sends only the rest.</summary>
    internal byte[] Head { get; init; } = [];

    public bool HasHeaders => hasHeaders;
    public long Received => Interlocked.Read(ref received);

    /// <summary>The size in bytes; 0 when the server doesn't tell it.</summary>
    public long Total => Interlocked.Read(ref total);

    /// <summary>The progress from 0 to 1. It stays 0 until the end when the total is unknown.</summary>
    public float Fraction => IsDone && Error is null ? 1 : Total == 0 ? 0 : Math.Min(1, (float)Received / Total);
    public bool IsDone { get; private set; }

    /// <summary>The reason why the download failed; null if it didn't.</summary>
    public string? Error { get; private set; }
    /// <summary>The response, if it isn't stored in a file.</summary>
    public byte[] Content { get; private set; } = [];
    public string Text => text ??= Web.TextOf(Content);

    /// <summary>Cancels the download at once. Its callback won't run any more, and the target file stays as it was.</summary>
    public void Stop()
    {
        if (IsDone) return;
        Error = "Stopped";
        IsDone = true;
        stopping.Cancel();
    }

    internal bool Finish(string? inError)
    {
        stopping.Dispose();
        if (IsDone) return false;
        Error = inError;
        return IsDone = true;
    }

    internal async Task Run(Func<CancellationToken, Task<HttpResponseMessage>> inOpen)
    {
        using var silence = CancellationTokenSource.CreateLinkedTokenSource(stopping.Token);
        silence.CancelAfter(LongestSilence);
        using var reply = await inOpen(silence.Token);
        Interlocked.Exchange(ref total, reply.Content.Headers.ContentLength ?? 0);
        hasHeaders = true;
        await using var source = await reply.Content.ReadAsStreamAsync(silence.Token);
        if (file is null)
        {
            using var content = new MemoryStream();
            await Copy(source, content, silence, Largest);
            Content = content.ToArray();
            return;
        }
        var unfinished = $"{file}.{Guid.NewGuid():N}.part";
        try
        {
            await using (var target = File.Create(unfinished))
            {
                if (reply.StatusCode == HttpStatusCode.PartialContent) await Copy(new MemoryStream(Head), target, silence, long.MaxValue);
                await Copy(source, target, silence, long.MaxValue);
            }
            stopping.Token.ThrowIfCancellationRequested();
            PrivateFile.Move(unfinished, file);
        }
        finally { File.Delete(unfinished); }
    }

    async Task Copy(Stream inSource, Stream inTarget, CancellationTokenSource inSilence, long inLargest)
    {
        var buffer = new byte[64 << 10];
        while (await inSource.ReadAsync(buffer, inSilence.Token) is > 0 and var count)
        {
            inSilence.CancelAfter(LongestSilence);
            if (Interlocked.Add(ref received, count) > inLargest) throw new WebFailure("The answer is too large");
            onReceived?.Invoke(count);
            await inTarget.WriteAsync(buffer.AsMemory(0, count), inSilence.Token);
        }
    }
}
