using System.Text.Json;

namespace Norvel.Backend.Requests;

/// <summary>Requests that a device sends when it starts, mostly before a user has signed in, and its error reports.</summary>
static class StartRequests
{
    public static void Map(Api inApi)
    {
        inApi.Get("/v3/countries", Rights.Public, call => Documents.All(call, Documents.Countries));
        inApi.Get("/v3/countries/{id}", Rights.Public, call => Documents.Translated(call, Documents.Countries, call.Id("id")) ?? throw Refused.NotFound());
        inApi.Get("/v3/levels", Rights.Optional, Levels.All);
        inApi.Get("/v3/languages", Rights.Public, call => Documents.All(call, Documents.Languages));
        inApi.Get("/v3/languages/{id}/content", Rights.Public, call => Documents.One(call.Db, Documents.UiTexts, call.Id("id")) ?? throw Refused.NotFound());
        inApi.Get("/v3/crash-reports/exceptions/ignored", Rights.Any, call => Documents.All(call, Documents.IgnoredErrors));
        inApi.Get("/v2/getConfig", Rights.Public, Settings);
        inApi.Get("/v3/sever-failed", Rights.Parent, call =>
        {
            // Other requests with GET store nothing new, so they aren't counted.
            call.Site.Allowance?.Take($"family {call.User.id}", call.Form);
            call.Db.Execute("INSERT INTO outages (userId, reportedAt) VALUES (@id, @Now)", new { call.User.id, call.Now });
            return new Message();
        });
        inApi.Post("/v2/logs/store", Rights.Optional, StoreLogs);
    }

    static RawJson Settings(Call inCall) => Documents.Translated(inCall, Documents.Settings, 0) ?? new("{}");

    static object? StoreLogs(Call inCall)
    {
        const int MostPerRequest = 500, MostPerSender = 2000;
        var (user, pupil) = (inCall.Visitor?.id ?? 0, inCall.Form.Number("studentId", 0));
        if (inCall.Visitor is null || Pupils.Find(inCall.Db, inCall.Visitor.id, pupil) is null)
            pupil = 0;
        if (inCall.Visitor is null)
            inCall.Site.Allowance?.Take(inCall.Sender, inCall.Form);
        foreach (var text in inCall.Form.List("logs").Take(MostPerRequest))
        {
            try
            {
                var record = JsonSerializer.Deserialize(text, Json.Shared.LogRecord) ?? new();
                inCall.Db.Execute("INSERT OR IGNORE INTO logs (userId, studentId, record) VALUES (@user, @pupil, @json)",
                    new { user, pupil, json = JsonSerializer.Serialize(record, Json.Shared.LogRecord) });
            }
            catch (JsonException)
            {
                // Nothing is logged here: strangers can send requests, too, and could fill the system's log.
            }
        }
        // All devices without a signed-in user share one limit.
        inCall.Db.Execute("""
            DELETE FROM logs WHERE userId = @user AND id <= (SELECT id FROM logs WHERE userId = @user ORDER BY id DESC LIMIT 1 OFFSET @MostPerSender)
            """, new { user, MostPerSender });
        return null;
    }
}
