namespace Norvel.Backend.Requests;

/// <summary>Requests for everything around the lessons: achievements, rewards, competitions and notifications.</summary>
static class HubRequests
{
    public static void Map(Api inApi)
    {
        inApi.Get("/v3/students/{s}/achievements", Rights.OwnPupil, call => Counters.ForDevice(call, call.Pupil.id));
        inApi.PostList("/v2/students/{s}/achievements", Rights.OwnPupil, "gains", Json.Shared.Gain, static (call, gains) => Counters.Report(call, call.Pupil.id, gains));
        inApi.Get("/v2/students/{s}/reward-categories", Rights.OwnPupil, Rewards.Offered);
        inApi.Get("/v2/students/{s}/competitions", Rights.OwnPupil, call => Contests.Of(call, call.Pupil));
        inApi.Get("/v2/students/{s}/competitions/{id}", Rights.OwnPupil, Competition);
        inApi.Get("/v2/students/{s}/in-app-notifications", Rights.OwnPupil, Notifications);
        inApi.Post("/v2/students/{s}/in-app-notifications/{id}/seen", Rights.OwnPupil, See);
    }

    /// <summary>
    /// Stores that the pupil has seen a notification. Its gift belongs to the device that reported this first, also when that device
    /// repeats the request.
    /// </summary>
    static Sighting See(Call inCall)
    {
        // The device sends a name of its own, which stays the same when the parent signs in again.
        var sight = new { pupil = inCall.Pupil.id, id = inCall.Id("id"), device = Tokens.Hash(inCall.Form.Text("device")) };
        inCall.Db.Execute("""
            INSERT OR IGNORE INTO seenNotifications (pupilId, notificationId, device)
            SELECT @pupil, id, @device FROM documents WHERE kind = 'notifications' AND id = @id
            """, sight);
        return new() { first = inCall.Db.First<bool>("SELECT device = @device FROM seenNotifications WHERE pupilId = @pupil AND notificationId = @id", sight) };
    }

    static CompetitionUpdate Competition(Call inCall)
    {
        var id = inCall.Id("id");
        var competition = Contests.All(inCall).Find(competition => competition.id == id) ?? throw Refused.NotFound();
        return new() { currentCompetitionData = Contests.Rank(inCall, competition, inCall.Pupil), currentCompetition = competition };
    }

    static List<Notification> Notifications(Call inCall)
    {
        var seen = inCall.Db.Query<int>("SELECT notificationId FROM seenNotifications WHERE pupilId = @id", new { inCall.Pupil.id });
        var notifications = Documents.All(inCall, Documents.Notifications, Json.Shared.Notification);
        foreach (var notification in notifications)
            notification.isSeen = seen.Contains(notification.id);
        notifications.Reverse();
        return notifications;
    }
}
