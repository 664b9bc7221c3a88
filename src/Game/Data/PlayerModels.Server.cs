using Norvel.Server;

namespace Norvel.Data;

partial class PlayerModels
{
    /// <summary>A new one takes its place once it is confirmed, and when a pupil enters.</summary>
    public GainsReport report = new();

    /// <summary>Reports the pupil's counters. Gains that didn't arrive are reported the next time.</summary>
    /// <param name="inSkipLock">The pupil goes on meanwhile.</param>
    public void UpdateAchievements(Action<string>? callBack = null, bool inSkipLock = false)
    {
        if (currentStudent is not { } pupil || achievements is not { } counters) return;
        if (report.IsOut)
        {
            report.Then(() => UpdateAchievements(callBack, inSkipLock));
            return;
        }
        var sent = report = report.Again();
        // What an earlier start left over and nobody confirmed is still in there.
        sent.GiveBack(counters);
        sent.Take(counters);
        var time = counters.timeIncrement;
        var request = DataBaseManager.CreatePostRequest(ApiList.UpdateAchievements(pupil.id));
        request.form = counters.ToForm();
        request.form.Add("report", sent.number);
        request.isSilent = true;
        DataBaseManager.LogRequestBody(request);
        sent.Leave();
        DataBaseManager.SendRequest(request, reply =>
        {
            var isCurrent = report == sent;
            if (isCurrent)
            {
                report = new GainsReport();
                counters.SetReportedTime(time);
            }
            callBack?.Invoke(reply);
            if (isCurrent) sent.End();
        }, _ =>
        {
            // Who enters reports what the device has kept.
            if (report != sent) return;
            sent.GiveBack(achievements ?? counters);
            sent.End();
        }, inSkipLock);
    }
}
