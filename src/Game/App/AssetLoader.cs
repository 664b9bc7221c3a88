namespace Norvel.App;

/// <summary>Creates one object, or loads one additive scene, from the asset catalogue. Each request needs a new loader.</summary>
public sealed class AssetLoader<T> where T : class
{
    public event Action<T>? OnComplete;
    public event Action<Scene>? OnCompleteLoadScene;
    public event Action<string>? OnFailed;

    public void Instantiate(string? assetReference, SceneObject? inParent)
    {
        if (string.IsNullOrEmpty(assetReference)) throw new ArgumentException(ExceptionHandler.NullReference("asset reference"));
        var host = GameHost.Current;
        host.Assets.Instantiate(assetReference, inParent).OnCompleted += load =>
        {
            if (load.Result is not { } made)
            {
                OnFailed?.Invoke(load.Error);
                return;
            }
            if (made is IAsset asset) asset.reference = assetReference;
            made.Rect.Scale = System.Numerics.Vector2.One;
            if ((made as T ?? made.Get<T>()) is not { } wanted)
            {
                OnFailed?.Invoke($"{assetReference} has no {typeof(T).Name}");
                return;
            }
            OnComplete?.Invoke(wanted);
        };
    }

    public void InstantiateScene(string assetName)
    {
        var host = GameHost.Current;
        host.Assets.LoadAdditiveScene(assetName).OnCompleted += load =>
        {
            if (load.Result is { } scene)
            {
                host.Log.Info("Scene loaded successfully");
                OnCompleteLoadScene?.Invoke(scene);
                return;
            }
            host.Log.Error($"Failed to load Scene: {assetName}");
            OnFailed?.Invoke(load.Error);
        };
    }

    public void UnloadScene(Scene sceneHandle)
    {
        GameHost.Current.Scenes.Unload(sceneHandle);
        Application.ClearLists();
    }
}
