using System.Net.WebSockets;
using System.Text;
using System.Text.Json.Nodes;

namespace Norvel.Backend.Chat;

/// <summary>Replaces the push service of phones: each device keeps a socket open under its own token and receives key-value pairs.</summary>
sealed class PushDevices
{
    readonly Dictionary<string, Task<WebSocket>> devices = [];

    public async Task Connect(string inToken, HttpContext inContext, CancellationToken inStop)
    {
        // The device is registered before it learns that it is connected, so that it misses no message from then on.
        var accepted = new TaskCompletionSource<WebSocket>(TaskCreationOptions.RunContinuationsAsynchronously);
        lock (devices)
            devices[inToken] = accepted.Task;
        try
        {
            using var socket = await inContext.WebSockets.AcceptWebSocketAsync();
            accepted.SetResult(socket);
            while ((await socket.ReceiveAsync(new byte[256], inStop)).MessageType != WebSocketMessageType.Close)
            {
                // Messages from devices are ignored.
            }
        }
        catch (Exception fault) when (fault is WebSocketException or OperationCanceledException)
        {
            // The device has disconnected, or the server is stopping.
        }
        finally
        {
            lock (devices)
                if (devices.GetValueOrDefault(inToken) == accepted.Task)
                    devices.Remove(inToken);
            accepted.TrySetCanceled(CancellationToken.None);
        }
    }

    public async Task Send(IEnumerable<string> inTokens, JsonObject inPairs)
    {
        var message = Encoding.UTF8.GetBytes(inPairs.ToJsonString(Json.Shared.Options));
        List<Task<WebSocket>> targets;
        lock (devices)
            targets = [.. inTokens.Select(token => devices.GetValueOrDefault(token)).OfType<Task<WebSocket>>()];
        foreach (var target in targets)
        {
            try
            {
                await (await target).SendAsync(message, WebSocketMessageType.Text, true, CancellationToken.None);
            }
            catch (Exception fault) when (fault is WebSocketException or OperationCanceledException or ObjectDisposedException)
            {
                // This device has just disconnected; the others still get the message.
            }
        }
    }
}
