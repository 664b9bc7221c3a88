using Norvel.Server;

namespace Norvel.Data;

partial class QuestionModel
{
    /// <summary>Saves the question; the callback hears the stored record, and nothing when that failed.</summary>
    public void UpdateDataBase(Action<string>? callBack)
    {
        var request = DataBaseManager.CreatePutRequest(ApiList.UpdateQuestion(id));
        request.form = ToForm();
        DataBaseManager.SendRequest(request, callBack, error => DataLog.Info("request error :  " + error));
        DataBaseManager.LogRequestBody(request);
    }
}
