using System.Net.WebSockets;
using System.Text;

namespace Norvel.Server;

/// <summary>
/// Holds a socket to the back-end open, which stands in for the push service of phones. Each message is one object of text pairs.
/// </summary>
sealed class PushChannel(GameHost inHost, string inAddress, Action<PushChannel.Message> inOnMessage) : IDisposable
{
    /// <summary>What the program understands of a message.</summary>
    public sealed class Message
    {
        public string action = "", redirectTo = "", pushNotificationTitle = "", studentId = "", authToken = "";
    }

    static readonly TimeSpan PauseAfterLoss = TimeSpan.FromSeconds(20), SignOfLife = TimeSpan.FromSeconds(25), LongestSilence = TimeSpan.FromSeconds(20);

    readonly CancellationTokenSource stopping = new();

    public void Open() => _ = Task.Run(async () =>
    {
        while (!stopping.IsCancellationRequested)
        {
            try { await Listen(); }
            catch (Exception error) when (error is WebSocketException or OperationCanceledException or IOException)
            {
                // The back-end is away; messages sent meanwhile are lost, as on a phone that was off.
            }
            await Task.Delay(PauseAfterLoss, stopping.Token).ContinueWith(static _ => { }, TaskScheduler.Default);
        }
    });

    async Task Listen()
    {
        using var socket = new ClientWebSocket();
        // A sleeping computer or another network cuts the line without a word.
        (socket.Options.KeepAliveInterval, socket.Options.KeepAliveTimeout) = (SignOfLife, LongestSilence);
        await socket.ConnectAsync(new Uri(inAddress), stopping.Token);
        var buffer = new byte[16 << 10];
        while (true)
        {
            var length = 0;
            ValueWebSocketReceiveResult part;
            do
            {
                part = await socket.ReceiveAsync(buffer.AsMemory(length), stopping.Token);
                if (part.MessageType == WebSocketMessageType.Close) return;
                length += part.Count;
            } while (!part.EndOfMessage && length < buffer.Length);
            var text = Encoding.UTF8.GetString(buffer, 0, length);
            inHost.Main.Post(() =>
            {
                if (!stopping.IsCancellationRequested) inOnMessage(Json.Read<Message>(text));
            });
        }
    }

    public void Dispose() => stopping.Cancel();
}
