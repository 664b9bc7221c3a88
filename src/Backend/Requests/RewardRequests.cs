/*
 * Routes single and bulk reward requests through the same two handlers, which look the ids up with
 * Known before they change anything, while Gain adds earned amounts to the counters directly.
 */
namespace Norvel.Backend.Requests;

/// <summary>Requests for rewards. The device decides when a reward is unlocked, because its counters are more recent; the server pays each reward once.</summary>
static class RewardRequests
{
    public static void Map(Api inApi)
    {
        inApi.Post("/v2/students/{s}/reward/{id}/attach", Rights.OwnPupil, call => Unlock(call, [call.Id("id")]));
        // The list's form key is "reward" here but "rewardsId" for collecting.
        inApi.Post("/v2/students/{s}/reward/attach", Rights.OwnPupil, call => Unlock(call, call.Form.Numbers("reward")));
        inApi.Post("/v2/students/{s}/reward/{id}/collect", Rights.OwnPupil, call => Collect(call, [call.Id("id")]));
        inApi.Post("/v2/students/{s}/reward/collect", Rights.OwnPupil, call => Collect(call, call.Form.Numbers("rewardsId")));
        inApi.Put("/v2/userAccomplishments", Rights.Parent, Gain);
    }

    /// <summary>
    /// Filters the pupil's reward list by the ids instead of looping over the ids, so unknown ids
    /// are skipped without an error and repeated ones count once: [7, 7, 9999] gives reward 7 once,
    /// if 9999 doesn't exist.
    /// </summary>
    static IEnumerable<Reward> Known(Call inCall, List<int> inIds) =>
        Rewards.Of(inCall, Counters.Read(inCall.Db, inCall.Pupil.id)).SelectMany(category => category.rewards).Where(reward => inIds.Contains(reward.id));

    static object? Unlock(Call inCall, List<int> inIds)
    {
        foreach (var reward in Known(inCall, inIds))
            Rewards.Unlock(inCall, inCall.Pupil.id, reward.id);
        return null;
    }

    static Collection Collect(Call inCall, List<int> inIds)
    {
        foreach (var reward in Known(inCall, inIds))
            Rewards.Collect(inCall, inCall.Pupil.id, reward);
        // Read after the loop, so that the device gets the counters as they are after collecting.
        return new() { achievement = Counters.ForDevice(inCall, inCall.Pupil.id) };
    }

    static Achievements Gain(Call inCall)
    {
        // The path names no pupil, so the one last set for this token is used, and only if it
        // belongs to this parent.
        var pupil = Pupils.Find(inCall.Db, inCall.User.id, Tokens.CurrentPupil(inCall)) ?? throw Refused.Conflict();
        Counters.Gain(inCall, pupil.id, Counters.Amount(inCall.Form, "donuts"), Counters.Amount(inCall.Form, "cakes"), Counters.Amount(inCall.Form, "coins"));
        return Counters.ForDevice(inCall, pupil.id);
    }
}
