using System.Net.WebSockets;
using System.Text;
using System.Text.Json.Nodes;

namespace Norvel.Backend.Chat;

/// <summary>Stands in for the push service of phones: a device holds a socket open under its own token and receives text pairs.</summary>
sealed class PushDevices
{
    readonly Dictionary<string, Task<WebSocket>> devices = [];

    public async Task Hold(string inToken, HttpContext inContext, CancellationToken inStop)
    {
        // Known before the device learns that it is connected: from then on no message may pass it by.
        var accepted = new TaskCompletionSource<WebSocket>(TaskCreationOptions.RunContinuationsAsynchronously);
        lock (devices)
            devices[inToken] = accepted.Task;
        try
        {
            using var socket = await inContext.WebSockets.AcceptWebSocketAsync();
            accepted.SetResult(socket);
            while ((await socket.ReceiveAsync(new byte[256], inStop)).MessageType != WebSocketMessageType.Close)
            {
                // Devices have nothing to say here.
            }
        }
        catch (Exception fault) when (fault is WebSocketException or OperationCanceledException)
        {
            // The device has gone, or the server stops.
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
                // This device has just gone; the others still get theirs.
            }
        }
    }
}
