using System.Text.Json;
using Norvel.App;
using Norvel.Server;

namespace Norvel.Editor.Tree;

/// <summary>The base of systems that read and change the content tree.</summary>
public abstract class TreeDataSystem : AppSystem
{
    protected new static EditorModels Models => Application.GetEditorModel()!;

    /// <summary>Sends a request. A GET request doesn't lock the screen, so that the author can go on typing.</summary>
    /// <param name="inDone">Called with the content of the response, or with null if there is none or it can't be used.</param>
    protected void Send<T>(RestRequest inRequest, Action<T?> inDone) where T : class
    {
        DataBaseManager.SendRequest(inRequest, RecordIn<T>, inDone, error =>
        {
            Host.Log.Error("//. Error Occured " + error);
            inDone(null);
        }, inRequest.method == "GET");
    }

    static T RecordIn<T>(string inReply) where T : class
    {
        var (isNew, envelope) = DataBaseManager.IsNewResponseFormat<T>(inReply);
        var answer = isNew ? envelope!.data : Json.Read<T>(inReply);
        return answer == null || answer is AppModel record && record.GetId() <= 0 ? throw new JsonException("The answer holds no record") : answer;
    }

    /// <summary>
    /// Sends a change. Once the back-end has stored it, the records of the tree are updated. This doesn't change what
    /// is chosen in the tree, because the author may have gone to another place meanwhile.
    /// </summary>
    protected void Store<T>(RestRequest inRequest, string inSuccess, Action<T> inTake, Action<T?> inDone) where T : AppModel =>
        Send<T>(inRequest, record =>
        {
            if (record != null)
            {
                Host.Log.Info(inSuccess);
                inTake(record);
            }
            inDone(record);
        });

    /// <summary>Loads the levels again when one was created or changed, because the back-end may have given others a new number.</summary>
    protected void LoadLevels(bool inIsChanged, Action inDone)
    {
        if (!inIsChanged)
        {
            inDone();
            return;
        }
        var request = DataBaseManager.CreateGetRequest(ApiList.Level());
        (request.sort, request.isNowOrNever) = (RequestSort.Silent, true);
        Send<List<LevelModel>>(request, levels =>
        {
            if (levels != null) Models.levels = levels;
            inDone();
        });
    }

    public override void ReleaseReferences() { }
}
