using System.Runtime.InteropServices;
using Norvel.App;
using Norvel.Server;

namespace Norvel.Shell.Loading;

static class PupilReport
{
    /// <summary>Tells the back-end that a pupil has entered, and on what device. Nothing depends on the response.</summary>
    public static void Send(int inPupilId)
    {
        var request = DataBaseManager.CreatePostRequest(ApiList.TrackStudentLogin(inPupilId));
        request.form.Add("device", RuntimeInformation.OSDescription);
        request.form.Add("appVersion", typeof(PupilReport).Assembly.GetName().Version?.ToString(3) ?? "1.0.0");
        request.sort = RequestSort.Silent;
        DataBaseManager.SendRequest(request, static reply => DataLog.Debug("Student login registered: " + reply),
            static error => GameHost.Current.Log.Error("Student login registration failed: " + error));
    }
}
