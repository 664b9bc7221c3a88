namespace Norvel.Engine;

/// <summary>Loads everything that has a text key: scenes, prefabs and tables built by code, pictures and clips from files.</summary>
public sealed partial class AssetCatalogue
{
    readonly GameHost host;
    readonly Dictionary<string, Action<Builder>> scenes = [];
    readonly Dictionary<string, Func<Builder, Component>> prefabs = [];
    readonly Dictionary<string, Func<object>> tables = [];
    readonly Dictionary<string, float> delays = [];
    readonly Dictionary<string, string> failures = [];
    readonly List<AssetOperation> pending = [];

    internal AssetCatalogue(GameHost inHost) => host = inHost;

    public void AddScene(string inKey, Action<Builder> inLayout) => scenes[inKey] = inLayout;
    /// <param name="inLayout">Builds one root object and returns its main component.</param>
    public void AddPrefab(string inKey, Func<Builder, Component> inLayout) => prefabs[inKey] = inLayout;
    public void AddTable(string inKey, Func<object> inTable) => tables[inKey] = inTable;
    public bool Has(string inKey) => scenes.ContainsKey(inKey) || prefabs.ContainsKey(inKey) || tables.ContainsKey(inKey);

    internal bool HasPending => pending.Count > 0;

    /// <summary>For tests: loading this key takes at least this many seconds.</summary>
    public void Delay(string inKey, float inSeconds) => delays[inKey] = inSeconds;
    /// <summary>For tests: loading this key fails with this error. An empty text lets it succeed again.</summary>
    public void Fail(string inKey, string inError)
    {
        if (inError.Length == 0) failures.Remove(inKey);
        else failures[inKey] = inError;
    }

    /// <summary>
    /// Loads a scene in place of all others. With <paramref name="inHold"/> the old scene runs on until <see cref="SceneLoad.Activate"/> is called.
    /// </summary>
    public SceneLoad LoadScene(string inKey, bool inHold = false) => LoadScene(inKey, false, inHold);
    public AssetOperation<Scene> LoadAdditiveScene(string inKey) => LoadScene(inKey, true, false).Operation;

    SceneLoad LoadScene(string inKey, bool inAdditive, bool inHold)
    {
        var operation = Begin<Scene>(inKey);
        var load = new SceneLoad(operation);
        var entered = false;
        void Enter()
        {
            var scene = new Scene(inKey);
            host.Scenes.Change(scene, scenes[inKey], inAdditive, fault =>
            {
                if (fault == null) operation.Succeed(scene);
                else operation.Fail(fault.Message);
                entered = true;
            });
        }
        var ready = operation.IsReady!;
        var asked = false;
        operation.IsReady = () =>
        {
            if (operation.IsDone) return true;
            if (entered) return true;
            if (asked || !ready()) return false;
            asked = true;
            operation.Fraction = 0.9f;
            load.IsReady = true;
            if (inHold) { load.Activation = Enter; load.RaiseReady(); }
            else Enter();
            return false;
        };
        if (!scenes.ContainsKey(inKey)) operation.Fail($"No scene has the key {inKey}");
        return load;
    }

    /// <summary>Builds an object under a parent, and returns its main component.</summary>
    public Component Create(string inKey, SceneObject? inParent)
    {
        if (failures.TryGetValue(inKey, out var error)) throw new InvalidOperationException(error);
        return prefabs.TryGetValue(inKey, out var layout) ? host.Build(inParent, layout) : throw new KeyNotFoundException($"No object has the key {inKey}");
    }

    public AssetOperation<object> LoadTable(string inKey)
    {
        var operation = Begin<object>(inKey);
        if (!tables.TryGetValue(inKey, out var table)) operation.Fail($"No table has the key {inKey}");
        else operation.Finish = () => operation.Succeed(table());
        return operation;
    }

    /// <summary>Wraps a task in an operation, which completes on the main thread like all other operations.</summary>
    public AssetOperation<T> Wrap<T>(string inKey, Func<AssetOperation<T>, Task<T>> inWork) where T : class
    {
        var operation = Begin<T>(inKey);
        if (operation.IsDone) return operation;
        var task = Start(inWork, operation);
        task.ContinueWith(_ => host.Main.Post(static () => { }), TaskScheduler.Default);
        var ready = operation.IsReady!;
        operation.IsReady = () => ready() && task.IsCompleted;
        operation.Finish = () =>
        {
            if (task.IsCompletedSuccessfully) operation.Succeed(task.Result);
            else operation.Fail(task.Exception?.InnerException?.Message ?? "Stopped");
        };
        return operation;
    }

    // Async, so that an exception before the task's first await fails the operation and isn't thrown to the caller.
    static async Task<T> Start<T>(Func<AssetOperation<T>, Task<T>> inWork, AssetOperation<T> inOperation) where T : class => await inWork(inOperation);

    AssetOperation<T> Begin<T>(string inKey) where T : class
    {
        var due = host.Clock.Seconds + delays.GetValueOrDefault(inKey);
        var operation = new AssetOperation<T> { Key = inKey, IsReady = () => host.Clock.Seconds >= due };
        if (failures.TryGetValue(inKey, out var error)) operation.Fail(error);
        pending.Add(operation);
        return operation;
    }

    /// <summary>Completes the operations that are ready, in the order in which they began. Returns true when any completed.</summary>
    internal bool Deliver()
    {
        var any = false;
        var count = pending.Count;
        for (var i = 0; i < count; i++)
        {
            var operation = pending[i];
            if (operation.IsDelivered || !operation.IsReady!()) continue;
            if (!operation.IsDone)
            {
                try { operation.Finish?.Invoke(); }
                catch (Exception error)
                {
                    host.Log.Exception(error);
                    operation.Error = error.Message;
                    operation.Status = AssetStatus.Failed;
                }
            }
            any = true;
            operation.RaiseCompleted(host);
            operation.IsDelivered = true;
        }
        if (any) pending.RemoveAll(static o => o.IsDelivered);
        return any;
    }
}
