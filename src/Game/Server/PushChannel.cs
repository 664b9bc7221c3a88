using System.Net.WebSockets;
using System.Text;

namespace Norvel.Server;

/// <summary>Keeps a WebSocket to the back-end open, in place of the push service of phones. Each message is a JSON object of texts.</summary>
sealed class PushChannel(GameHost inHost, string inAddress, Action<PushChannel.Message> inOnMessage) : IDisposable
{
    /// <summary>The fields of a push message that the program uses.</summary>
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
                // The back-end can't be reached. Messages that are sent meanwhile are lost.
            }
            await Task.Delay(PauseAfterLoss, stopping.Token).ContinueWith(static _ => { }, TaskScheduler.Default);
        }
    });

    async Task Listen()
    {
        using var socket = new ClientWebSocket();
        // When the computer sleeps or changes its network, the connection ends without any notice. Keep-alive messages detect that.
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
