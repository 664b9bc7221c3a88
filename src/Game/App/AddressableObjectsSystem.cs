namespace Norvel.App;

/// <summary>Creates dialogs and other objects from the asset catalogue, one after the other.</summary>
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
            // If the screen that needed the object was closed meanwhile, the user gets no message.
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
