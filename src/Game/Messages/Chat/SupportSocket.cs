using System.Security.Cryptography;
using System.Text.Json;
using SocketIOClient;
using SocketIOClient.Common;

namespace Norvel.Messages.Chat;

/// <summary>
/// The real-time connection to support. It reconnects by itself unless the server refuses it, and raises its events on the main thread.
/// Only this class uses the Socket.IO library, which is loaded with the first instance.
/// </summary>
sealed class SupportSocket : IDisposable
{
    /// <summary>The first and the longest pause between two attempts to connect, and the timeout of one attempt, in seconds.</summary>
    const double FirstPause = 1, LongestPause = 5, Limit = 20;
    /// <summary>The server sends a ping every 25 seconds, which may be 20 seconds late.</summary>
    static readonly TimeSpan longestSilence = TimeSpan.FromSeconds(45);

    readonly CancellationTokenSource closing = new();
    readonly Queue<string> waiting = [];
    readonly GameHost host;
    readonly Uri address;
    readonly Dictionary<string, string> greeting;
    SocketIO? line;

    public event Action? OnConnected;
    public event Action<MessageReceiver>? OnMessage;
    /// <summary>Raised with true when support begins to type, and with false when support stops.</summary>
    public event Action<bool>? OnTyping;

    public SupportSocket(GameHost inHost, string inAddress, string inId, string inToken)
    {
        host = inHost;
        address = new Uri(inAddress);
        greeting = new() { ["studentId"] = inId, ["token"] = inToken };
    }

    public bool IsConnected => line is { Connected: true };

    public void Open() => _ = Task.Run(StayConnected);

    async Task StayConnected()
    {
        var pause = FirstPause;
        while (!closing.IsCancellationRequested)
        {
            // The library would use a path in the address as the name of a channel.
            using var next = new SocketIO(new Uri(address, "/"), new SocketIOOptions
            {
                Path = address.AbsolutePath.TrimEnd('/') + "/socket.io",
                Transport = TransportProtocol.WebSocket, AutoUpgrade = false, Reconnection = false, Auth = greeting, ConnectionTimeout = TimeSpan.FromSeconds(Limit)
            });
            var end = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
            var isRefused = false;
            next.OnDisconnected += (_, _) => end.TrySetResult();
            // When the computer sleeps or changes its network, the connection ends without an event.
            await using var silence = new System.Threading.Timer(_ => end.TrySetResult(), null, Timeout.InfiniteTimeSpan, Timeout.InfiniteTimeSpan);
            next.OnPing += (_, _) => silence.Change(longestSilence, Timeout.InfiniteTimeSpan);
            next.OnError += (_, _) => isRefused = true;
            Listen(next);
            try
            {
                await next.ConnectAsync(closing.Token);
                silence.Change(longestSilence, Timeout.InfiniteTimeSpan);
                pause = FirstPause;
                await next.EmitAsync("initial_event", ["Initial data"], closing.Token);
                Tell(() =>
                {
                    line = next;
                    while (waiting.TryDequeue(out var text)) Send(text);
                    OnConnected?.Invoke();
                });
                await end.Task.WaitAsync(closing.Token);
                Tell(() =>
                {
                    host.Log.Warning("Disconnected From Server!");
                    // The event that support stops typing can't arrive any more.
                    OnTyping?.Invoke(false);
                });
            }
            catch (Exception error)
            {
                if (closing.IsCancellationRequested) return;
                Tell(() => host.Log.Warning("No line to support: " + error.Message));
                // A client that was refused would be refused again with the same token.
                if (isRefused) return;
            }
            finally { host.Main.Post(() => line = line == next ? null : line); }
            var wait = TimeSpan.FromSeconds(pause * RandomNumberGenerator.GetInt32(500, 1500) / 1000);
            pause = Math.Min(LongestPause, pause * 2);
            await Task.Delay(wait, closing.Token).ContinueWith(static _ => { }, TaskScheduler.Default);
        }
    }

    void Listen(SocketIO inLine)
    {
        inLine.On("message_sent", context =>
        {
            var text = context.GetValue<JsonElement>(0).GetRawText();
            Tell(() => OnMessage?.Invoke(Json.Read<MessageReceiver>(text)));
            return Task.CompletedTask;
        });
        foreach (var (name, isStart) in (ReadOnlySpan<(string, bool)>)[("typing_start", true), ("typing_end", false)])
            inLine.On(name, _ =>
            {
                Tell(() => OnTyping?.Invoke(isStart));
                return Task.CompletedTask;
            });
    }

    void Tell(Action inNews) => host.Main.Post(() =>
    {
        if (!closing.IsCancellationRequested) inNews();
    });

    /// <summary>Sends a message to all devices that have this chat open. Without a connection it is sent after the next one is established.</summary>
    public void Send(string inText)
    {
        if (line is not { Connected: true } open)
        {
            waiting.Enqueue(inText);
            return;
        }
        // If this fails, nothing is lost: the message is also stored with a request of its own.
        _ = open.EmitAsync("new message", [inText], closing.Token).ContinueWith(static sent => sent.Exception, TaskScheduler.Default);
    }

    public void Dispose()
    {
        OnConnected = null;
        OnMessage = null;
        OnTyping = null;
        closing.Cancel();
    }
}

/// <summary>A message as it arrives over the real-time connection.</summary>
public sealed class MessageReceiver
{
    public string message = "";
    public int senderId;
    public int receiverId;
}
