/*
 * Maps the routes of the support chat onto Conversations, and stores the push tokens that
 * ChatCenter.Push reads. The private Map runs once each for pupils, parents and devices, and gives
 * each the same three routes: read, write and mark as seen. They differ in path, rights and the
 * function that finds the Talker. Staff routes name a conversation by its id instead.
 */
namespace Norvel.Backend.Chat;

/// <summary>The requests of the support chat, for pupils, parents and devices without a signed-in user, and for the teachers who answer them.</summary>
static class ChatRequests
{
    const int LongestDeviceId = 100;

    public static void Map(Api inApi)
    {
        Map(inApi, "/v3/students/{s}/support/conversation", "/{id}/mark-seen", Rights.OwnPupil, call => Talker.Of(call.Pupil));
        Map(inApi, "/v3/support/conversation", "/{id}/mark-seen", Rights.Parent, call => Talker.Of(call.User));
        Map(inApi, "/v3/devices/{u}/support/conversation", "/mark-seen", Rights.Public, call =>
        {
            // Runs for each of the three device routes, before the id is checked, so refused ids
            // count too.
            call.Site.Allowance?.Take(call.Sender, call.Form);
            // An id of 100 characters passes; 101 or a missing one is refused.
            return call.PathText("u") is { Length: <= LongestDeviceId } device ? new(0, device) : throw Refused.Value();
        });
        inApi.Get("/v3/support/conversations", Rights.Staff, static call => Conversations.Talks(call.Db));
        inApi.Get("/v3/support/conversations/{id}", Rights.Staff, Conversations.OpenForStaff);
        inApi.Post("/v3/support/conversations/{id}", Rights.Staff, static call =>
        {
            Conversations.AnswerAsStaff(call);
            return null;
        });
        inApi.Post("/v3/support/conversations/{id}/settle", Rights.Staff, static call =>
        {
            Conversations.SettleAsStaff(call);
            return null;
        });
        inApi.Post("/v2/push-notifications/subscribe", Rights.Parent, call =>
        {
            call.Db.Execute("INSERT OR REPLACE INTO pushTokens (token, userId) VALUES (@token, @id)", new { token = call.Form.Text("token"), call.User.id });
            return null;
        });
    }

    static void Map(Api inApi, string inPath, string inSeen, Rights inRights, Func<Call, Talker> inTalker)
    {
        inApi.Get(inPath, inRights, call => Conversations.Open(call, inTalker(call)));
        inApi.Post(inPath, inRights, call =>
        {
            // Found once and captured below, because a second inTalker call would charge a
            // device's allowance again.
            var talker = inTalker(call);
            // Write returns false for a number that is already stored, so a resent message doesn't
            // trigger AnswerSoon twice.
            if (Conversations.Write(call, talker, call.Form.Text("message"), call.Form.Text("number", "")))
                call.Afterwards = () => call.Site.Chat.Support.AnswerSoon(talker, call.Locale);
            return null;
        });
        inApi.Post(inPath + inSeen, inRights, call =>
        {
            // Device paths have no {id}, so null makes MarkSeen skip its comparison; otherwise id
            // 8 is refused as not found if the talker's conversation is 7.
            Conversations.MarkSeen(call, inTalker(call), inSeen.Contains("{id}") ? call.Id("id") : null);
            return null;
        });
    }
}
