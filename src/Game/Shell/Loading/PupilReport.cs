using System.Runtime.InteropServices;
using Norvel.Engine;
using Norvel.Server;

namespace Norvel.Shell.Loading;

/// <summary>Tells the back-end that a pupil came in, and on what device. Nothing depends on the answer.</summary>
static class PupilReport
{
    public static void Send(int inPupilId, Action inThen)
    {
        var request = DataBaseManager.CreatePostRequest(ApiList.TrackStudentLogin(inPupilId));
        request.form.Add("device", RuntimeInformation.OSDescription);
        request.form.Add("appVersion", typeof(PupilReport).Assembly.GetName().Version?.ToString(3) ?? "1.0.0");
        request.isSilent = true;
        DataBaseManager.SendRequest(request, reply =>
        {
            if (App.Application.Parameters.enableDebug) GameHost.Current.Log.Info("Student login registered: " + reply);
            inThen();
        }, error =>
        {
            GameHost.Current.Log.Error("Student login registration failed: " + error);
            inThen();
        }, skipLock: true);
    }
}
