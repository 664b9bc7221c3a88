using System.Runtime.InteropServices;
using Norvel.App;
using Norvel.App.Loading;
using Norvel.Server;

namespace Norvel.Shell.Loading;

/// <summary>Tells the back-end that a pupil came in, and on what device. Nothing depends on the answer.</summary>
static class PupilReport
{
    /// <summary>Done when there is an answer, whatever it says.</summary>
    public static ICommand Command(int inPupilId, AddressableScenesList inTarget)
    {
        ActionCommand? report = null;
        return report = new ActionCommand(() => Send(inPupilId, report!.MarkAsDone), inTarget, externalDone: true);
    }

    static void Send(int inPupilId, Action inThen)
    {
        var request = DataBaseManager.CreatePostRequest(ApiList.TrackStudentLogin(inPupilId));
        request.form.Add("device", RuntimeInformation.OSDescription);
        request.form.Add("appVersion", typeof(PupilReport).Assembly.GetName().Version?.ToString(3) ?? "1.0.0");
        request.isSilent = true;
        DataBaseManager.SendRequest(request, reply =>
        {
            if (Application.Parameters.enableDebug) GameHost.Current.Log.Info("Student login registered: " + reply);
            inThen();
        }, error =>
        {
            GameHost.Current.Log.Error("Student login registration failed: " + error);
            inThen();
        }, skipLock: true);
    }
}
