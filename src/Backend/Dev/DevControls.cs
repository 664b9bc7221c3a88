/*
 * Lets tests steer and inspect the running server. Pass sends requests under /dev to Answer once
 * their key matches, and all others through the log and then the faults. Answer reads the body and
 * turns malformed input into a 400, while Do picks the action by method and path. Requests under
 * /dev reach neither the log nor the faults, so a test can still clear a fault that hits every
 * path.
 */
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Norvel.Backend.Dev;

/// <summary>Controls for tests under /dev/. They exist only when a key is configured, and return 404 to callers that don't send it.</summary>
sealed class DevControls(Site site, string key)
{
    readonly Faults faults = new();
    readonly RequestLog log = new();

    public async Task Pass(HttpContext inContext, RequestDelegate inNext)
    {
        // Whole segments are compared: "/dev/faults" leaves "/faults" in control, while "/device"
        // doesn't match. The log encloses the faults, so that requests which a fault refuses or
        // cuts are logged too.
        if (!inContext.Request.Path.StartsWithSegments("/dev", out var control))
            await log.Pass(inContext, context => faults.Pass(context, inNext));
        else if (Knows(inContext.Request.Headers["X-Dev-Key"].ToString()))
            await Answer(inContext, inContext.Request.Method + " " + control);
        else
            inContext.Response.StatusCode = 404;
    }

    /// <summary>
    /// For keys of equal length, the time taken doesn't depend on where they differ, so it doesn't
    /// tell how much of a guess fits.
    /// </summary>
    bool Knows(string inKey) => CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(inKey), Encoding.UTF8.GetBytes(key));

    async Task Answer(HttpContext inContext, string inRequest)
    {
        try
        {
            using var reader = new StreamReader(inContext.Request.Body);
            var body = await reader.ReadToEndAsync();
            // An empty body counts as "{}", so that POST /faults without one adds a fault with the
            // default values.
            var (status, data) = await Do(inRequest, inContext.Request, body == "" ? "{}" : body);
            await Reply.Send(inContext, status, data);
        }
        catch (Exception fault) when (fault is JsonException or InvalidOperationException or FormatException)
        {
            await Reply.Send(inContext, 400, null);
        }
    }

    async Task<(int Status, object? Data)> Do(string inRequest, HttpRequest inHttp, string inBody)
    {
        switch (inRequest)
        {
            case "POST /faults":
                faults.Add(JsonSerializer.Deserialize(inBody, Json.Shared.Fault)!);
                return (200, null);
            case "GET /faults":
                return (200, faults.Left);
            case "DELETE /faults":
                faults.Clear();
                return (200, null);
            case "GET /requests":
                // Entries are numbered from 1, so a missing or unreadable "after" returns all that
                // are kept.
                return (200, log.After(int.TryParse(inHttp.Query["after"], CultureInfo.InvariantCulture, out var after) ? after : 0));
            case "GET /sms":
                return (200, await site.Do(Site.Server, db => db.Query<Sms>("SELECT * FROM sms ORDER BY id")));
            case "POST /clock":
                // Shifts add up: two calls with 60 move the clock by 120 seconds, and a negative
                // number moves it back.
                site.Clock.Shift += TimeSpan.FromSeconds(JsonNode.Parse(inBody)!["addSeconds"]!.GetValue<double>());
                return (200, null);
            case "POST /config":
                await site.Do(Site.Server, db => Configure(db, JsonNode.Parse(inBody)!.AsObject()));
                return (200, null);
            case "POST /support":
                var answer = JsonNode.Parse(inBody)!;
                // A userId wins over a roomId, which is looked up only without one.
                var talker = answer["userId"] is { } user ? new Talker(user.GetValue<int>(), null)
                    : await site.Do(Site.Server, db => Conversations.OfRoom(db, answer["roomId"]!.GetValue<int>()));
                if (talker is null)
                    return (404, null);
                await site.Chat.Support.Answer(talker, answer["message"]!.GetValue<string>());
                return (200, null);
            case "POST /push":
                var push = JsonNode.Parse(inBody)!.AsObject();
                var parent = push["parentId"]!.GetValue<int>();
                push.Remove("parentId");
                await site.Chat.Push(parent, push);
                return (200, null);
            default:
                return (404, null);
        }
    }

    static void Configure(Db inDb, JsonObject inChanges)
    {
        var settings = JsonNode.Parse(Documents.One(inDb, Documents.Settings, 0)?.Text ?? "{}")!.AsObject();
        // Settings that aren't named keep their values. The copy is needed because a JSON node
        // can't have two parents.
        foreach (var (name, value) in inChanges)
            settings[name] = value?.DeepClone();
        Documents.Set(inDb, Documents.Settings, 0, settings.ToJsonString(Json.Shared.Options));
    }
}

sealed class Sms
{
    public string phone = "", purpose = "", code = "", sentAt = "";
}
