using System.Text.Json.Nodes;

namespace Norvel.Backend.Chat;

/// <summary>Everything that uses open sockets: the support chat and push messages.</summary>
sealed class ChatCenter : IDisposable
{
    readonly CancellationTokenSource stop = new();
    readonly Rooms rooms = new();
    readonly PushDevices devices = new();
    readonly ChatDoor door;
    readonly Site site;

    public ChatCenter(Site inSite)
    {
        site = inSite;
        door = new(inSite);
        Support = new(inSite, rooms, stop.Token);
    }

    public Support Support { get; }

    /// <summary>Handles requests for a socket and passes all others on.</summary>
    public async Task Pass(HttpContext inContext, RequestDelegate inNext)
    {
        var isChat = inContext.Request.Path.StartsWithSegments("/socket.io");
        if (!isChat && inContext.Request.Path != "/push")
        {
            await inNext(inContext);
            return;
        }
        var token = inContext.Request.Query["token"].ToString();
        if (!inContext.WebSockets.IsWebSocketRequest || (isChat ? inContext.Request.Query["EIO"] != "4" : token == ""))
        {
            await Reply.Send(inContext, 400, null);
            return;
        }
        if (!isChat)
        {
            await devices.Connect(token, inContext, stop.Token);
            return;
        }
        using var socket = await inContext.WebSockets.AcceptWebSocketAsync();
        // A client that has disconnected may have left thousands of packets behind.
        using var end = CancellationTokenSource.CreateLinkedTokenSource(stop.Token, inContext.RequestAborted);
        await new ChatSocket(socket, rooms, door, new(Call.SenderOf(inContext), site.AskerOf(inContext)), site.Clock.Source).Run(end.Token);
    }

    /// <summary>Sends a push message to all devices of a parent. The message contains a token that signs in only the first device that uses it.</summary>
    public async Task Push(int inParent, JsonObject inPairs)
    {
        var tokens = await site.Do(Site.Server, db =>
        {
            inPairs["authToken"] = Tokens.IssueOneTime(db, Clock.Text(site.Clock.Now), inParent);
            return db.Query<string>("SELECT token FROM pushTokens WHERE userId = @inParent", new { inParent });
        });
        await devices.Send(tokens, inPairs);
    }

    public void Dispose() => stop.Cancel();
}
