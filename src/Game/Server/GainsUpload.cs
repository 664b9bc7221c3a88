namespace Norvel.Server;

public static class GainsUpload
{
    /// <summary>Reports the pupil's counters. Gains that didn't arrive are reported the next time.</summary>
    /// <param name="inSkipLock">The pupil goes on meanwhile.</param>
    /// <param name="inFailed">There was no answer, or none that helps.</param>
    public static void UpdateAchievements(this PlayerModels inModels, Action<string>? callBack = null, bool inSkipLock = false, Action? inFailed = null)
    {
        if (inModels.currentStudent is not { } pupil || inModels.achievements is not { } counters) return;
        if (inModels.report.IsOut)
        {
            inModels.report.Then(() => inModels.UpdateAchievements(callBack, inSkipLock, inFailed));
            return;
        }
        var sent = inModels.report = inModels.report.Again();
        // What an earlier start left over and nobody confirmed is still in there.
        sent.GiveBack(counters);
        sent.Take(counters);
        var seconds = counters.UnreportedTime;
        var request = DataBaseManager.CreatePostRequest(ApiList.UpdateAchievements(pupil.id));
        request.form = counters.ToForm();
        request.form.Add("newTime", seconds);
        request.form.Add("report", sent.number);
        request.isSilent = true;
        DataBaseManager.LogRequestBody(request);
        sent.Leave();
        DataBaseManager.SendRequest(request, reply =>
        {
            var isCurrent = inModels.report == sent;
            if (isCurrent)
            {
                inModels.report = new GainsReport();
                // Counters that came from the server meanwhile have taken the seconds over.
                (inModels.achievements ?? counters).ForgetTime(seconds);
            }
            callBack?.Invoke(reply);
            if (isCurrent) sent.End();
        }, _ =>
        {
            // Who enters reports what the device has kept.
            if (inModels.report != sent) return;
            sent.GiveBack(inModels.achievements ?? counters);
            inFailed?.Invoke();
            sent.End();
        }, inSkipLock);
    }
}
