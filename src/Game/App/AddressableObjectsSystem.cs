namespace Norvel.App;

/// <summary>Makes dialogs and other objects from the catalogue under a parent, one after the other.</summary>
public sealed class AddressableObjectsSystem : AppSystem
{
    readonly Queue<(AddressableObjectsList name, Action<InGameAsset>? callback, SceneObject? parent)> waiting = new();
    bool isLoading;

    public void GetAsset(AddressableObjectsList inObjectName, Action<InGameAsset>? callback, SceneObject? inParent)
    {
        waiting.Enqueue((inObjectName, callback, inParent));
        if (!isLoading) Next();
    }

    void Next()
    {
        isLoading = waiting.TryDequeue(out var next);
        if (!isLoading) return;
        var unlock = Application.Lock();
        var loader = new AssetLoader<InGameAsset>();
        loader.OnFailed += error =>
        {
            unlock();
            // Nobody misses what belonged to a screen that has gone.
            if (next.parent is not { IsDestroyed: true }) Application.FindSystem<IErrorMessages>()?.QuickError($"Loading Asset [{next.name}] Failed !\nError : {error}");
            Next();
        };
        loader.OnComplete += asset =>
        {
            unlock();
            if (next.callback != null) Host.Guard(next.callback, asset);
            Next();
        };
        loader.Instantiate(next.name.ToString(), next.parent);
    }

    public override void ReleaseReferences() => waiting.Clear();
}
