using System.Buffers.Text;
using System.Net.WebSockets;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Norvel.Data;

namespace Norvel.Backend.Chat;

/// <summary>
/// One connection of the real-time chat: Socket.IO protocol 5 over Engine.IO 4, WebSocket only, default namespace. The first character of a
/// text is the Engine.IO packet type (0 open, 1 close, 2 ping, 3 pong, 4 message), the second the Socket.IO packet type (0 connect, 1
/// disconnect, 2 event, 3 acknowledgement, 4 refusal).
/// </summary>
sealed class ChatSocket(WebSocket socket, Rooms rooms, ChatDoor door, Caller caller, TimeProvider time)
{
    const int LargestText = 20_000;
    static readonly TimeSpan PingInterval = TimeSpan.FromSeconds(25), PingTimeout = TimeSpan.FromSeconds(20), Pause = TimeSpan.FromMilliseconds(100);

    readonly SemaphoreSlim sending = new(1);
    Guest? guest;

    public async Task Run(CancellationToken inStop)
    {
        // A ping is sent at a fixed interval, however late the last pong arrived. If no pong follows in time, the connection is aborted.
        await using var silence = time.CreateTimer(_ => socket.Abort(), null, Timeout.InfiniteTimeSpan, Timeout.InfiniteTimeSpan);
        await using var pings = time.CreateTimer(_ =>
        {
            silence.Change(PingTimeout, Timeout.InfiniteTimeSpan);
            _ = Send("2");
        }, null, PingInterval, PingInterval);
        try
        {
            await Send($$"""
                0{"sid":"{{NewId()}}","upgrades":[],"pingInterval":{{PingInterval.TotalMilliseconds}},"pingTimeout":{{PingTimeout.TotalMilliseconds}},"maxPayload":{{LargestText}}}
                """);
            while (await Receive(inStop) is { } text && await Handle(text))
            {
                if (text is "3")
                    silence.Change(Timeout.InfiniteTimeSpan, Timeout.InfiniteTimeSpan);
                // Each packet reads the database, so a client that sends without a pause would delay all other requests.
                await Task.Delay(Pause, inStop);
            }
        }
        catch (Exception fault) when (fault is WebSocketException or OperationCanceledException)
        {
            // The client has disconnected, or the server is stopping.
        }
        finally
        {
            if (guest is not null)
                rooms.Leave(guest.Room, this);
            // The client reconnects at once after an aborted connection. After an orderly end, it waits for the next ping first.
            if (inStop.IsCancellationRequested)
                socket.Abort();
            await Close();
        }
    }

    /// <summary>Sends an event of the room. A client that may no longer read the chat is disconnected instead.</summary>
    public async Task SendEvent(string inEvent) => await (guest is not null && await door.MayStay(guest, caller) ? Send("42" + inEvent) : Close());

    async Task Send(string inText)
    {
        await sending.WaitAsync();
        try
        {
            if (socket.State == WebSocketState.Open)
                await socket.SendAsync(Encoding.UTF8.GetBytes(inText), WebSocketMessageType.Text, true, CancellationToken.None);
        }
        catch (WebSocketException)
        {
            // The receive loop in Run notices the lost connection and ends.
        }
        finally
        {
            sending.Release();
        }
    }

    async Task<string?> Receive(CancellationToken inEnd)
    {
        var buffer = new byte[4096];
        using var text = new MemoryStream();
        while (true)
        {
            var part = await socket.ReceiveAsync(buffer.AsMemory(), inEnd);
            if (part.MessageType != WebSocketMessageType.Text || text.Length + part.Count > LargestText)
                return null;
            text.Write(buffer, 0, part.Count);
            if (part.EndOfMessage)
                return Encoding.UTF8.GetString(text.GetBuffer(), 0, (int)text.Length);
        }
    }

    /// <summary>Handles one packet. False ends the connection.</summary>
    async Task<bool> Handle(string inText)
    {
        if (inText is ['4', '0', ..])
            return await Connect(inText[2..]);
        if (inText is ['4', '2', ..] && guest is not null)
            return await door.MayStay(guest, caller) && await Hear(inText[2..]);
        return inText is not (['1', ..] or ['4', '1', ..]);
    }

    async Task<bool> Connect(string inGreeting)
    {
        if (guest is not null)
            return true;
        guest = await door.Authorize(inGreeting, caller);
        if (guest is null)
        {
            await Send("""44{"message":"unauthorized"}""");
            return false;
        }
        rooms.Join(guest.Room, this);
        await Send($$"""40{"sid":"{{NewId()}}"}""");
        return true;
    }

    async Task<bool> Hear(string inEvent)
    {
        // A number before the JSON array asks for an acknowledgement.
        var start = inEvent.IndexOf('[');
        if (start < 0)
            return false;
        try
        {
            using var parts = JsonDocument.Parse(inEvent[start..]);
            var values = parts.RootElement.EnumerateArray().Select(value => value.ValueKind == JsonValueKind.String ? value.GetString()! : "").ToList();
            var argument = values.ElementAtOrDefault(1) ?? "";
            // The message is only forwarded: the device stores it with a separate request.
            if (values.FirstOrDefault() == "new message" && argument.Trim() != "" && argument.Length <= ChatLimits.MessageLength)
                await rooms.SendMessage(guest!.Room, argument, guest.Room.Id, guest.Support);
        }
        catch (Exception fault) when (fault is JsonException or InvalidOperationException)
        {
            return false;
        }
        if (start > 0 && inEvent[..start].All(char.IsAsciiDigit))
            await Send($"43{inEvent[..start]}[]");
        return true;
    }

    async Task Close()
    {
        try
        {
            using var soon = new CancellationTokenSource(TimeSpan.FromSeconds(1));
            if (socket.State is WebSocketState.Open or WebSocketState.CloseReceived)
                await socket.CloseOutputAsync(WebSocketCloseStatus.NormalClosure, null, soon.Token);
        }
        catch (Exception fault) when (fault is WebSocketException or OperationCanceledException)
        {
            socket.Abort();
        }
    }

    static string NewId() => Base64Url.EncodeToString(RandomNumberGenerator.GetBytes(15));
}
