using System.Text.Json;

namespace Norvel.Backend.Chat;

/// <summary>Connects all sockets of one chat user. The number is the user's id, or the room number of a device, which is never a user's id.</summary>
readonly record struct Room(int Id)
{
    public string Text => Id.ToString(CultureInfo.InvariantCulture);
}

sealed class ChatEvent
{
    public string message = "";
    public int senderId, receiverId;
}

sealed class TypingEvent
{
    public string listenerRoomId = "";
}

/// <summary>The open sockets of each room, kept only in memory.</summary>
sealed class Rooms
{
    const int MostSockets = 10;

    readonly Dictionary<Room, List<ChatSocket>> rooms = [];

    public void Join(Room inRoom, ChatSocket inSocket)
    {
        lock (rooms)
        {
            if (!rooms.TryGetValue(inRoom, out var sockets))
                rooms[inRoom] = sockets = [];
            // Each message is sent to all sockets of the room. The oldest one gets no more messages, because its connection may be lost already.
            if (sockets.Count >= MostSockets)
                sockets.RemoveAt(0);
            if (!sockets.Contains(inSocket))
                sockets.Add(inSocket);
        }
    }

    public void Leave(Room inRoom, ChatSocket inSocket)
    {
        lock (rooms)
            if (rooms.TryGetValue(inRoom, out var sockets) && sockets.Remove(inSocket) && sockets.Count == 0)
                rooms.Remove(inRoom);
    }

    public Task SendMessage(Room inRoom, string inText, int inSender, int inReceiver) => Emit(inRoom, "message_sent",
        JsonSerializer.Serialize(new ChatEvent { message = inText, senderId = inSender, receiverId = inReceiver }, Json.Shared.ChatEvent));

    public async Task SendTyping(Room inRoom, bool inIsStart)
    {
        await Emit(inRoom, inIsStart ? "typing_start" : "typing_end");
        await Emit(inRoom, inIsStart ? "client_start_typing" : "client_end_typing",
            JsonSerializer.Serialize(new TypingEvent { listenerRoomId = inRoom.Text }, Json.Shared.TypingEvent));
    }

    async Task Emit(Room inRoom, string inEvent, string? inArgument = null)
    {
        List<ChatSocket> sockets;
        lock (rooms)
            sockets = [.. rooms.GetValueOrDefault(inRoom) ?? []];
        foreach (var socket in sockets)
            await socket.SendEvent($"[\"{inEvent}\"{(inArgument is null ? "" : "," + inArgument)}]");
    }
}
