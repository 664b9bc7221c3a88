using Norvel.App.Loading;

namespace Norvel.App;

/// <summary>Loads secondary screens into the current scene, one after the other. When there are too many, an unneeded one is unloaded.</summary>
public sealed class AddressableScenesSystem : AppSystem
{
    readonly Queue<(AddressableScenesList scene, Action? callback)> sceneLoadQueue = new();
    // The loaded scenes, the oldest first.
    readonly List<(AddressableScenesList name, Scene scene)> loadedScenes = [];
    // The loaded scenes that are built again when they are next opened.
    readonly HashSet<AddressableScenesList> outdated = [];
    bool isLoadingScene;

    public int maxLoadedScene = 40;

    public static AddressableScenesSystem? Instance => GetSystem<AddressableScenesSystem>();

    /// <summary>Calls back when the scene is loaded and its panels and systems are registered. The caller opens the panel itself.</summary>
    public static void OpenScene(AddressableScenesList inObjectName, Action? callback = null)
    {
        // The authoring tool loads no additive scenes: the panels that it needs exist already.
        if (Application.Section == AppSection.Editor || Instance?.IsLoaded(inObjectName) == true)
        {
            callback?.Invoke();
            return;
        }
        if (Instance is not { } instance) return;
        instance.sceneLoadQueue.Enqueue((inObjectName, callback));
        if (!instance.isLoadingScene) instance.ProcessNextScene();
    }

    /// <summary>Lets these screens be built again when they are next opened, because the language has changed. Until then, they stay loaded.</summary>
    public void BuildAnew(params IEnumerable<AddressableScenesList> inNames) => outdated.UnionWith(inNames);

    bool IsLoaded(AddressableScenesList inName) => !outdated.Contains(inName) && loadedScenes.Exists(s => s.name == inName);

    void ProcessNextScene()
    {
        while (sceneLoadQueue.TryDequeue(out var next))
        {
            isLoadingScene = true;
            if (!IsLoaded(next.scene))
            {
                LoadScene(next.scene, next.callback);
                return;
            }
            if (next.callback != null) Host.Guard(next.callback);
        }
        isLoadingScene = false;
    }

    void LoadScene(AddressableScenesList inName, Action? inCallback)
    {
        if (outdated.Remove(inName)) Unload(inName);
        var unlock = Application.Lock();
        var start = Host.Clock.Seconds;
        var loader = new AssetLoader<InGameAsset>();
        loader.OnFailed += error =>
        {
            if (IsDestroyed) return;
            unlock();
            // PlayerPopUps contains the message for errors, so the failure of this scene itself can't be shown.
            if (inName != AddressableScenesList.PlayerPopUps) Application.FindSystem<IErrorMessages>()?.QuickError($"Loading Asset [{inName}] Failed !\nError : {error}");
            // A screen that can't be loaded must not hold up the next ones.
            ProcessNextScene();
        };
        loader.OnCompleteLoadScene += scene =>
        {
            // The main scene has changed meanwhile. The new one didn't ask for this screen, and would load it a second time.
            if (IsDestroyed)
            {
                loader.UnloadScene(scene);
                return;
            }
            loadedScenes.Add((inName, scene));
            if (loadedScenes.Count > maxLoadedScene)
            {
                Log("Unload " + scene.Name);
                UnLoadUnrelated(scene);
            }
            unlock();
            if (inCallback != null) Host.Guard(inCallback);
            GetSystem<BenchmarkSystem>()?.AddAddressableSceneTime(inName, (float)(Host.Clock.Seconds - start));
            ProcessNextScene();
        };
        loader.InstantiateScene(inName.ToString());
    }

    /// <summary>Unloads the oldest scene that has no open panel and isn't needed by the new one.</summary>
    void UnLoadUnrelated(Scene inNewScene)
    {
        if (inNewScene.Get<AdditiveSceneSetter>() is not { } newSetter) return;
        foreach (var (name, scene) in loadedScenes)
        {
            if (scene == inNewScene || newSetter.relatedScene.Contains(name)) continue;
            if (scene.Get<AdditiveSceneSetter>() is not { } setter || setter.panel.Exists(static p => p.IsOpen)) continue;
            Unload(name);
            return;
        }
        maxLoadedScene++;
    }

    void Unload(AddressableScenesList inName)
    {
        var place = loadedScenes.FindIndex(loaded => loaded.name == inName);
        if (place < 0) return;
        var scene = loadedScenes[place].scene;
        loadedScenes.RemoveAt(place);
        new AssetLoader<InGameAsset>().UnloadScene(scene);
    }

    public override void ReleaseReferences() => sceneLoadQueue.Clear();
}
