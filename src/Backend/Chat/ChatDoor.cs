using System.Runtime.InteropServices;
using System.Text.Json;

namespace Norvel.Backend.Chat;

/// <summary>A client that was admitted to the chat: its room, the token that it sent, and the id of the agent who answers.</summary>
sealed record Guest(Room Room, string Token, int Support);

/// <summary>The network address of a socket, and for whom its packets use the database as long as they contain no valid access token.</summary>
sealed record Caller(string Sender, string Asker);

sealed class Greeting
{
    public string studentId = "", token = "";
}

/// <summary>
/// Decides which clients may join the chat, and which may stay. A device without a signed-in user is identified only by its room number, so
/// guessing one is slowed down for each network address.
/// </summary>
sealed class ChatDoor(Site site)
{
    const int MostRefusals = 10;
    static readonly TimeSpan Window = TimeSpan.FromMinutes(1);

    /// <summary>The times of the latest refusals, for each network address.</summary>
    readonly Dictionary<string, Queue<DateTime>> refusals = [];

    public async Task<Guest?> Authorize(string inGreeting, Caller inCaller)
    {
        Greeting greeting;
        try
        {
            greeting = JsonSerializer.Deserialize(inGreeting, Json.Shared.Greeting) ?? new();
        }
        catch (JsonException)
        {
            greeting = new();
        }
        var guest = int.TryParse(greeting.studentId, NumberStyles.None, CultureInfo.InvariantCulture, out var id)
            ? await Do(inCaller, greeting.token, db => Find(db, id, greeting.token, inCaller.Sender)) : null;
        if (guest is null)
            lock (refusals)
                // Refusals while the chat is closed to devices don't count: a client that keeps trying must not keep it closed.
                if (!IsClosed(inCaller.Sender))
                    (CollectionsMarshal.GetValueRefOrAddDefault(refusals, inCaller.Sender, out _) ??= []).Enqueue(site.Clock.Now);
        return guest;
    }

    Guest? Find(Db inDb, int inId, string inToken, string inSender) =>
        IsFamily(inDb, inId, inToken) || (!IsClosed(inSender) && IsDevice(inDb, inId, inToken)) ? new(new(inId), inToken, Conversations.SupportId(inDb)) : null;

    /// <summary>False once the user has set a new password on another device or signed out on this one, or the account or the child was deleted.</summary>
    public Task<bool> MayStay(Guest inGuest, Caller inCaller) =>
        Do(inCaller, inGuest.Token, db => IsFamily(db, inGuest.Room.Id, inGuest.Token) || IsDevice(db, inGuest.Room.Id, inGuest.Token));

    Task<T> Do<T>(Caller inCaller, string inToken, Func<Db, T> inWork) => site.Do(site.Allowance?.Find(inToken) ?? inCaller.Asker, inWork);

    bool IsFamily(Db inDb, int inId, string inToken) =>
        Tokens.Owner(site, inDb, inToken) is { role: Role.Parent } owner && (owner.id == inId || Pupils.Find(inDb, owner.id, inId) is not null);

    static bool IsDevice(Db inDb, int inRoom, string inToken) => inToken == new Room(inRoom).Text && Conversations.OfRoom(inDb, inRoom) is not null;

    bool IsClosed(string inSender)
    {
        lock (refusals)
        {
            if (!refusals.TryGetValue(inSender, out var times))
                return false;
            while (times.TryPeek(out var oldest) && oldest + Window < site.Clock.Now)
                times.Dequeue();
            if (times.Count == 0)
                refusals.Remove(inSender);
            return times.Count >= MostRefusals;
        }
    }
}
