using System.Text.Json;

namespace Norvel.Backend.Chat;

/// <summary>Who has come in, and which agent answers.</summary>
sealed record Guest(Room Room, int Support);

sealed class Greeting
{
    public string studentId = "", token = "";
}

/// <summary>Decides who may join the chat. Devices are known by their room alone, so guessing it is slowed down.</summary>
sealed class ChatDoor(Site site)
{
    const int MostRefusals = 10;
    static readonly TimeSpan Window = TimeSpan.FromMinutes(1);

    readonly Queue<DateTime> refusals = [];

    public Guest? Admit(string inGreeting)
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
            ? site.Store.Do(db => Find(db, id, greeting)) : null;
        if (guest is null)
            lock (refusals)
                // Whoever knocks at a closed door must not keep it closed.
                if (!IsClosed())
                    refusals.Enqueue(site.Clock.Now);
        return guest;
    }

    Guest? Find(Db inDb, int inId, Greeting inGreeting)
    {
        var support = Conversations.SupportId(inDb);
        var owner = Tokens.Owner(inDb, site.Clock.Now, inGreeting.token);
        if (owner is { role: Role.Parent } && (owner.id == inId || Pupils.Find(inDb, owner.id, inId) is not null))
            return new(new(inId), support);
        return inGreeting.studentId == inGreeting.token && !IsClosed() && Conversations.OfRoom(inDb, inId) is not null ? new(new(inId), support) : null;
    }

    bool IsClosed()
    {
        lock (refusals)
        {
            while (refusals.TryPeek(out var oldest) && oldest + Window < site.Clock.Now)
                refusals.Dequeue();
            return refusals.Count >= MostRefusals;
        }
    }
}
