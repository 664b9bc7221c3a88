using Norvel.Server;

namespace Norvel.Data;

partial class LabelModel
{
    /// <summary>Deletes the tag, also from all questions that have it.</summary>
    public void DeleteTag(Action? callBack)
    {
        var request = DataBaseManager.CreateDeleteRequest(ApiList.UpdateLabel(id));
        DataBaseManager.SendRequest(request, _ => callBack?.Invoke(), error => DataLog.Error("request error :  " + error));
    }
}
