using System.Text.Json;
using Norvel.App;
using Norvel.Server;

namespace Norvel.Editor.Tree;

/// <summary>Sends what the forms of the tree ask for.</summary>
public abstract class TreeDataSystem : AppSystem
{
    protected static EditorModels Models => Application.GetEditorModel()!;

    /// <summary>Whoever types while something loads can go on.</summary>
    /// <param name="inDone">Gets the answer, and nothing when there is none that can be used.</param>
    protected void Send<T>(RestRequest inRequest, Action<T?> inDone) where T : class
    {
        void Fail(string inError)
        {
            Host.Log.Error("//. Error Occured " + inError);
            inDone(null);
        }
        if (inRequest.form.Count > 0) DataBaseManager.LogRequestBody(inRequest);
        DataBaseManager.SendRequestGeneric<T>(inRequest, reply =>
        {
            T? answer;
            try { answer = reply.Record; }
            catch (JsonException error)
            {
                Fail(error.Message);
                return;
            }
            if (answer == null || answer is AppModel record && record.GetId() <= 0) Fail("The answer holds no record");
            else inDone(answer);
        }, (error, _) => Fail(error), inRequest.method == "GET");
    }

    /// <summary>For what changes the tree: it follows once the back-end has it. What is chosen there stays, for the author may have gone on.</summary>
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

    public override void ReleaseReferences() { }
}
