/*
 * Turns catalogue keys into objects or additive scenes and reports the outcome through events.
 * Instantiate finishes within the call, while InstantiateScene reports from a completion callback,
 * so listeners must be attached before either is called.
 */
namespace Norvel.App;

/// <summary>Creates one object, or loads one additive scene, from the asset catalogue. Each request needs a new loader.</summary>
public sealed class AssetLoader<T> where T : class
{
    public event Action<T>? OnComplete;
    public event Action<Scene>? OnCompleteLoadScene;
    public event Action<string>? OnFailed;

    /// <summary>Creates the object, and raises <see cref="OnComplete"/> or <see cref="OnFailed"/> before the method returns.</summary>
    public void Instantiate(string? assetReference, SceneObject? inParent)
    {
        // Stands outside the try block, so a null or empty key throws to the caller and doesn't
        // raise OnFailed.
        if (string.IsNullOrEmpty(assetReference)) throw new ArgumentException(ExceptionHandler.NullReference("asset reference"));
        T wanted;
        try
        {
            var made = GameHost.Current.Assets.Create(assetReference, inParent);
            if (made is IAsset asset) asset.reference = assetReference;
            made.Rect.Scale = System.Numerics.Vector2.One;
            // T may be the type of the created object itself or of a component on it. If neither
            // fits, the exception is caught below and ends in OnFailed.
            wanted = made as T ?? made.Get<T>() ?? throw new InvalidOperationException($"{assetReference} has no {typeof(T).Name}");
        }
        catch (Exception error)
        {
            GameHost.Current.Log.Exception(error);
            OnFailed?.Invoke(error.Message);
            return;
        }
        // Raised outside the try block, so an exception in a listener reaches the caller and isn't
        // reported as a failed load.
        OnComplete?.Invoke(wanted);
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
