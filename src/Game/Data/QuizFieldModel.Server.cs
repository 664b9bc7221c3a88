using Norvel.Server;

namespace Norvel.Data;

partial class QuizFieldModel
{
    /// <summary>Creates this field on the server; the callback hears the stored record.</summary>
    public void CreateNewField(Action<string>? callback, Action? inFailed = null)
    {
        var request = DataBaseManager.CreatePostRequest(GetUri(true));
        request.form = ToForm();
        DataBaseManager.LogRequestBody(request);
        DataBaseManager.SendRequest(request, callback, error =>
        {
            DataLog.Error("error occured while Adding quiz field : " + error);
            inFailed?.Invoke();
        });
    }
}
